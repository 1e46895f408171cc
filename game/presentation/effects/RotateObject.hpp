#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Turns its object for ever, or takes back what somebody else has turned it beyond an angle, once.
class RotateObject : public engine::Behaviour {
public:
  ENUM_IN_CLASS(Clock, std::int32_t, Scaled, FixedStep, Unscaled)

  bool continuousRotation = false;
  float speed = 20;  // degrees a second
  engine::Vector3 axis = engine::Vector3::up;
  Clock updateMode{};
  float stopAfterDegrees = -1;  // without continuous rotation
  bool rotateObject = true;

  void onCreate() override;
  void onFrame() override;

  FIELDS(speed, stopAfterDegrees, continuousRotation, updateMode, axis, rotateObject)

private:
  void limitRotation();

  engine::Quaternion previousRotation;
  float currentAngleDiff = 0;
};
