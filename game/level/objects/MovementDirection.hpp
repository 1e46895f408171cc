#pragma once

#include "engine/base/Enum.hpp"

// The direction in which a lane object moves while the player comes near; also the direction of a route. `Forward`
// moves no object. `ConvertSpeedToLanes` passes the speed to the object's animator.
ENUM(MovementDirection, std::int32_t, None, Towards, Right, Left, Up, Down, Forward, ConvertSpeedToLanes)

ENUM(MovementLoop, std::int32_t, None, UpDown, LeftRight, BackForth)

ENUM(RotationDirection, std::int32_t, None, Loop, PingPong)
