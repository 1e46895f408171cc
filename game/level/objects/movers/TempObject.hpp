#pragma once

#include "engine/scene/Behaviour.hpp"

// Destroys its object once the player has passed it.
class TempObject : public engine::Behaviour {
public:
  bool destroyAfterPlayerPasses = true;

  void onFrame() override;

  FIELDS(destroyAfterPlayerPasses)
};
