/*
 * Finds the controls that a finger could use now, by asking the event system what a tap at the
 * middle of each rectangle would reach.
 */
#include "tests/support/Controls.hpp"

#include "engine/scene/Scenes.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/ui/events/InputListener.hpp"

std::vector<Control> Control::all() {
  std::vector<Control> found;
  std::vector<engine::PointerHit> hits;
  for (const engine::Ref<engine::RectTransform> rect : engine::Scenes::findAll<engine::RectTransform>()) {
    const engine::Ref<engine::SceneObject> object = rect->object();
    const auto takes = [&](engine::Callback kind, engine::Ref<engine::SceneObject> touched) {
      // The handler may be a parent of what was touched, so a label on top of its own button still
      // counts as the button.
      return engine::EventSystem::handlerOf(touched, kind) == object;
    };
    const auto takesTap = [&](engine::Ref<engine::SceneObject> touched) {
      return takes(engine::Callback::onPointerClick, touched) || takes(engine::Callback::onPointerDown, touched);
    };
    if (!object->activeInHierarchy() || !takesTap(object)) continue;
    const std::array corners = rect->worldCorners();
    // Corners 0 and 2 are opposite: (100, 200) and (300, 260) give (200, 230).
    const engine::Vector2 middle = ((corners[0] + corners[2]) / 2).xy();
    engine::EventSystem::raycastAll({.position = middle}, hits);
    // The first hit lies on top. If it belongs to another control, this one is covered and left
    // out.
    if (!engine::Rect(0, 0, 540, 960).contains(middle) || hits.empty() || !takesTap(hits.front().object)) continue;
    Control& control = found.emplace_back(Control{object->name(), middle});
    if (const auto listener = object->getComponent<InputListener>()) {
      control.event = listener->arg2;
      control.argument = listener->arg1;
    }
  }
  return found;
}
