#pragma once

#include "engine/scene/Behaviour.hpp"

// Moves its object to the position of the target, late in every frame, along the chosen axes.
class SimpleTargetFollower : public engine::Behaviour {
public:
  bool FollowX = true, FollowY = true, FollowZ = true;
  engine::Ref<engine::Transform> Target;
  FIELDS(FollowX, FollowY, FollowZ, Target)

  void onLateFrame() override;
};
