#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Shakes its first child, which eases back afterwards. The follow camera has shakes of its own.
class cameraShake : public engine::Behaviour {
public:
  // Seconds, metres, and jolts a second of place and of rotation.
  void setShakeValues(float time, float amount, float speed, float speedRotation);
  void shakeCamera(bool applyRotationWithShake);
  void shakeCamera(float time, float amount, float speed, float speedRotation, bool applyRotationWithShake);
  void stopShake();

  void onStart() override;
  void onFrame() override;

  FIELDS(ShakeTime, ShakeAmount, ShakeSpeed, ShakeSpeedRotation)

private:
  void getNewPos();
  void getNewRotation();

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
