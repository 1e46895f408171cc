/*
 * Shakes a child object by a chain of jolts towards random targets. Position and rotation have
 * separate progress values that run from 0 to 1 in `onFrame`; on reaching 1 they start the next
 * jolt while the shake lasts. When the time is up, `stopShake` makes the default pose the last
 * target. `onStart` has to run first, since it finds the child and stores that pose.
 */
#include "game/presentation/effects/cameraShake.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"

COMPONENT(cameraShake, engine::Behaviour);
OPERATION(cameraShake, setShakeValues);
OPERATION(cameraShake, stopShake);

void cameraShake::onStart() {
  child = transform().child(0);
  targetShakePos = childDefaultPosition = child->localPosition();
  targetRotation = defaultChildRotation = child->localRotation();
  shakePosElapsed = targetRotationElapsed = 1;
}

void cameraShake::setShakeValues(float time, float amount, float speed, float speedRotation) {
  ShakeTime = time;
  ShakeAmount = amount;
  ShakeSpeed = speed;
  ShakeSpeedRotation = speedRotation;
}

void cameraShake::begin(bool applyRotationWithShake) {
  ElapsedTime = 0;
  if (applyRotationWithShake) getNewRotation();
  getNewPos();
}

void cameraShake::shakeCamera(Thing player, bool applyRotationWithShake, Thing target) {
  if (applyRotationWithShake) {
    const engine::Transform& from = player->transform();
    // The inverse rotation turns the world direction into the player's own coordinates, and
    // normalizing drops the distance.
    hitDir = (from.rotation().inverse() * (target->transform().position() - from.position())).normalized();
  }
  begin(applyRotationWithShake);
}

void cameraShake::shakeCamera(Thing player,
    float time,
    float amount,
    float speed,
    float speedRotation,
    bool applyRotationWithShake,
    Thing target) {
  setShakeValues(time, amount, speed, speedRotation);
  shakeCamera(player, applyRotationWithShake, target);
}

void cameraShake::shakeCamera(
    Thing player, float time, float amount, float speed, float speedRotation, bool applyRotationWithShake) {
  playerObject = player;
  setShakeValues(time, amount, speed, speedRotation);
  begin(applyRotationWithShake);
}

void cameraShake::getNewPos() {
  targetShakePos = engine::Random::insideUnitSphere() * ShakeAmount;
  shakePosElapsed = 0;
}

void cameraShake::getNewRotation() {
  // Drawn in a statement of its own, because C++ leaves the order of evaluation of arguments open.
  // Two draws in one call could swap their values.
  const float pitch = engine::Random::range(-0.2f, 0.2f);
  targetRotation = defaultChildRotation * engine::Quaternion::euler(pitch, 0, engine::Random::range(-1.0f, 1.0f));
  targetRotationElapsed = 0;
}

void cameraShake::stopShake() {
  // Marks the time as used up, so that `onFrame` doesn't call this again and restart the way back
  // in each frame.
  ElapsedTime = ShakeTime;
  targetShakePos = childDefaultPosition;
  targetRotation = defaultChildRotation;
  shakePosElapsed = targetRotationElapsed = 0;
  // Lets the return take two seconds. The value stays until the next `setShakeValues`.
  ShakeSpeed = 0.5f;
  hitDir = {};
}

void cameraShake::onFrame() {
  const float frameTime = engine::Time::frameTime();
  // Decided before the jolts advance, so that none starts in the frame in which the shake ends.
  const bool goesOn = ElapsedTime + frameTime < ShakeTime;
  if (shakePosElapsed < 1) {
    shakePosElapsed += frameTime * ShakeSpeed;
    // Starts from the current position and not from that at the start of the jolt, so the child
    // nears the target faster than the progress alone suggests. At a speed of 2 a jolt takes half
    // a second.
    child->setLocalPosition(engine::lerp(child->localPosition(), targetShakePos, shakePosElapsed));
    if (shakePosElapsed >= 1 && goesOn) getNewPos();
  }
  if (targetRotationElapsed < 1) {
    targetRotationElapsed += frameTime * ShakeSpeedRotation;
    child->setLocalRotation(engine::lerp(child->localRotation(), targetRotation, targetRotationElapsed));
    if (targetRotationElapsed >= 1 && goesOn) getNewRotation();
  }
  if (goesOn)
    ElapsedTime += frameTime;
  else if (ElapsedTime < ShakeTime)
    stopShake();
}
