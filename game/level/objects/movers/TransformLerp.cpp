/*
 * Computes position and scale afresh from one progress value, each through its own curve, so calls
 * do not build on one another.
 */
#include "game/level/objects/movers/TransformLerp.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"

COMPONENT(TransformLerp, engine::Behaviour);
OPERATION(TransformLerp, DoProgress);

void TransformLerp::DoProgress(float progress) {
  transform().setLocalPosition(engine::lerp(StartPosition, EndPosition, PositionCurve.evaluate(progress)));
  transform().setLocalScale(engine::lerp(StartScale, EndScale, ScaleCurve.evaluate(progress)));
}
