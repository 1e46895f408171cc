#pragma once

#include <cstdint>

// Which races the player's likes have unlocked: all up to the first that asks for more.
class RaceUnlocker {
public:
  static std::int32_t Likes();
  // With so many more likes, or fewer.
  static std::int32_t GetUnlockedRaceCount(std::int32_t offset);
  static std::int32_t UnlockedRaceCount() { return GetUnlockedRaceCount(0); }
};
