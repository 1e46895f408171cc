/*
 * Turns an object by its own speed, or watches how far others turn it and stops at a limit. Both
 * modes work in `onFrame` while `rotateObject` is set; reaching the limit clears it.
 */
#include "game/presentation/effects/RotateObject.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"

COMPONENT(RotateObject, engine::Behaviour);

static float frameTimeBy(RotateObject::Clock clock) {
  switch (clock) {
    case RotateObject::Clock::Scaled: return engine::Time::frameTime();
    case RotateObject::Clock::FixedStep: return engine::Time::physicsStep();
    case RotateObject::Clock::Unscaled: return engine::Time::unscaledFrameTime();
  }
  return 0;
}

void RotateObject::onCreate() { previousRotation = transform().rotation(); }

void RotateObject::onFrame() {
  if (!rotateObject) return;
  if (continuousRotation)
    transform().rotate(axis * (frameTimeBy(updateMode) * speed));
  else if (stopAfterDegrees > 0)
    limitRotation();
}

void RotateObject::limitRotation() {
  // Adds up the angle between frames, which has no sign, so turning back counts too.
  currentAngleDiff += engine::angleBetween(previousRotation, transform().rotation());
  previousRotation = transform().rotation();
  if (currentAngleDiff <= stopAfterDegrees) return;
  // Takes back the excess about y: with a limit of 90 and a sum of 93, it turns by -3.
  transform().rotate({0, stopAfterDegrees - currentAngleDiff, 0});
  rotateObject = false;
}
