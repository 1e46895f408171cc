#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// The root of everything that sounds: it goes where the player goes.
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
