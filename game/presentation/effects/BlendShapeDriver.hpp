#pragma once

#include "engine/scene/Behaviour.hpp"

// Lets a bone control a blend shape of the skinned mesh on this object: the weight is 0 at `minValue` and 100 at
// `maxValue`.
class BlendShapeDriver : public engine::Behaviour {
public:
  // All three rotation modes use the total angle of the bone, whatever its axis.
  // clang-format off
  ENUM_IN_CLASS(DriveMode, std::int32_t,
       LocalPositionZ, LocalPositionY, LocalPositionX, LocalRotationZ, LocalRotationY, LocalRotationX)
  // clang-format on

  DriveMode driveMode{};
  engine::Ref<engine::Transform> bone;
  std::int32_t shapeIndex = 0;
  float minValue = 0;
  float maxValue = 1;

  void onFrame() override;

  FIELDS(driveMode, bone, shapeIndex, minValue, maxValue)
};
