#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Shakes the first child of its object, which returns to its place afterwards. SmartFollower has its own shakes.
class cameraShake : public engine::Behaviour {
public:
  using Thing = engine::Ref<engine::SceneObject>;

  // `time` is in seconds, `amount` in metres, `speed` and `speedRotation` in jolts per second.
  void setShakeValues(float time, float amount, float speed, float speedRotation);
  // For a player who has hit `target`.
  void shakeCamera(Thing player, bool applyRotationWithShake, Thing target);
  void shakeCamera(Thing player,
      float time,
      float amount,
      float speed,
      float speedRotation,
      bool applyRotationWithShake,
      Thing target);
  void shakeCamera(
      Thing player, float time, float amount, float speed, float speedRotation, bool applyRotationWithShake);
  void stopShake();
  // Start the next jolt, to a new random position or rotation.
  void getNewPos();
  void getNewRotation();

  engine::Vector3 hitDir;  // direction of the target in the player's coordinates, during the shake
  Thing playerObject;      // the player of the last shake without a target

  void onStart() override;
  void onFrame() override;

  FIELDS(ShakeTime, ShakeAmount, ShakeSpeed, ShakeSpeedRotation)

private:
  void begin(bool applyRotationWithShake);

  float ShakeTime = 2;
  float ShakeAmount = 3;
  float ShakeSpeed = 2;
  float ShakeSpeedRotation = 2;

  engine::Ref<engine::Transform> child;
  engine::Vector3 childDefaultPosition, targetShakePos;
  engine::Quaternion defaultChildRotation, targetRotation;
  float ElapsedTime = 0;
  float shakePosElapsed = 1;  // progress towards the target position; 1: at rest
  float targetRotationElapsed = 1;
};
