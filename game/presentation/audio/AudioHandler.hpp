#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// The root object of all sounds. It follows the player.
class AudioHandler : public engine::Behaviour {
public:
  static inline engine::Ref<AudioHandler> Instance;

  engine::Ref<engine::Transform> MyTransform;
  engine::Ref<engine::Transform> FollowTarget;
  engine::Vector3 FollowOffset;

  void onCreate() override;
  void onLateFrame() override;

  FIELDS(FollowOffset)
};
