#pragma once

#include "engine/base/Enum.hpp"

// What a runner is doing. `SlideOverObstacle` and `Jumppad` are no states: they only name a feat for the audience.
// clang-format off
ENUM(MOVEMENTSTATE, std::int32_t,
     Running, Jumping, Dropping, Sliding, QuickLanding, Rolling, FreeFalling, WallRun, WallClimb, Resuming, Dead,
     Lifting, Zipline, Stumble, BounceLand, SlideOverObstacle, Jumppad, COUNT)
// clang-format on
