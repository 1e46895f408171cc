/*
 * Creates and changes scene objects, searches their components up and down the tree, and destroys
 * them at once or later. The flags are stored here, while ObjectMaker carries out what follows
 * from them for the tree and the callbacks. Later destruction goes through the list `putOff`:
 * `destroy` appends to it, `runDestroys` destroys what is due and keeps the rest, and
 * `forgetDestroys` empties it.
 */
#include "engine/scene/SceneObject.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/ObjectMaker.hpp"
#include "engine/time/Time.hpp"

namespace engine {

static const detail::ClassRegistration<SceneObject, Object> sceneObjectClass("SceneObject");
COMPONENT(Component, Object);
COMPONENT(Transform, Component);
COMPONENT(Behaviour, Component);

// --- Component and Behaviour ---

Transform& Component::transform() const { return object_->transform(); }
const std::string& Component::name() const { return object_->name(); }

void Behaviour::setEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  ObjectMaker::updateEnabled(*this);
}

bool Behaviour::activeAndEnabled() const { return enabled_ && object().activeInHierarchy(); }

// --- SceneObject ---

Ref<SceneObject> SceneObject::create(std::string_view name, Ref<Transform> parent) {
  // Takes the transform class of the parent, so that a child fits into the same kind of tree.
  const ClassInfo& transform = parent ? parent->classInfo() : engine::classInfo<Transform>();
  SceneObject& object = ObjectMaker::make(name, parent.get(), ObjectMaker::Place::Scene, transform);
  ObjectMaker::activate(object);
  return object;
}

void SceneObject::setName(std::string_view name) { name_ = name; }
void SceneObject::setTag(std::string_view tag) { tag_ = tag; }
void SceneObject::setLayer(int layer) { layer_ = layer; }

void SceneObject::setActive(bool active) {
  if (activeSelf_ == active) return;
  activeSelf_ = active;
  ObjectMaker::updateActive(*this);
}

Component* SceneObject::addComponent(const ClassInfo& type) {
  // Null means that the type was refused; this is logged and null is returned. On an inactive
  // object the component is returned without being activated.
  Component* component = ObjectMaker::add(*this, type);
  if (!component)
    logError("\"" + std::string(type.name) + "\" cannot be added to \"" + name_ + "\"");
  else if (activeInHierarchy_)
    ObjectMaker::activateComponent(*component);
  return component;
}

Component* SceneObject::findComponent(const ClassInfo& type) const {
  for (Component* component : components_)
    if (component->classInfo().derivesFrom(type)) return component;
  return nullptr;
}

Component* SceneObject::findInChildren(const ClassInfo& type, bool includeInactive) const {
  if (Component* own = findComponent(type)) return own;
  for (const Transform* child : transform_->children()) {
    // Tests the child's own flag, not `activeInHierarchy_`, which would hide everything when the
    // search starts at or below an inactive object.
    if (!includeInactive && !child->object().activeSelf_) continue;
    if (Component* found = child->object().findInChildren(type, includeInactive)) return found;
  }
  return nullptr;
}

Component* SceneObject::findInParents(const ClassInfo& type, int maxDepth) const {
  const SceneObject* object = this;
  // With `maxDepth` 0 only the object itself is searched, with 1 its parent as well. A negative
  // value lets the loop run until there is no parent.
  for (int depth = 0; maxDepth < 0 || depth <= maxDepth; ++depth) {
    if (Component* found = object->findComponent(type)) return found;
    const Transform* parent = object->transform_->parent_;
    if (!parent) break;
    object = &parent->object();
  }
  return nullptr;
}

static void addInChildren(
    const SceneObject& object, const ClassInfo& type, bool includeInactive, std::vector<Component*>& found) {
  for (Component* component : object.components())
    if (component->classInfo().derivesFrom(type)) found.push_back(component);
  for (const Transform* child : object.transform().children())
    if (includeInactive || child->object().activeSelf()) addInChildren(child->object(), type, includeInactive, found);
}

std::vector<Component*> SceneObject::allInChildren(const ClassInfo& type, bool includeInactive) const {
  std::vector<Component*> found;
  addInChildren(*this, type, includeInactive, found);
  return found;
}

// --- Destroying ---

namespace {

// One of the two references is set, the other stays null and is passed over by `destroyNow`. If
// the target dies before its turn, its reference reads as null, so a second entry for the same
// target does nothing.
struct PutOff {
  Ref<SceneObject> object;
  Ref<Component> component;
  double due = 0;  // scaled time
};
std::vector<PutOff> putOff;

}  // namespace

void destroy(Ref<SceneObject> object) { destroy(object, 0); }
void destroy(Ref<SceneObject> object, float seconds) {
  // Zero or negative seconds give a due time of 0, which does not wait.
  if (object) putOff.push_back({object, {}, seconds > 0 ? Time::time() + seconds : 0});
}
void destroy(Ref<Component> component) {
  if (component) putOff.push_back({{}, component, 0});
}

void destroyNow(Ref<SceneObject> object) {
  if (object) ObjectMaker::destroyTree(*object);
}
void destroyNow(Ref<Component> component) {
  if (component) ObjectMaker::destroyComponent(*component);
}

// The list grows while this loop runs: what an `onDestroy` callback destroys goes in the same frame.
void SceneFrame::runDestroys() {
  // Entries that are not due move to the front. `later` never passes `i`, so they overwrite only
  // entries already read. With A due, B not due and C due, B moves to index 0 and the list shrinks
  // to 1.
  std::size_t later = 0;
  for (std::size_t i = 0; i < putOff.size(); ++i) {
    // A copy, because a callback may append to `putOff` and move its storage while this entry is
    // in use.
    const PutOff next = putOff[i];
    if (next.due > Time::time()) {
      putOff[later++] = next;
      continue;
    }
    destroyNow(next.object);
    destroyNow(next.component);
  }
  putOff.resize(later);
}

void SceneFrame::forgetDestroys() { putOff.clear(); }

void keepAcrossScenes(Ref<SceneObject> object) {
  if (object) ObjectMaker::keep(object->transform().root());
}

}  // namespace engine
