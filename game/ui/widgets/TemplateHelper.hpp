#pragma once

#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"

#include <algorithm>
#include <vector>

// Helpers for screens that fill lists with copies of a cell.
namespace TemplateHelper {

using Transforms = std::vector<engine::Ref<engine::Transform>>;

// Copies the object of `original`, and returns the same component of the copy.
template <class T> engine::Ref<T> Instantiate(engine::Ref<T> original, engine::Ref<engine::Transform> parent) {
  return engine::instantiate(&original->object(), parent)->template getComponent<T>();
}
inline void Destroy(engine::Ref<engine::SceneObject> object) { engine::destroy(object); }

inline bool GetIsInArray(engine::Ref<engine::Transform> transform, const Transforms& array) {
  return std::ranges::find(array, transform) != array.end();
}
// Destroys all children except those in `keep`, at the end of the frame.
inline void DestroyChildrenExceptions(engine::Ref<engine::Transform> parent, const Transforms& keep = {}) {
  if (!parent) return;
  for (engine::Transform* const child : parent->children())
    if (!GetIsInArray(child, keep)) Destroy(&child->object());
}

}  // namespace TemplateHelper
