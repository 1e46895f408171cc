#pragma once

#include "game/opponents/race/RacesAsset.hpp"

#include <cstdint>

// Tells which races the player's likes have unlocked: all before the first one that requires more.
class RaceUnlocker {
public:
  static std::int32_t Likes();
  static bool IsUnlocked(const RacesAsset::Race& race) { return race.likesRequirement <= Likes(); }
  // The number of races that would be unlocked with `offset` more likes; `offset` may be negative.
  static std::int32_t GetUnlockedRaceCount(std::int32_t offset);
  static std::int32_t UnlockedRaceCount() { return GetUnlockedRaceCount(0); }
};
