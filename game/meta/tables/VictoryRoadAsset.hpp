#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/tables/VictoryRoadTier.hpp"

#include <span>
#include <string>
#include <vector>

struct VictoryRoadReward {
  std::int32_t unlock = 0;   // trophies
  std::string raceUnlocked;  // a race's id, or empty
  std::string rewardGroup;   // of the RewardGroupAsset, or empty
  std::string eventUnlock;
  FIELDS(unlock, raceUnlocked, rewardGroup, eventUnlock)
};

// What trophies bring, in ascending order.
class VictoryRoadAsset : public engine::ConfigAsset {
public:
  bool isEnabled = false;
  std::vector<VictoryRoadReward> rewards;
  FIELDS(isEnabled, rewards)

  // The n-th race that the road names, from 1 on; empty when there is none.
  std::string GetRaceUnlocked(std::int32_t n) const;
  // All before the first that asks for more.
  std::span<const VictoryRoadReward> GetReached(std::int32_t trophies) const;
};

struct VictoryRoadTierValue {
  VictoryRoadTier name{};
  std::int32_t required = 0;  // trophies
  FIELDS(name, required)
};

// The leagues, in ascending order.
class VictoryRoadTierAsset : public engine::ConfigAsset {
public:
  std::vector<VictoryRoadTierValue> tiers;
  FIELDS(tiers)

  // Of the last one reached; 0 when none is.
  std::int32_t GetTierIndex(std::int32_t points) const;
  // A league begins exactly here.
  bool IsPointsOnTier(std::int32_t points) const;
};
