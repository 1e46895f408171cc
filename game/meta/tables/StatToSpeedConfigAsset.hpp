#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <vector>

struct StatToSpeedConfig {
  std::int32_t lowerBound = 0;
  std::int32_t upperBound = 0;  // the number of points in this tier
  std::int32_t boostToSpeed = 0;
  float averagePerStat = 0;  // percent of speed for each point of this tier
  FIELDS(lowerBound, upperBound, boostToSpeed, averagePerStat)
};

// How much speed the points of a stat give. The points fill one tier after the other.
class StatToSpeedConfigAsset : public engine::ConfigAsset {
public:
  std::vector<StatToSpeedConfig> configs;
  FIELDS(configs)
};
