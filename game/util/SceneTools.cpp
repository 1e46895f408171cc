/*
 * Collects free functions for the object tree, screen layout, raycasts and animation clips. Both
 * functions that empty a parent share detachLastChild and differ in when the objects die. Lookups
 * that fail are logged and answered with an empty reference or 0, so callers have to expect these.
 */
#include "game/util/SceneTools.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/Template.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/RectTransform.hpp"
#include "engine/ui/Screen.hpp"
#include "game/framework/Log.hpp"

using engine::Component;
using engine::Ref;
using engine::SceneObject;
using engine::Transform;

namespace Tools {

// --- objects and their tree

std::string getFullPath(Ref<Transform> transform) {
  if (!transform) return "null";
  std::string path;
  // Names are put in front while climbing to the root: C inside B inside A grows from "/C" to
  // "/B/C" to "/A/B/C".
  for (; transform; transform = transform->parent()) path.insert(0, "/" + transform->name());
  return path;
}

std::string getFullPath(Ref<SceneObject> object) { return object ? getFullPath(object->transform()) : "null"; }

void Destroy(Ref<SceneObject> object) { engine::destroy(object); }

void Destroy(Ref<Component> component) {
  // Null takes this path too, which also protects the type check from it.
  if (!component || !component->isA<Transform>()) return engine::destroy(component);
  // A transform cannot be removed from its object, so the whole object goes. The path is logged
  // first, while the object still exists.
  Log::WriteError("Trying to destroy transform " + getFullPath(component->transform()));
  engine::destroy(component->object());
}

// A child that is detached from an inactive parent would wake up for its last frame.
static Ref<SceneObject> detachLastChild(Transform& parent) {
  Transform& child = *parent.children().back();
  if (!parent.object().activeInHierarchy()) child.object().setActive(false);
  child.setParent({});
  return child.object();
}

// Destruction is delayed, but detaching lowers the child count at once. This ends the loop, and
// the parent is already empty when the function returns.
void DestroyChildren(Ref<Transform> parent) {
  while (parent && parent->childCount() > 0) engine::destroy(detachLastChild(*parent));
}

// Here the children no longer exist on return, so references to them must not be used afterwards.
void DestroyChildrenImmediate(Ref<Transform> parent) {
  while (parent && parent->childCount() > 0) engine::destroyNow(detachLastChild(*parent));
}

// --- screens

void HandleSafeAreaForPanel(Ref<engine::RectTransform> panel, bool onlyMaxY) {
  const engine::Rect area = engine::Screen::safeArea();
  const auto width = static_cast<float>(engine::Screen::width());
  const auto height = static_cast<float>(engine::Screen::height());
  // Anchors are fractions of the parent, so dividing by the screen size fits a panel whose parent
  // fills the screen. A safe top of 1900 on a height of 2000 gives 0.95.
  if (!onlyMaxY) panel->setAnchorMin({area.x / width, area.y / height});
  panel->setAnchorMax({onlyMaxY ? panel->anchorMax().x : area.right() / width, area.top() / height});
}

Ref<SceneObject> addNotificationObject(std::string_view path,
    Ref<engine::RectTransform> parent,
    engine::Alignment anchor,
    const engine::Asset<engine::Sprite>& sprite,
    const engine::Vector3& size) {
  const auto source = engine::Builtin::load<engine::Template>(path);
  if (!source) {
    Log::WriteError("Template load failed " + std::string(path));
    return {};
  }
  const Ref<SceneObject> badge = engine::instantiate(source->root(), parent);
  // Without a sprite, the badge keeps the picture of its template.
  if (const auto image = badge->getComponent<engine::Image>(); image && sprite) image->setSprite(sprite);

  // Half of the parent's size to each side, less half of the badge's.
  const engine::Vector2 side{
      static_cast<float>(columnOf(anchor) - 1) * 0.5f, static_cast<float>(rowOf(anchor) - 1) * -0.5f};
  // The size comes from the caller, not from the badge. For a parent 200 wide, a badge 40 wide and
  // column 2, the offset is (200 - 40) * 0.5 = 80, which puts the two edges flush if the badge is
  // anchored and pivoted at the centre.
  badge->getComponent<engine::RectTransform>()->setAnchoredPosition((parent->size() - size.xy()) * side);
  return badge;
}

void GraphicsRaycast(Ref<engine::Camera>, engine::Vector2 screenPosition) {
  // Hits are delivered through GraphicsRaycast_list, which stays as it was if there is no event
  // system.
  if (!engine::EventSystem::current()) return;
  engine::PointerEvent event;
  event.position = screenPosition;
  engine::EventSystem::raycastAll(event, GraphicsRaycast_list);
}

// --- animation

float GetAnimationClipLength(Ref<engine::Animator> animator, std::string_view clipName) {
  // A length of 0 counts as not found, so an empty clip is logged like a missing one.
  if (const float length = animator->clipLength(clipName); length > 0) return length;
  Log::WriteError("Animation clip was not found " + std::string(clipName));
  return 0;
}

}  // namespace Tools
