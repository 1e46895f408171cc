#pragma once

#include <cstdint>
#include <string>

// The number of the race that the player has reached on the victory road.
struct RaceIndexHelper {
  static inline std::int32_t debugIndex = -1;  // replaces the number, unless it is -1

  static std::int32_t RaceIndex();  // from 1
  static std::string RaceString();  // "RACE 3"
};
