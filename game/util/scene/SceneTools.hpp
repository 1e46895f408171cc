#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/ui/Alignment.hpp"
#include "engine/ui/PointerEvent.hpp"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Animator;
class Camera;
class Canvas;
class GridLayout;
class Label;
class LayoutGroup;
class RectTransform;
class ScrollView;
class Sprite;
}  // namespace engine

// Helpers for scenes and screens. Tools.hpp has those for flags, time and text. Main thread only.
namespace Tools {

// --- objects and their tree

// For error texts, such as "/Root/Panel/Button"; "null" for a null argument.
std::string getFullPath(engine::Ref<engine::Transform> transform);
std::string getFullPath(engine::Ref<engine::SceneObject> object);

// Destroy at the end of the frame. A transform cannot go alone: that is logged, and its whole object is destroyed.
void Destroy(engine::Ref<engine::SceneObject> object);
void Destroy(engine::Ref<engine::Component> component);
// Destroy the last child first. The parent has no children on return, even if they exist until the end of the frame.
void DestroyChildren(engine::Ref<engine::Transform> parent);
void DestroyChildrenImmediate(engine::Ref<engine::Transform> parent);
// Do the same, but keep the first or the last `amount` children.
void DestroyChildrenExceptAmountFromStart(engine::Ref<engine::Transform> parent, int amount);
void destroyChildrenExceptAmountFromEnd(engine::Ref<engine::Transform> parent, int amount);
void DeactivateChildren(engine::Ref<engine::Transform> parent);
// Destroys all behaviours of the object except renderers, so that only the looks of the template remain.
void StripDownTemplate(engine::Ref<engine::Transform> transform);
// Sets the layer of all active objects from `root` down that have a renderer.
void ChangeAllObjectLayernamesBasedOnRenderComponent(engine::Ref<engine::Transform> root, std::string_view layerName);
// Enables all colliders of these objects, and returns how many there are.
int SetCollidersEnabled(const std::vector<engine::Ref<engine::Transform>>& transforms);
template <class T> bool AllInstancesDestroyed(const std::vector<engine::Ref<T>>& list) {
  return std::ranges::none_of(list, [](const engine::Ref<T>& element) { return static_cast<bool>(element); });
}

// Returns the component of `transform`, or of the nearest parent that has one, up to `maxDepth` levels above it.
template <class T>
engine::Ref<T> FindComponentInParentHierarchy(engine::Ref<engine::Transform> transform, int maxDepth) {
  return transform && maxDepth >= 0 ? transform->getComponentInParents<T>(maxDepth) : engine::Ref<T>();
}

// Returns the first object with this tag, or null. Searches below a child before the child itself, and `parent` last.
engine::Ref<engine::Transform> FindChildWithTag(engine::Ref<engine::Transform> parent, std::string_view tag);

// --- screens

// Sets the anchors of a panel that fills the screen, so that it keeps away from notches and rounded corners. With
// `onlyMaxY`, changes only its upper edge.
void HandleSafeAreaForPanel(engine::Ref<engine::RectTransform> panel, bool onlyMaxY = false);

// Creates a badge from the builtin template `path`, inside `parent` at one of its edges or corners. Returns null and
// logs an error if there is no such template.
engine::Ref<engine::SceneObject> addNotificationObject(std::string_view path,
    engine::Ref<engine::RectTransform> parent,
    engine::Alignment anchor = engine::Alignment::BottomRight,
    const engine::Asset<engine::Sprite>& sprite = {},
    const engine::Vector3& size = engine::Vector3::one);

// The result of `GraphicsRaycast`: the objects under a point of the screen, front to back. Read it right after the
// call. Without an event system the call does not change it.
inline std::vector<engine::PointerHit> GraphicsRaycast_list;
void GraphicsRaycast(engine::Ref<engine::Camera> camera, engine::Vector2 screenPosition);

// Positions in the units of the canvas, relative to its centre. Viewport positions go from 0 to 1.
engine::Vector2 ViewportPosToCanvasAnchoredPos(engine::Ref<engine::Canvas> canvas, engine::Vector2 viewport);
engine::Vector2 WorldPosToCanvasAnchoredPos(
    engine::Ref<engine::RectTransform> canvas, engine::Ref<engine::Camera> camera, const engine::Vector3& world);
engine::Vector3 CanvasWorldPosToViewportPoint(engine::Ref<engine::RectTransform> canvas, const engine::Vector3& world);
// The point of the canvas, in the world coordinates of the canvas, at which the camera shows a point of the scene.
engine::Vector2 WorldToCanvasPosition(
    engine::Ref<engine::Canvas> canvas, engine::Ref<engine::Camera> camera, const engine::Vector3& world);
// The point in the world that the camera sees behind an object of a screen, at the distance `zOffset`.
engine::Vector3 CanvasObjectToCamera(engine::Ref<engine::RectTransform> object,
    engine::Ref<engine::RectTransform> canvas,
    engine::Ref<engine::Camera> camera,
    float zOffset);

// Make a row or column of cells as long as its items need, and scroll to its start.
void SetScrollRectSizeHorizontal(
    engine::Ref<engine::GridLayout> grid, engine::Ref<engine::ScrollView> view, int itemCount);
void SetScrollRectSizeVertical(
    engine::Ref<engine::GridLayout> grid, engine::Ref<engine::ScrollView> view, int itemCount);
// Makes room for `maxCount` + 1 items, and scrolls to the item `positionIndex`.
void SetScrollRectPositionAndSize(
    engine::Ref<engine::GridLayout> grid, engine::Ref<engine::ScrollView> view, int positionIndex, int maxCount);
void RandomizeGridLayoutOrder(engine::Ref<engine::LayoutGroup> layout);

// The width of a line in the standard font, in whole pixels.
std::int32_t GUItextWidth(std::string_view text, float size = 12);
// x is the width in metres of the widest line of a label in the world. y is always 0.
engine::Vector2 TextMeshSize(engine::Ref<engine::Label> label);

// --- for developers

// Draws a horizontal red ring of eight lines around `center`, for `duration` seconds.
void DebugDrawCircle(const engine::Vector3& center, float radius, float duration);

// --- animation

// In seconds. An unknown clip is logged and returns 0.
float GetAnimationClipLength(engine::Ref<engine::Animator> animator, std::string_view clipName);

}  // namespace Tools
