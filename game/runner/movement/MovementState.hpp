#pragma once

#include "engine/base/Enum.hpp"

// The states of a runner. `SlideOverObstacle` and `Jumppad` are not states: they only name moves for the audience.
// clang-format off
ENUM(MOVEMENTSTATE, std::int32_t,
     Running, Jumping, Dropping, Sliding, QuickLanding, Rolling, FreeFalling, WallRun, WallClimb, Resuming, Dead,
     Lifting, Zipline, Stumble, BounceLand, SlideOverObstacle, Jumppad, COUNT)
// clang-format on
