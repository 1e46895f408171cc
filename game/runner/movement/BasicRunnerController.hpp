#pragma once

#include "engine/base/Math.hpp"
#include "game/runner/movement/MovementController.hpp"

#include <cstdint>

// The running, jumping and climbing character of a race.
class BasicRunnerController : public MovementController {
public:
  using BasicRunnerSettings = ::BasicRunnerSettings;
};
