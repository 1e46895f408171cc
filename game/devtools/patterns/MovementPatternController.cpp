/*
 * Moves an object along a pattern, either steadily or in jumps with rests between them. In each
 * call, GetNextPosition works out the step between two path positions and adds it to the object's
 * present position, so movement from elsewhere is kept. The caller must apply the result, as
 * onFrame does when `automatic` is set. JumpTime and LandingTime hold the state: the object is in
 * the air while the jump is the later of the two.
 */
#include "game/devtools/patterns/MovementPatternController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"
#include "game/devtools/patterns/MovementPattern.hpp"
#include "game/framework/flow/MainBase.hpp"

#include <cmath>

using engine::Vector3;

COMPONENT(MovementPatternController, engine::Behaviour);

void MovementPatternController::onStart() {
  StartingWorldPosition = transform().position();
  // Counts the start as a landing, so the first jump waits for JumpInterval.
  LandingTime = static_cast<float>(engine::Time::time());
}

void MovementPatternController::onFrame() {
  if (automatic)
    transform().setPosition(GetNextPosition(static_cast<float>(engine::Time::time()), MainBase::deltaTime));
}

Vector3 MovementPatternController::pointAt(float progress) const {
  return settings.MovementPattern->GetPointAlongPath(progress, ForwadDirection, RightDirection);
}

Vector3 MovementPatternController::GetNextPosition(float time, float deltaTime) {
  if (!settings.MovementPattern || settings.MovementStyle == MovementStyle::None) return transform().position();
  // Calculates this again, because the directions may have changed: only steps along the path may move the object.
  if (!IsInAir(time)) CurrentPathPosition = pointAt(CurrentProgress);
  const Vector3 before = CurrentPathPosition;

  if (settings.MovementStyle == MovementStyle::ConstantSpeed) {
    CurrentProgress += settings.MovementSpeed * deltaTime;
    CurrentPathPosition = pointAt(CurrentProgress);
  } else {
    // A jump that starts here already moves the object in this call, because Jump makes IsInAir
    // true.
    if (CanJump(time)) Jump(time);
    if (IsInAir(time)) CurrentPathPosition = CalculateJumpPosition(time, deltaTime);
  }
  return transform().position() + (CurrentPathPosition - before);
}

void MovementPatternController::Jump(float time) {
  // Solves JumpSpeed × air time = MovementSpeed × (air time + rest). With speeds 2 and 1 and a
  // rest of 1, it gives 1 second and a length of 2: 2 units in 2 seconds.
  const float airTime = settings.JumpInterval * settings.MovementSpeed / (settings.JumpSpeed - settings.MovementSpeed);
  const float length = settings.MovementStyle == MovementStyle::ConstantSpeedJumping ? settings.JumpSpeed * airTime
                                                                                     : settings.JumpDistance;
  // Equal speeds divide by zero above. Returning before any change leaves the object on the
  // ground.
  if (!settings.MovementPattern || !std::isfinite(length)) return;
  JumpTime = time;
  JumpPathPosition = CurrentPathPosition;
  CurrentProgress += length;
  LandingPathPosition = pointAt(CurrentProgress);
}

Vector3 MovementPatternController::CalculateJumpPosition(float time, float deltaTime) {
  const float length = engine::distance(JumpPathPosition, LandingPathPosition);
  const float flown = engine::distance(JumpPathPosition, CurrentPathPosition) + settings.JumpSpeed * deltaTime;
  const float share = length > 0 ? flown / length : 1;
  // Sets the landing time once, so that further calls don't prolong the rest.
  if (share >= 1 && JumpTime > LandingTime) LandingTime = time;
  if (JumpObject)
    JumpObject->setLocalPosition(
        UpDirection * (jumpCurve.evaluate(share * jumpCurve.duration()) * settings.JumpHeight));
  return engine::lerp(JumpPathPosition, LandingPathPosition, share);
}

void MovementPatternController::ChangeDirection() {
  // Mirrors both ends of the jump about the current position: with the object at 3 to the right, a
  // landing at 5 becomes 1. Distances from the object stay the same, so the jump goes on without a
  // jerk.
  const Vector3 normal = RightDirection.normalized();
  for (Vector3* const point : {&JumpPathPosition, &LandingPathPosition})
    *point -= normal * (2 * (*point - CurrentPathPosition).dot(normal));
  RightDirection = -RightDirection;
}
