#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Either rotates its object continuously; or limits, once, a rotation by others to `stopAfterDegrees`.
class RotateObject : public engine::Behaviour {
public:
  ENUM_IN_CLASS(Clock, std::int32_t, Scaled, FixedStep, Unscaled)

  bool continuousRotation = false;
  float speed = 20;  // degrees per second
  engine::Vector3 axis = engine::Vector3::up;
  Clock updateMode{};
  float stopAfterDegrees = -1;  // used without `continuousRotation`
  bool rotateObject = true;

  void onCreate() override;
  void onFrame() override;

  FIELDS(speed, stopAfterDegrees, continuousRotation, updateMode, axis, rotateObject)

private:
  void limitRotation();

  engine::Quaternion previousRotation;
  float currentAngleDiff = 0;
};
