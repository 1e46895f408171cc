#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/ui/Alignment.hpp"
#include "engine/ui/PointerEvent.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Animator;
class Camera;
class RectTransform;
class Sprite;
}  // namespace engine

// Helpers for scenes and screens; those for flags, time and text are in Tools.hpp. Main thread.
namespace Tools {

// --- objects and their tree

// "/Root/Panel/Button", for error texts; "null" for none.
std::string getFullPath(engine::Ref<engine::Transform> transform);
std::string getFullPath(engine::Ref<engine::SceneObject> object);

// At the end of the frame. A transform cannot go alone: that is logged, and its object goes.
void Destroy(engine::Ref<engine::SceneObject> object);
void Destroy(engine::Ref<engine::Component> component);
// Last child first. The parent has no children on return, even if they live on to the end of the frame.
void DestroyChildren(engine::Ref<engine::Transform> parent);
void DestroyChildrenImmediate(engine::Ref<engine::Transform> parent);

// On the transform or, nearest first, up to maxDepth parents above it.
template <class T>
engine::Ref<T> FindComponentInParentHierarchy(engine::Ref<engine::Transform> transform, int maxDepth) {
  return transform && maxDepth >= 0 ? transform->getComponentInParents<T>(maxDepth) : engine::Ref<T>();
}

// --- screens

// Keeps a panel that fills the screen away from notches and rounded corners, by its anchors; with onlyMaxY only its
// upper edge.
void HandleSafeAreaForPanel(engine::Ref<engine::RectTransform> panel, bool onlyMaxY = false);

// A badge at an edge or corner of `parent`, inside it, from a builtin template; none when there is no such template.
engine::Ref<engine::SceneObject> addNotificationObject(std::string_view path,
    engine::Ref<engine::RectTransform> parent,
    engine::Alignment anchor = engine::Alignment::BottomRight,
    const engine::Asset<engine::Sprite>& sprite = {},
    const engine::Vector3& size = engine::Vector3::one);

// What lies under a point of the screen, front to back: to be read right after GraphicsRaycast. Without an event system
// it stays as it was.
inline std::vector<engine::PointerHit> GraphicsRaycast_list;
void GraphicsRaycast(engine::Ref<engine::Camera> camera, engine::Vector2 screenPosition);

// --- animation

// In seconds; 0 for an unknown clip, which is logged.
float GetAnimationClipLength(engine::Ref<engine::Animator> animator, std::string_view clipName);

}  // namespace Tools
