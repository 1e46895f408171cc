#pragma once

#include "engine/base/Enum.hpp"

// The phases that live states write into a recorded run and ghosts act out. The numbers are part of that format.
// clang-format off
ENUM(RunningPhase, std::int8_t, Default, SpeedUp, SpeedDown, MAX)
ENUM(WallClimbPhase, std::int8_t,
     Default, ClimbObstacleHit, ClimbUp, JumpOver, MoveLeft, MoveRight, ExitSideways, Blocked, SideCollision, MAX)
ENUM(JumpPhase, std::int8_t, Default, DoubleJump, ModifiedJump, WallRunJump, MAX)
// clang-format on
