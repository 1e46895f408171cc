#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/runner/movement/BasicRunnerSettings.hpp"

// Whatever moves along the track by its own rules.
class MovingObject : public engine::Behaviour {
public:
  using BaseMovementSettings = ::BaseMovementSettings;

  // The hit test also takes what the runner already overlaps.
  bool CheckOverlaps = true;
};
