#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Shakes its first child, which eases back afterwards. The follow camera has shakes of its own.
class cameraShake : public engine::Behaviour {
public:
  using Thing = engine::Ref<engine::SceneObject>;

  // Seconds, metres, and jolts a second of place and of rotation.
  void setShakeValues(float time, float amount, float speed, float speedRotation);
  // The player has hit the target.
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
  // The next jolt.
  void getNewPos();
  void getNewRotation();

  engine::Vector3 hitDir;  // towards the target as the player sees it, while it shakes
  Thing playerObject;      // of the last shake without a target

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
  float shakePosElapsed = 1;  // of the way to the target; 1: it rests
  float targetRotationElapsed = 1;
};
