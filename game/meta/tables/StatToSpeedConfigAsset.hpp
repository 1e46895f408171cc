#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <vector>

struct StatToSpeedConfig {
  std::int32_t lowerBound = 0;
  std::int32_t upperBound = 0;  // how many points this tier holds
  std::int32_t boostToSpeed = 0;
  float averagePerStat = 0;  // percent of speed for each of them
  FIELDS(lowerBound, upperBound, boostToSpeed, averagePerStat)
};

// What the points of a stat are worth, tier after tier.
class StatToSpeedConfigAsset : public engine::ConfigAsset {
public:
  std::vector<StatToSpeedConfig> configs;
  FIELDS(configs)
};
