#pragma once

#include "game/framework/SerializedConfigAsset.hpp"
#include "game/util/FixedString.hpp"

#include <cstdint>
#include <vector>

// Races against others.
class Multiplayer : public SerializedConfigAsset {
public:
  // At speed triggers: how long a change takes, and by how much.
  float SpeedChangerDuration = 0;
  float SpeedUpMultiplierAdd = 0.5f;
  float SpeedDownMultiplierAdd = -0.5f;
  std::int32_t seedGhostDataVersion = 0;  // of the runs that the game brings along
  std::vector<String_5_Array> nickParts;  // two of them make a nickname; at least one
  FIELDS(SpeedChangerDuration, SpeedUpMultiplierAdd, SpeedDownMultiplierAdd, seedGhostDataVersion, nickParts)
};
