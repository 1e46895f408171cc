#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Spins its object about an axis of its own.
class Rotator : public engine::Behaviour {
public:
  engine::Vector3 Axis;
  float RotationSpeed = 180;  // degrees a second

  void onFrame() override;

  FIELDS(Axis, RotationSpeed)
};
