#pragma once

#include "engine/base/Enum.hpp"

// clang-format off
// Power-ups that keep their distance from each other.
ENUM(POWERUPSPAWNGROUP, std::int16_t,
     None, Default, MissionCollectable, HealthCollectable, TrickyJumpHealthCollectable, CannonCollectable,
     GuaranteedHealthCollectable, GuaranteedMissionCollectable, SuperPowersCollectable,
     TrickyJumpSuperPowersCollectable, COUNT)
// clang-format on
