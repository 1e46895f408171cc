#pragma once

#include "engine/base/Enum.hpp"

// Where a lane object goes while the player comes near; also which way a route leads. Forward moves no object, and
// ConvertSpeedToLanes hands the speed to the object's animator.
ENUM(MovementDirection, std::int32_t, None, Towards, Right, Left, Up, Down, Forward, ConvertSpeedToLanes)

ENUM(MovementLoop, std::int32_t, None, UpDown, LeftRight, BackForth)

ENUM(RotationDirection, std::int32_t, None, Loop, PingPong)
