#pragma once

#include "engine/scene/Behaviour.hpp"

// Stands where its target stands, late in every frame, along the axes that it follows.
class SimpleTargetFollower : public engine::Behaviour {
public:
  bool FollowX = true, FollowY = true, FollowZ = true;
  engine::Ref<engine::Transform> Target;
  FIELDS(FollowX, FollowY, FollowZ, Target)

  void onLateFrame() override;
};
