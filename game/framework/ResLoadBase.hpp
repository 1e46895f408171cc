#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/JobQueue.hpp"

// The door to the content archives.
class ResLoadBase : public engine::Behaviour {
public:
  static inline engine::Ref<ResLoadBase> _instance;

  // Small jobs that make instances, sprites and pools from what was loaded.
  JobQueue myJobQueue;

  // Early in every frame.
  void FirstUpdate() { myJobQueue.Update(0.005f); }

  // Chooses the player's group for experiments and applies its values to the tuning asset.
  virtual void ApplyAbTests() {}

  void onCreate() override;
};
