/*
 * Builds trees of scene objects, switches them on and off and takes them apart. Each operation
 * first sets the flags of the whole tree and gathers its behaviours, and only then runs callbacks,
 * because a callback may change the tree or start another operation. The flags created_,
 * enableCalled_ and ended_ record how far a behaviour has come, so nested operations do not repeat
 * a callback. Destroyed objects lose their slots at once, but their memory stays in the graveyard
 * until freeDestroyed(), which keeps gathered pointers usable while callbacks run.
 */
#include "engine/scene/ObjectMaker.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/RecycledMemory.hpp"
#include "engine/physics/Contacts.hpp"
#include "engine/scene/FrameLists.hpp"
#include "engine/scene/Gathered.hpp"
#include "engine/time/FrameSteps.hpp"
#include "engine/time/Time.hpp"

#include <algorithm>
#include <new>
#include <utility>

namespace engine {

namespace {

// A root object is in one of these two lists, chosen by its kept_ flag; the root of a template is
// in neither.
std::vector<Transform*> sceneRootList;
std::vector<Transform*> keptRootList;
// Destroyed objects whose memory is still to be freed. The list itself is never freed, because static assets release
// their templates when the program ends.
std::vector<Object*>& graveyard = *new std::vector<Object*>;
std::uint32_t behavioursMade = 0;

constexpr std::uint32_t bit(Callback callback) { return 1u << static_cast<int>(callback); }
// A class that overrides none of these is skipped when its object is activated, deactivated or destroyed.
constexpr std::uint32_t livingCallbacks =
    bit(Callback::onCreate) | bit(Callback::onEnable) | bit(Callback::onStart) | bit(Callback::onFrame) |
    bit(Callback::onLateFrame) | bit(Callback::onDisable) | bit(Callback::onDestroy) | bit(Callback::onTrigger);
constexpr std::uint32_t frameCallbacks = bit(Callback::onStart) | bit(Callback::onFrame) | bit(Callback::onLateFrame);

// The cast relies on only classes derived from Behaviour having callback bits. Null can also mean
// a behaviour whose class overrides none of the living callbacks.
Behaviour* asBehaviour(Component* component) {
  return component->classInfo().callbacks & livingCallbacks ? static_cast<Behaviour*>(component) : nullptr;
}

}  // namespace

// --- Making ---

SceneObject& ObjectMaker::makeObject(std::string_view name, Place place) {
  auto& object = *::new (takeMemory(sizeof(SceneObject))) SceneObject();
  // free() takes the size of the memory from class_, so it is set here instead of waiting for the
  // first request.
  object.class_ = &classInfo<SceneObject>();
  object.name_ = name;
  object.isTemplate_ = place == Place::Template;
  return object;
}

// Does not add the component to components_; the callers do that, because a transform must stand
// at the front and others at the end.
Component& ObjectMaker::makeComponent(SceneObject& object, const ClassInfo& type) {
  auto& component = static_cast<Component&>(*type.make(takeMemory(type.size)));
  component.class_ = &type;
  component.object_ = &object;
  if (type.callbacks) static_cast<Behaviour&>(component).sequence_ = ++behavioursMade;
  return component;
}

SceneObject& ObjectMaker::make(std::string_view name, Transform* parent, Place place, const ClassInfo& transform) {
  ClassInfo::complete();
  // A parent overrides the argument: below a template, even Place::Scene makes a template object.
  if (parent) place = parent->object().isTemplate_ ? Place::Template : Place::Scene;
  SceneObject& object = makeObject(name, place);
  object.transform_ = static_cast<Transform*>(&makeComponent(object, transform));
  object.components_.push_back(object.transform_);
  attach(*object.transform_, parent);
  return object;
}

Component* ObjectMaker::add(SceneObject& object, const ClassInfo& type) {
  ClassInfo::complete();
  if (!type.make || !type.derivesFrom(classInfo<Component>())) return nullptr;
  // An object has exactly one transform, so this case must be caught before a component is made
  // and appended.
  if (type.derivesFrom(classInfo<Transform>())) return &replaceTransform(object, type);
  Component& component = makeComponent(object, type);
  object.components_.push_back(&component);
  return &component;
}

// The new transform takes over the placement, the children and the place among the siblings.
Component& ObjectMaker::replaceTransform(SceneObject& object, const ClassInfo& type) {
  Transform& old = *object.transform_;
  // A transform that already is of this type, or of one derived from it, is kept and returned.
  if (old.classInfo().derivesFrom(type)) return old;
  auto& fresh = static_cast<Transform&>(makeComponent(object, type));
  fresh.localPosition_ = old.localPosition();
  fresh.localRotation_ = old.localRotation_;
  fresh.localScale_ = old.localScale_;
  fresh.parent_ = old.parent_;
  fresh.children_ = std::move(old.children_);
  fresh.listeners_ = std::move(old.listeners_);
  for (Transform* child : fresh.children_) child->parent_ = &fresh;
  // Replacing the pointer inside the list keeps the sibling index. siblings() finds the list
  // through the parent of the old transform, which is therefore left set.
  if (auto* list = siblings(old)) std::replace(list->begin(), list->end(), &old, &fresh);
  object.transform_ = &fresh;
  object.components_.front() = &fresh;
  fresh.dirty_ = false;  // otherwise invalidate() would not tell the listeners
  fresh.invalidate();
  if (fresh.parent_) fresh.parent_->onChildrenChanged();
  old.releaseSlot();
  graveyard.push_back(&old);
  return fresh;
}

void ObjectMaker::free(Object& object) {
  // Read before the destructor runs, since class_ must not be used afterwards.
  const std::size_t size = object.class_->size;
  object.~Object();
  giveMemory(&object, size);
}

// --- The tree ---

const std::vector<Transform*>& ObjectMaker::sceneRoots() { return sceneRootList; }
const std::vector<Transform*>& ObjectMaker::keptRoots() { return keptRootList; }

std::vector<Transform*>* ObjectMaker::siblings(const Transform& transform) {
  if (transform.parent_) return &transform.parent_->children_;
  if (transform.object().isTemplate_) return nullptr;
  return transform.object().kept_ ? &keptRootList : &sceneRootList;
}

void ObjectMaker::attach(Transform& transform, Transform* parent) {
  // Must come first, because siblings() chooses the list by parent_.
  transform.parent_ = parent;
  if (auto* list = siblings(transform)) list->push_back(&transform);
  transform.invalidate();
  if (parent) parent->onChildrenChanged();
}

void ObjectMaker::detach(Transform& transform) {
  // base() of a reverse iterator refers to the element after its own. With {a, b, c} and b found,
  // found.base() is c and next(found).base() is b, the one to erase.
  if (auto* list = siblings(transform))  // searched from the end, where the transform usually is
    if (const auto found = std::find(list->rbegin(), list->rend(), &transform); found != list->rend())
      list->erase(std::next(found).base());
  if (transform.parent_) transform.parent_->onChildrenChanged();
  transform.parent_ = nullptr;
}

void ObjectMaker::keep(Transform& root) {
  if (root.object().isTemplate_) return;
  detach(root);
  // The flag changes between detach and attach because siblings() reads it: the root leaves the
  // list of the scene and is appended to the kept one. A transform that had a parent becomes a
  // root.
  root.object().kept_ = true;
  attach(root, nullptr);
}

// --- Activity ---

bool ObjectMaker::shouldBeActive(const SceneObject& object) {
  const Transform* parent = object.transform_->parent_;
  // The root of a template never qualifies, and a child needs an active parent, so whole templates
  // stay inactive.
  return object.activeSelf_ && !object.dying_ && (parent ? parent->object().activeInHierarchy_ : !object.isTemplate_);
}

// Wakes all trees before the first callback, so an onCreate in the first tree already sees the
// later trees as active. Roots that are active already are skipped.
void ObjectMaker::activate(std::span<SceneObject* const> roots) {
  Gathered gathered;
  for (SceneObject* root : roots) {
    if (shouldBeActive(*root) && !root->activeInHierarchy_) wake(*root, gathered);
  }
  runCreation(gathered);
}

void ObjectMaker::activate(SceneObject& root) {
  SceneObject* const one = &root;
  activate({&one, 1});
}

void ObjectMaker::activateComponent(Component& component) {
  Gathered gathered;
  // Added even if the object is inactive; runCreation() then passes over it, and a later wake()
  // gathers it again.
  if (Behaviour* behaviour = asBehaviour(&component)) gathered.add(*behaviour);
  runCreation(gathered);
}

// Gathers the behaviours of an object before those of its children, and leaves out the whole tree
// below a child that is switched off. No callback runs here, so the lists cannot change during the
// walk.
void ObjectMaker::wake(SceneObject& object, Gathered& gathered) {
  object.activeInHierarchy_ = true;
  for (Component* component : object.components_)
    if (Behaviour* behaviour = asBehaviour(component)) gathered.add(*behaviour);
  for (const Transform* child : object.transform_->children_)
    if (child->object().activeSelf_ && !child->object().dying_) wake(child->object(), gathered);
}

void ObjectMaker::runCreation(const Gathered& gathered) {
  const std::size_t count = gathered.size();
  for (std::size_t i = 0; i < count; ++i) {
    Behaviour& behaviour = gathered[i];
    // Tested just before each call, because an earlier onCreate may have destroyed or deactivated
    // this behaviour. One that is skipped for inactivity keeps created_ false and gets its
    // onCreate at a later activation.
    if (behaviour.created_ || behaviour.ended_ || !behaviour.object_->activeInHierarchy_) continue;
    // Set before the callback, so that an activation nested in it does not create the behaviour
    // twice.
    behaviour.created_ = true;
    behaviour.createdInFrame_ = Time::frameCount();
    callGuarded(behaviour, Callback::onCreate, [](Behaviour& b) { b.onCreate(); });
  }
  // A second pass, so that every onCreate of the group precedes the first onEnable of this pass.
  // It also covers behaviours created earlier that are now active again.
  for (std::size_t i = 0; i < count; ++i) updateEnabled(gathered[i]);
}

// Follows activeInHierarchy_ rather than activeSelf_, so parts that were already inactive are not
// gathered again.
void ObjectMaker::sleep(SceneObject& object, Gathered& gathered) {
  object.activeInHierarchy_ = false;
  for (Component* component : object.components_)
    if (Behaviour* behaviour = asBehaviour(component)) gathered.add(*behaviour);
  for (const Transform* child : object.transform_->children_)
    if (child->object().activeInHierarchy_) sleep(child->object(), gathered);
}

void ObjectMaker::updateActive(SceneObject& object) {
  const bool active = shouldBeActive(object);
  // Nothing follows from a changed flag while, for example, the parent is inactive.
  if (active == object.activeInHierarchy_) return;
  if (active) return activate(object);
  Gathered gathered;
  sleep(object, gathered);
  const std::size_t count = gathered.size();
  for (std::size_t i = 0; i < count; ++i) updateEnabled(gathered[i]);
  // Comes after the onDisable calls and looks at activeInHierarchy_ anew, so an object that a
  // callback has reactivated keeps its routines.
  endRoutines(object, RoutineEnd::Sleep);
}

// Compares the state that follows from the flags with the last one announced, so onEnable and
// onDisable alternate and repeated calls do nothing.
void ObjectMaker::updateEnabled(Behaviour& behaviour) {
  const bool enabled =
      behaviour.created_ && behaviour.enabled_ && behaviour.object_->activeInHierarchy_ && !behaviour.ended_;
  if (enabled == behaviour.enableCalled_) return;
  // Stored before the callback: if onEnable leads back here with the behaviour switched off, the
  // nested call sees true and runs onDisable.
  behaviour.enableCalled_ = enabled;
  if (enabled) {
    // Joins the lists before onEnable, so that a nested switch-off finds the entry to remove.
    if (behaviour.classInfo().callbacks & frameCallbacks) FrameLists::add(behaviour);
    if (behaviour.overrides(Callback::onTrigger)) Contacts::add(behaviour);
    callGuarded(behaviour, Callback::onEnable, [](Behaviour& b) { b.onEnable(); });
  } else {
    FrameLists::remove(behaviour);
    if (behaviour.overrides(Callback::onTrigger)) Contacts::remove(behaviour);
    callGuarded(behaviour, Callback::onDisable, [](Behaviour& b) { b.onDisable(); });
  }
}

// --- Destroying ---

void ObjectMaker::gatherLiving(SceneObject& object, Gathered& gathered, bool& found) {
  // Goes on below objects that are already dying, since a new object may have been moved there.
  // `found` reports new objects even if they have no behaviours, because they too need another
  // round.
  if (!object.dying_) {
    object.dying_ = found = true;
    object.activeInHierarchy_ = false;
    for (Component* component : object.components_)
      if (Behaviour* behaviour = asBehaviour(component); behaviour && !std::exchange(behaviour->ended_, true))
        gathered.add(*behaviour);
  }
  for (const Transform* child : object.transform_->children_) gatherLiving(child->object(), gathered, found);
}

// Calls `onDisable` of all, then `onDestroy` of all, beginning with the last of the tree.
void ObjectMaker::runEnd(const Gathered& gathered) {
  const std::size_t count = gathered.size();
  // ended_ is already set, so this can only switch off, and it does nothing for a behaviour whose
  // onEnable has not run.
  for (std::size_t i = count; i-- > 0;) updateEnabled(gathered[i]);
  // A behaviour that was never active has had no onCreate and gets no onDestroy either.
  for (std::size_t i = count; i-- > 0;)
    if (gathered[i].created_) callGuarded(gathered[i], Callback::onDestroy, [](Behaviour& b) { b.onDestroy(); });
}

// Under Sleep an active object is passed over, but its children are still visited. Reading slot_
// directly avoids taking a table entry just to ask.
void ObjectMaker::gatherRoutines(const SceneObject& object, RoutineEnd why, std::vector<ObjectSlot>& found) {
  if (why == RoutineEnd::Destroy || !object.activeInHierarchy_)
    for (const Component* component : object.components_)
      if (hasRoutines(component->slot_)) found.push_back(component->slot_);
  for (const Transform* child : object.transform_->children_) gatherRoutines(child->object(), why, found);
}

// First collects the routines and then ends them, because the destructors of their locals may change the tree.
void ObjectMaker::endRoutines(const SceneObject& root, RoutineEnd why) {
  std::vector<ObjectSlot> found;
  gatherRoutines(root, why, found);
  for (const ObjectSlot slot : found) why == RoutineEnd::Destroy ? endRoutinesOf(slot) : endOwnedRoutinesOf(slot);
}

// Must run once per object, since a second entry in the graveyard would free the memory twice; the
// checks of dying_ and gone() in destroyTree() see to that. The links inside the tree stay as they
// are.
void ObjectMaker::bury(SceneObject& object) {
  for (const Transform* child : object.transform_->children_) bury(child->object());
  for (Component* component : object.components_) {
    component->releaseSlot();
    graveyard.push_back(component);
  }
  object.releaseSlot();
  graveyard.push_back(&object);
}

void ObjectMaker::destroyTree(SceneObject& root) {
  if (root.dying_) return;
  // Repeats until it finds nothing new: a callback may have moved more objects below the tree.
  for (bool found = true; found;) {
    // An undisturbed tree takes two rounds: the first marks and ends everything, the second finds
    // nothing new and leaves the loop.
    found = false;
    Gathered gathered;
    gatherLiving(root, gathered, found);
    runEnd(gathered);
    if (found) endRoutines(root, RoutineEnd::Destroy);
    if (gone(root)) return;  // a callback has destroyed it with its parent
  }
  // Only the root needs detaching, as the list that holds it outlives the tree.
  detach(*root.transform_);
  bury(root);
}

void ObjectMaker::destroyComponent(Component& component) {
  SceneObject& object = *component.object_;
  if (&component == object.transform_) return logError("the transform of \"" + object.name_ + "\" cannot be destroyed");
  // The component goes together with its object.
  if (object.dying_) return;
  if (Behaviour* behaviour = asBehaviour(&component)) {
    // Stops a callback of this behaviour from destroying it a second time.
    if (std::exchange(behaviour->ended_, true)) return;
    Gathered gathered;
    gathered.add(*behaviour);
    runEnd(gathered);
  }
  endRoutinesOf(component.slot_);
  if (gone(component)) return;  // a callback has destroyed the whole object
  std::erase(object.components_, &component);
  component.releaseSlot();
  graveyard.push_back(&component);
}

// Repeats, because an object may create another one while it is destroyed. Gives up after 8 rounds.
void ObjectMaker::clear(const std::vector<Transform*>& roots) {
  // `roots` is the live list, which shrinks during the loop. If destroying the last of 5 roots
  // removes two others as well, 2 remain: indices 3 and 2 fail the size check and the loop
  // continues at 1.
  for (int round = 0; round < 8 && !roots.empty(); ++round)
    for (std::size_t i = roots.size(); i-- > 0;)
      if (i < roots.size()) destroyTree(roots[i]->object());
}

void ObjectMaker::clearScene() { clear(sceneRootList); }

void SceneFrame::freeDestroyed() {
  // A destructor may release the last owner of a template, whose objects are then added to the list.
  for (std::size_t i = 0; i < graveyard.size(); ++i) ObjectMaker::free(*graveyard[i]);
  graveyard.clear();
}

void SceneFrame::clear() {
  ObjectMaker::clear(sceneRootList);
  ObjectMaker::clear(keptRootList);
  // Destroying the kept objects may have created new ones in the scene.
  ObjectMaker::clear(sceneRootList);
  // The frame lists hold plain pointers, so they are emptied before the memory is freed.
  FrameLists::clear();
  forgetDestroys();
  freeDestroyed();
}

}  // namespace engine
