#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/tables/VictoryRoadTier.hpp"

#include <span>
#include <string>
#include <vector>

struct VictoryRoadReward {
  std::int32_t unlock = 0;   // trophies needed
  std::string raceUnlocked;  // the id of a race, or empty
  std::string rewardGroup;   // an id in the RewardGroupAsset, or empty
  std::string eventUnlock;
  FIELDS(unlock, raceUnlocked, rewardGroup, eventUnlock)
};

// The rows of the victory road, in ascending order of trophies.
class VictoryRoadAsset : public engine::ConfigAsset {
public:
  bool isEnabled = false;
  std::vector<VictoryRoadReward> rewards;
  FIELDS(isEnabled, rewards)

  // The id of the `n`-th race on the road, counted from 1; empty if there are fewer.
  std::string GetRaceUnlocked(std::int32_t n) const;
  // Returns all rows before the first one that needs more than `trophies`.
  std::span<const VictoryRoadReward> GetReached(std::int32_t trophies) const;
};

struct VictoryRoadTierValue {
  VictoryRoadTier name{};
  std::int32_t required = 0;  // trophies needed
  FIELDS(name, required)
};

// The leagues, in ascending order.
class VictoryRoadTierAsset : public engine::ConfigAsset {
public:
  std::vector<VictoryRoadTierValue> tiers;
  FIELDS(tiers)

  // The index of the last league reached with `points` trophies; 0 if none is reached.
  std::int32_t GetTierIndex(std::int32_t points) const;
  // True if a league begins at exactly `points` trophies.
  bool IsPointsOnTier(std::int32_t points) const;
};
