/*
 * Turns its object a step further each frame: 3.6 degrees at the default speed and 0.02 seconds
 * per frame.
 */
#include "game/level/objects/movers/Rotator.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"

COMPONENT(Rotator, engine::Behaviour);

void Rotator::onFrame() {
  const auto step = engine::Quaternion::aroundAxis(Axis, RotationSpeed * engine::Time::frameTime());
  // Multiplying on the right keeps the axis local; normalizing stops rounding errors from adding
  // up.
  transform().setLocalRotation((transform().localRotation() * step).normalized());
}
