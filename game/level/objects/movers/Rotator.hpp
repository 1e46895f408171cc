#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Rotates its object about an axis in the object's own coordinates.
class Rotator : public engine::Behaviour {
public:
  engine::Vector3 Axis;
  float RotationSpeed = 180;  // degrees per second

  void onFrame() override;

  FIELDS(Axis, RotationSpeed)
};
