#pragma once

#include "engine/scene/Behaviour.hpp"

class LaneObject;

// On the collider of a ramp: a box turned about x by 90° less the slope, so that its y runs uphill.
class Ramp : public engine::Behaviour {
public:
  engine::Ref<engine::Collider> MyCollider;
  engine::Ref<LaneObject> MyLaneObject;
  float RampLength = 0;

  void onCreate() override;

  FIELDS(RampLength)
};
