#pragma once

#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"

#include <functional>
#include <string_view>
#include <vector>

// Short forms for positions and for the hierarchy of objects. Main thread only.
namespace TransformExtensions {

inline void SetPosition(engine::Ref<engine::Transform> t, const engine::Vector3& position) { t->setPosition(position); }
inline void SetLocalPosition(engine::Ref<engine::Transform> t, const engine::Vector3& position) {
  t->setLocalPosition(position);
}

// Set one coordinate and keep the others.
void SetX(engine::Ref<engine::Transform> t, float value);
void SetY(engine::Ref<engine::Transform> t, float value);
void SetZ(engine::Ref<engine::Transform> t, float value);
void SetLocalX(engine::Ref<engine::Transform> t, float value);
void SetLocalY(engine::Ref<engine::Transform> t, float value);
void SetLocalZ(engine::Ref<engine::Transform> t, float value);
// Resets the position, rotation and scale relative to the parent.
void ResetTransform(engine::Ref<engine::Transform> t);

std::vector<engine::Ref<engine::Transform>> GetAllChildren(engine::Ref<engine::Transform> t);
// Destroys them at once, the last child first.
void DestroyAllChildren(engine::Ref<engine::Transform> t);

// Calls `callback` for `t` and everything below it, level by level, until it returns true. `index` is the number of
// calls before.
using DForEachTransform = std::function<bool(engine::Transform& transform, int index)>;
void ForEachTransform(engine::Ref<engine::Transform> t, const DForEachTransform& callback);
// Returns the first transform with this name, in the same order, or null.
engine::Ref<engine::Transform> FindDeep(engine::Ref<engine::Transform> t, std::string_view name);

template <class T> bool HasComponent(engine::Ref<engine::Transform> t) {
  return static_cast<bool>(t->getComponent<T>());
}

// Searches `t` and everything below it. `component` becomes null if there is none.
template <class T>
bool HasComponentInChildren(engine::Ref<engine::Transform> t, engine::Ref<T>& component, bool includeInactive = true) {
  component = t->object().getComponentInChildren<T>(includeInactive);
  return static_cast<bool>(component);
}

}  // namespace TransformExtensions

namespace SceneObjectExtensions {

// Destroys the children from `index` on at the end of the frame, the last child first.
void DestroyChildrenAfter(engine::Ref<engine::Transform> t, int index);
inline void DestroyChildren(engine::Ref<engine::Transform> t) { DestroyChildrenAfter(t, 0); }
void SetLayerRecursively(engine::Ref<engine::SceneObject> object, int layer);
template <class T> engine::Ref<T> GetOrAddComponent(engine::Ref<engine::SceneObject> object) {
  const engine::Ref<T> found = object->getComponent<T>();
  return found ? found : object->addComponent<T>();
}

}  // namespace SceneObjectExtensions

namespace NullSafeHelper {

// Returns a component of the same object. Returns null if `component` is null.
template <class T> engine::Ref<T> NullSafeGetComponent(engine::Ref<engine::Component> component) {
  return component ? component->getComponent<T>() : engine::Ref<T>();
}

}  // namespace NullSafeHelper
