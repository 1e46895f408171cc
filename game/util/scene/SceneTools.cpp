/*
 * Removes and changes objects of a scene, fits panels, badges and scroll content to a screen, and
 * converts points between the world, the viewport and a canvas. The functions work on their
 * arguments; a raycast also writes its hits to a shared list. Children that are destroyed leave
 * their parent first, so its child count drops at once. The scroll functions size the grid before
 * they place the content, because the place is derived from the current rects. Functions that
 * destroy or deactivate children accept a null parent, while many others dereference their
 * arguments directly.
 */
#include "game/util/scene/SceneTools.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/Template.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/LineRenderer.hpp"
#include "engine/graphics/Renderer.hpp"
#include "engine/physics/Collider.hpp"
#include "engine/physics/Layers.hpp"
#include "engine/physics/Physics.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/RectTransform.hpp"
#include "engine/ui/Screen.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/scene/TransformExtensions.hpp"

using engine::Component;
using engine::RectTransform;
using engine::Ref;
using engine::SceneObject;
using engine::Transform;
using engine::Vector2;
using engine::Vector3;

namespace Tools {

// --- objects and their tree

std::string getFullPath(Ref<Transform> transform) {
  if (!transform) return "null";
  std::string path;
  for (; transform; transform = transform->parent()) path.insert(0, "/" + transform->name());
  return path;
}

std::string getFullPath(Ref<SceneObject> object) { return object ? getFullPath(object->transform()) : "null"; }

void Destroy(Ref<SceneObject> object) { engine::destroy(object); }

void Destroy(Ref<Component> component) {
  // The null test comes first because isA needs a component to ask. Null goes on to
  // engine::destroy, like a component that is not a transform.
  if (!component || !component->isA<Transform>()) return engine::destroy(component);
  Log::WriteError("Trying to destroy transform " + getFullPath(component->transform()));
  engine::destroy(component->object());
}

// Deactivates the child of an inactive parent first. Without the parent, it would become active for its last frame.
static Ref<SceneObject> detachChild(Transform& parent, int index) {
  Transform& child = *parent.child(index);
  if (!parent.object().activeInHierarchy()) child.object().setActive(false);
  // Without this, an object that lives until the end of the frame would still count as a child.
  // DestroyChildrenImmediate also reads the count again on each pass.
  child.setParent({});
  return child.object();
}

void DestroyChildren(Ref<Transform> parent) { DestroyChildrenExceptAmountFromStart(parent, 0); }

void DestroyChildrenImmediate(Ref<Transform> parent) {
  while (parent && parent->childCount() > 0) engine::destroyNow(detachChild(*parent, parent->childCount() - 1));
}

void DestroyChildrenExceptAmountFromStart(Ref<Transform> parent, int amount) {
  if (!parent) return;
  // Counts down, so that a removal does not shift the indices still to come. With 5 children and
  // an amount of 2, it removes 4, 3 and 2; an amount of 5 or more removes none.
  for (int i = parent->childCount() - 1; i >= amount; --i) engine::destroy(detachChild(*parent, i));
}

void destroyChildrenExceptAmountFromEnd(Ref<Transform> parent, int amount) {
  if (!parent) return;
  // Skips the last `amount` children: with 5 children and an amount of 2, it removes 2, 1 and 0.
  for (int i = parent->childCount() - 1 - amount; i >= 0; --i) engine::destroy(detachChild(*parent, i));
}

void DeactivateChildren(Ref<Transform> parent) {
  if (!parent) return;
  for (int i = parent->childCount() - 1; i >= 0; --i) parent->child(i)->object().setActive(false);
}

void StripDownTemplate(Ref<Transform> transform) {
  for (const auto& behaviour : transform->object().getComponents<engine::Behaviour>())
    if (!behaviour->isA<engine::Renderer>()) engine::destroyNow(behaviour);
}

void ChangeAllObjectLayernamesBasedOnRenderComponent(Ref<Transform> root, std::string_view layerName) {
  const int layer = engine::Layers::byName(layerName);
  for (const auto& renderer : root->object().getComponentsInChildren<engine::Renderer>())
    renderer->object().setLayer(layer);
}

int SetCollidersEnabled(const std::vector<Ref<Transform>>& transforms) {
  int count = 0;
  for (const Ref<Transform>& transform : transforms)
    for (const auto& collider : transform->object().getComponents<engine::Collider>()) {
      collider->setEnabled(true);
      ++count;
    }
  return count;
}

Ref<Transform> FindChildWithTag(Ref<Transform> parent, std::string_view tag) {
  for (const Transform* child : parent->children())
    if (const Ref<Transform> found = FindChildWithTag(child, tag)) return found;
  return parent->object().tag() == tag ? parent : Ref<Transform>();
}

// --- screens

void HandleSafeAreaForPanel(Ref<RectTransform> panel, bool onlyMaxY) {
  const engine::Rect area = engine::Screen::safeArea();
  const auto width = static_cast<float>(engine::Screen::width());
  const auto height = static_cast<float>(engine::Screen::height());
  // Anchors are shares of a size, so the pixels of the safe area are divided by those of the
  // screen. On a screen 2000 high, an area from y 60 to 1900 gives 0.03 and 0.95.
  if (!onlyMaxY) panel->setAnchorMin({area.x / width, area.y / height});
  panel->setAnchorMax({onlyMaxY ? panel->anchorMax().x : area.right() / width, area.top() / height});
}

Ref<SceneObject> addNotificationObject(std::string_view path,
    Ref<RectTransform> parent,
    engine::Alignment anchor,
    const engine::Asset<engine::Sprite>& sprite,
    const Vector3& size) {
  const auto source = engine::Builtin::load<engine::Template>(path);
  if (!source) {
    Log::WriteError("Template load failed " + std::string(path));
    return {};
  }
  const Ref<SceneObject> badge = engine::instantiate(source->root(), parent);
  if (const auto image = badge->getComponent<engine::Image>(); image && sprite) image->setSprite(sprite);

  // Half of the parent's size to each side, minus half of the badge's size.
  const Vector2 side{static_cast<float>(columnOf(anchor) - 1) * 0.5f, static_cast<float>(rowOf(anchor) - 1) * -0.5f};
  // The size of the badge comes from the argument, not from the badge itself. With column 2 and
  // row 2, `side` is (0.5, -0.5), so a parent of 200 by 100 and a size of 40 by 20 give (80, -40).
  badge->getComponent<RectTransform>()->setAnchoredPosition((parent->size() - size.xy()) * side);
  return badge;
}

void GraphicsRaycast(Ref<engine::Camera>, Vector2 screenPosition) {
  if (!engine::EventSystem::current()) return;
  engine::PointerEvent event;
  event.position = screenPosition;
  engine::EventSystem::raycastAll(event, GraphicsRaycast_list);
}

Vector2 ViewportPosToCanvasAnchoredPos(Ref<engine::Canvas> canvas, Vector2 viewport) {
  // Moves the origin from the corner to the centre. On a canvas of 800 by 600, the viewport point
  // (0.75, 0.5) gives (200, 0).
  return (viewport - Vector2(0.5f, 0.5f)) * canvas->rectTransform()->size();
}

Vector2 WorldPosToCanvasAnchoredPos(Ref<RectTransform> canvas, Ref<engine::Camera> camera, const Vector3& world) {
  return (camera->worldToViewport(world).xy() - Vector2(0.5f, 0.5f)) * canvas->size();
}

Vector3 CanvasWorldPosToViewportPoint(Ref<RectTransform> canvas, const Vector3& world) {
  const Vector3 local = canvas->inverseTransformPoint(world);
  // A local x of 200 on a canvas 800 wide gives 0.75. This needs a canvas whose local origin is
  // its centre. z stays a local depth and is not scaled.
  return {local.x / canvas->width() + 0.5f, local.y / canvas->height() + 0.5f, local.z};
}

Vector2 WorldToCanvasPosition(Ref<engine::Canvas> canvas, Ref<engine::Camera> camera, const Vector3& world) {
  const Vector2 pixel = camera->worldToScreen(world).xy();
  if (canvas->mode() == engine::Canvas::Mode::Overlay) return pixel;
  const engine::Ray ray = camera->screenPointToRay(pixel);
  const Transform& plane = canvas->transform();
  // If the ray does not meet the plane of the canvas, `distance` is empty and the position of the
  // canvas is used instead.
  const auto distance = engine::Physics::rayPlane(ray.origin, ray.direction, plane.position(), plane.forward());
  return (distance ? ray.origin + ray.direction * *distance : plane.position()).xy();
}

Vector3 CanvasObjectToCamera(
    Ref<RectTransform> object, Ref<RectTransform> canvas, Ref<engine::Camera> camera, float zOffset) {
  return camera->viewportToWorld({CanvasWorldPosToViewportPoint(canvas, object->position()).xy(), zOffset});
}

// The window is the parent of the content, so the content must have one, and the cast needs it to
// be a RectTransform.
static engine::Rect windowOf(const engine::ScrollView& view) {
  return static_cast<RectTransform&>(*view.content()->parent()).rect();
}

// `position` 0 shows the left end of the content, 1 the right end.
static void scrollHorizontally(engine::ScrollView& view, float position) {
  const engine::Rect window = windowOf(view);
  const engine::Rect own = view.content()->rect();
  // With a window from -100 to 100 and content 500 wide whose rect starts at 0, position 0 gives
  // -100. Position 1 gives -400, which puts the right end of the content at 100.
  const float x = window.x - own.x - position * (own.width - window.width);
  TransformExtensions::SetLocalX(view.content(), x);
  view.stop();
}

static void scrollToTop(engine::ScrollView& view) {
  TransformExtensions::SetLocalY(view.content(), windowOf(view).top() - view.content()->rect().top());
  view.stop();
}

void SetScrollRectSizeHorizontal(Ref<engine::GridLayout> grid, Ref<engine::ScrollView> view, int itemCount) {
  const float spacing = grid->spacing().x;
  // There is one gap fewer than there are cells, so one spacing is taken off. Three cells of 100
  // with a spacing of 10 and a padding of 5 on each side give 330.
  static_cast<RectTransform&>(grid->transform())
      .setWidth((grid->cellSize().x + spacing) * static_cast<float>(itemCount) - spacing + grid->padding().left +
                grid->padding().right);
  scrollHorizontally(*view, 0);
}

void SetScrollRectSizeVertical(Ref<engine::GridLayout> grid, Ref<engine::ScrollView> view, int itemCount) {
  const float spacing = grid->spacing().y;
  static_cast<RectTransform&>(grid->transform())
      .setHeight((grid->cellSize().y + spacing) * static_cast<float>(itemCount) - spacing + grid->padding().top +
                 grid->padding().bottom);
  scrollToTop(*view);
}

void SetScrollRectPositionAndSize(
    Ref<engine::GridLayout> grid, Ref<engine::ScrollView> view, int positionIndex, int maxCount) {
  SetScrollRectSizeHorizontal(grid, view, maxCount + 1);
  // Index 0 shows the start and index `maxCount` the end, so 3 of 4 gives 0.75. A `maxCount` of 0
  // would divide by zero; the view then stays at the start, where the call above put it.
  if (maxCount > 0) scrollHorizontally(*view, static_cast<float>(positionIndex) / static_cast<float>(maxCount));
}

void RandomizeGridLayoutOrder(Ref<engine::LayoutGroup> layout) {
  for (int i = 0; i < layout->transform().childCount(); ++i) {
    Transform& child = *layout->transform().child(i);
    RandomBoolean() ? child.setAsLastSibling() : child.setAsFirstSibling();
  }
}

std::int32_t GUItextWidth(std::string_view text, float size) {
  engine::TextStyle style;
  style.font = engine::Label::standardFont();
  style.size = size;
  engine::TextLayout layout;
  layout.build(text, style, {}, 0);
  return engine::toInt32(layout.size.x);
}

Vector2 TextMeshSize(Ref<engine::Label> label) {
  return {label->preferredSize().x * label->transform().worldScale().x, 0};
}

// --- for developers

void DebugDrawCircle(const Vector3& center, float radius, float duration) {
  std::vector<Vector3> corners;
  // The corners go from 0 to 315 degrees. 360 is left out because `loop` joins the last corner to
  // the first.
  for (float degrees = 0; degrees < 360; degrees += 45)
    corners.push_back(center + engine::Quaternion::euler(0, degrees, 0) * Vector3(radius, 0, 0));
  const Ref<SceneObject> ring = SceneObject::create("Debug circle");
  const auto line = ring->addComponent<engine::LineRenderer>();
  line->setPoints(std::move(corners));
  line->loop = true;
  line->color.keys = {{0, {1, 0, 0}}};
  GameUtil::DestroyObjUnscaledTime(ring, duration);
}

// --- animation

float GetAnimationClipLength(Ref<engine::Animator> animator, std::string_view clipName) {
  // A clip with a length of 0 is treated as not found as well.
  if (const float length = animator->clipLength(clipName); length > 0) return length;
  Log::WriteError("Animation clip was not found " + std::string(clipName));
  return 0;
}

}  // namespace Tools
