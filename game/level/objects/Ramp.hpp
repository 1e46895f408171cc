#pragma once

#include "engine/scene/Behaviour.hpp"

class LaneObject;

// Part of the collider of a ramp: a box rotated about x by 90° minus the slope, so that its y axis points uphill.
class Ramp : public engine::Behaviour {
public:
  engine::Ref<engine::Collider> MyCollider;
  engine::Ref<LaneObject> MyLaneObject;
  float RampLength = 0;

  void onCreate() override;

  FIELDS(RampLength)
};
