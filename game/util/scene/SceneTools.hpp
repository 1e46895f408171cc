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
// The same without the first or the last `amount` of them.
void DestroyChildrenExceptAmountFromStart(engine::Ref<engine::Transform> parent, int amount);
void destroyChildrenExceptAmountFromEnd(engine::Ref<engine::Transform> parent, int amount);
void DeactivateChildren(engine::Ref<engine::Transform> parent);
// Takes all that acts or is hit away from a copy of a template, so that only its looks remain.
void StripDownTemplate(engine::Ref<engine::Transform> transform);
// On objects that show something at present.
void ChangeAllObjectLayernamesBasedOnRenderComponent(engine::Ref<engine::Transform> root, std::string_view layerName);
// Returns how many there are.
int SetCollidersEnabled(const std::vector<engine::Ref<engine::Transform>>& transforms);
template <class T> bool AllInstancesDestroyed(const std::vector<engine::Ref<T>>& list) {
  return std::ranges::none_of(list, [](const engine::Ref<T>& element) { return static_cast<bool>(element); });
}

// On the transform or, nearest first, up to maxDepth parents above it.
template <class T>
engine::Ref<T> FindComponentInParentHierarchy(engine::Ref<engine::Transform> transform, int maxDepth) {
  return transform && maxDepth >= 0 ? transform->getComponentInParents<T>(maxDepth) : engine::Ref<T>();
}

// Searches what lies below a child before the child itself, the parent last.
engine::Ref<engine::Transform> FindChildWithTag(engine::Ref<engine::Transform> parent, std::string_view tag);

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

// Positions in a canvas' units, from its middle. Viewport positions are 0 to 1.
engine::Vector2 ViewportPosToCanvasAnchoredPos(engine::Ref<engine::Canvas> canvas, engine::Vector2 viewport);
engine::Vector2 WorldPosToCanvasAnchoredPos(
    engine::Ref<engine::RectTransform> canvas, engine::Ref<engine::Camera> camera, const engine::Vector3& world);
engine::Vector3 CanvasWorldPosToViewportPoint(engine::Ref<engine::RectTransform> canvas, const engine::Vector3& world);
// Where on the canvas, in the canvas' own world, the camera shows a point of the scene.
engine::Vector2 WorldToCanvasPosition(
    engine::Ref<engine::Canvas> canvas, engine::Ref<engine::Camera> camera, const engine::Vector3& world);
// The place in the world that the camera sees behind a screen's object, that far away.
engine::Vector3 CanvasObjectToCamera(engine::Ref<engine::RectTransform> object,
    engine::Ref<engine::RectTransform> canvas,
    engine::Ref<engine::Camera> camera,
    float zOffset);

// Makes a row or column of cells as long as its items, and shows its start.
void SetScrollRectSizeHorizontal(
    engine::Ref<engine::GridLayout> grid, engine::Ref<engine::ScrollView> view, int itemCount);
void SetScrollRectSizeVertical(
    engine::Ref<engine::GridLayout> grid, engine::Ref<engine::ScrollView> view, int itemCount);
// Makes room for maxCount + 1 items and shows the part around one of them.
void SetScrollRectPositionAndSize(
    engine::Ref<engine::GridLayout> grid, engine::Ref<engine::ScrollView> view, int positionIndex, int maxCount);
void RandomizeGridLayoutOrder(engine::Ref<engine::LayoutGroup> layout);

// Whole pixels that a line takes in the standard font.
std::int32_t GUItextWidth(std::string_view text, float size = 12);
// x: metres of the widest line of a label that stands in the world; y is 0.
engine::Vector2 TextMeshSize(engine::Ref<engine::Label> label);

// --- for developers

// A red ring of eight lines, level with its centre, for so many seconds.
void DebugDrawCircle(const engine::Vector3& center, float radius, float duration);

// --- animation

// In seconds; 0 for an unknown clip, which is logged.
float GetAnimationClipLength(engine::Ref<engine::Animator> animator, std::string_view clipName);

}  // namespace Tools
