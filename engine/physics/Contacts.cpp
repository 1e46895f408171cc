/*
 * Compares the colliders that each watching behaviour's object overlaps now with those from the
 * step before, and calls onTrigger only for the new ones. `touching` carries the result to the
 * next step, while `found` and `begun` are scratch lists shared by all watchers. Removal only
 * clears a watcher's pointer, and the next step erases the entry, so that positions stay valid
 * while callbacks run.
 */
#include "engine/physics/Contacts.hpp"

#include "engine/physics/BroadPhase.hpp"
#include "engine/physics/Collider.hpp"
#include "engine/scene/FrameLists.hpp"

#include <algorithm>
#include <utility>
#include <vector>

namespace engine {

namespace {

struct Watcher {
  Behaviour* behaviour;  // null once it has been removed
  std::vector<Ref<Collider>> touching;
};

std::vector<Watcher> watchers;
std::vector<Ref<Collider>> found, begun;

bool contains(const std::vector<Ref<Collider>>& colliders, const Collider& collider) {
  return std::find(colliders.begin(), colliders.end(), &collider) != colliders.end();
}

}  // namespace

void Contacts::add(Behaviour& behaviour) { watchers.push_back({&behaviour, {}}); }

void Contacts::remove(Behaviour& behaviour) {
  for (Watcher& watcher : watchers)
    if (watcher.behaviour == &behaviour) watcher.behaviour = nullptr;
}

void Contacts::step() {
  std::erase_if(watchers, [](const Watcher& watcher) { return !watcher.behaviour; });
  // The callbacks may add and remove watchers. New ones are first looked at in the next frame.
  const std::size_t count = watchers.size();
  // Goes by index, because a callback that adds a watcher may move the vector's elements.
  for (std::size_t i = 0; i < count; ++i) {
    if (!watchers[i].behaviour) continue;
    Behaviour& behaviour = *watchers[i].behaviour;
    const SceneObject& object = behaviour.object();
    found.clear();
    begun.clear();
    for (const Component* component : object.components()) {
      if (!component->isA<Collider>() || !static_cast<const Collider*>(component)->isHittable()) continue;
      const ColliderShape own = BroadPhase::instance().shapeOf(*static_cast<const Collider*>(component));
      BroadPhase::instance().visit(own.bounds(), [&](const Collider& other, const ColliderShape& shape) {
        // `found` is shared by all colliders of the object, so a collider that two of them overlap
        // is reported once.
        if (&other.object() == &object || contains(found, other) || !overlap(own, shape)) return true;
        found.push_back(&other);
        if (!contains(watchers[i].touching, other)) begun.push_back(&other);
        return true;
      });
    }
    // Stored before the callbacks run; `found` gets the old list, which is cleared before its next
    // use.
    std::swap(watchers[i].touching, found);
    for (const Ref<Collider>& other : begun)
      if (other && watchers[i].behaviour)
        callGuarded(behaviour, Callback::onTrigger, [&](Behaviour& b) { b.onTrigger(other); });
  }
}

}  // namespace engine
