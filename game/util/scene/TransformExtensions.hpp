#pragma once

#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"

#include <functional>
#include <string_view>
#include <vector>

// Short forms for places and trees of objects. Main thread.
namespace TransformExtensions {

inline void SetPosition(engine::Ref<engine::Transform> t, const engine::Vector3& position) { t->setPosition(position); }
inline void SetLocalPosition(engine::Ref<engine::Transform> t, const engine::Vector3& position) {
  t->setLocalPosition(position);
}

// One coordinate; the others stay.
void SetX(engine::Ref<engine::Transform> t, float value);
void SetY(engine::Ref<engine::Transform> t, float value);
void SetZ(engine::Ref<engine::Transform> t, float value);
void SetLocalX(engine::Ref<engine::Transform> t, float value);
void SetLocalY(engine::Ref<engine::Transform> t, float value);
void SetLocalZ(engine::Ref<engine::Transform> t, float value);
// To the parent's own place, turn and size.
void ResetTransform(engine::Ref<engine::Transform> t);

std::vector<engine::Ref<engine::Transform>> GetAllChildren(engine::Ref<engine::Transform> t);
// At once, last child first.
void DestroyAllChildren(engine::Ref<engine::Transform> t);

// The tree from t on, level by level, until the callback returns true; it also gets how many came before.
using DForEachTransform = std::function<bool(engine::Transform& transform, int index)>;
void ForEachTransform(engine::Ref<engine::Transform> t, const DForEachTransform& callback);
// The first of this name in the same order, or none.
engine::Ref<engine::Transform> FindDeep(engine::Ref<engine::Transform> t, std::string_view name);

template <class T> bool HasComponent(engine::Ref<engine::Transform> t) {
  return static_cast<bool>(t->getComponent<T>());
}

// On it or below it; `component` is none when there is none.
template <class T>
bool HasComponentInChildren(engine::Ref<engine::Transform> t, engine::Ref<T>& component, bool includeInactive = true) {
  component = t->object().getComponentInChildren<T>(includeInactive);
  return static_cast<bool>(component);
}

}  // namespace TransformExtensions

namespace SceneObjectExtensions {

// At the end of the frame, last child first, from the child at `index` on.
void DestroyChildrenAfter(engine::Ref<engine::Transform> t, int index);
inline void DestroyChildren(engine::Ref<engine::Transform> t) { DestroyChildrenAfter(t, 0); }
void SetLayerRecursively(engine::Ref<engine::SceneObject> object, int layer);
template <class T> engine::Ref<T> GetOrAddComponent(engine::Ref<engine::SceneObject> object) {
  const engine::Ref<T> found = object->getComponent<T>();
  return found ? found : object->addComponent<T>();
}

}  // namespace SceneObjectExtensions

namespace NullSafeHelper {

// On the same object; none for none.
template <class T> engine::Ref<T> NullSafeGetComponent(engine::Ref<engine::Component> component) {
  return component ? component->getComponent<T>() : engine::Ref<T>();
}

}  // namespace NullSafeHelper
