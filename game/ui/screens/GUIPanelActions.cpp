/*
 * Turns a point in the world into a pivot, so that a panel scaled around it seems to grow from
 * there. Both overloads divide the distance from the canvas by a size in world units.
 */
#include "game/ui/screens/GUIPanelActions.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/core/Log.hpp"

using engine::RectTransform;
using engine::Ref;

COMPONENT(GUIPanelActions, engine::Behaviour);

namespace {

// Returns the position of a point in the world, relative to the canvas and as a fraction of `size`.
engine::Vector2 shareOf(engine::Vector2 size, engine::Vector3 point, const RectTransform& canvas) {
  // The size is multiplied by the canvas scale to match world units: a point 200 to the right,
  // with a width of 800 and a scale of 0.5, gives 200 / 400 = 0.5.
  const engine::Vector3 way = point - canvas.position();
  const engine::Vector3 scale = canvas.worldScale();
  return {way.x / (size.x * scale.x), way.y / (size.y * scale.y)};
}

}  // namespace

void GUIPanelActions::onCreate() {
  if (instance) Log::WriteError("multiple instances of GUIPanelActions");
  instance = this;
}

void GUIPanelActions::effect_ChangePivotPointToCaller(Ref<engine::Transform> linkedItem, Ref<RectTransform> canvas) {
  if (!linkedItem) return;
  canvas->child(0)->getComponent<RectTransform>()->setPivot(shareOf(canvas->size(), linkedItem->position(), *canvas));
}

void GUIPanelActions::effect_ChangePivotPointToCaller(
    float x, float y, Ref<RectTransform> canvas, Ref<RectTransform> target) {
  // The height counts one and a half times: a target 600 high is treated as 900, so at scale 1 a
  // distance of 450 gives 0.5.
  target->setPivot(shareOf({target->width(), target->height() * 1.5f}, {x, y, 0}, *canvas));
}
