#pragma once

#include "engine/base/Enum.hpp"

// The phases that the states write into a recorded run, and that a replay shows. Recorded runs store the numbers.
// clang-format off
ENUM(RunningPhase, std::int8_t, Default, SpeedUp, SpeedDown, MAX)
ENUM(WallClimbPhase, std::int8_t,
     Default, ClimbObstacleHit, ClimbUp, JumpOver, MoveLeft, MoveRight, ExitSideways, Blocked, SideCollision, MAX)
ENUM(JumpPhase, std::int8_t, Default, DoubleJump, ModifiedJump, WallRunJump, MAX)
// clang-format on
