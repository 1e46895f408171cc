#pragma once

#include "engine/base/Enum.hpp"

// clang-format off
// Groups of power-ups that keep a distance from each other.
ENUM(POWERUPSPAWNGROUP, std::int16_t,
     None, Default, MissionCollectable, HealthCollectable, TrickyJumpHealthCollectable, CannonCollectable,
     GuaranteedHealthCollectable, GuaranteedMissionCollectable, SuperPowersCollectable,
     TrickyJumpSuperPowersCollectable, COUNT)
// clang-format on
