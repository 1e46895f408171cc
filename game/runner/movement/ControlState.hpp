#pragma once

#include "engine/base/Enum.hpp"

// Flags that determine how a runner moves and whether it can be steered.
//   MovementControl  it runs forward at its current speed
//   InputControl     it reacts to swipes
//   ClimbControl     it is held at a wall
//   RotoControl      the rescue drone carries it
// clang-format off
ENUM(CONTROLSTATE, std::int32_t,
     NoControl = 0, MovementControl = 2, InputControl = 4, FullControl = 6, DeclineControl = 8, RiseControl = 16,
     AnimationControl = 24, ClimbControl = 32, RotoControl = 64)
// clang-format on

constexpr CONTROLSTATE operator|(CONTROLSTATE one, CONTROLSTATE other) {
  return static_cast<CONTROLSTATE>(engine::toInt(one) | engine::toInt(other));
}
