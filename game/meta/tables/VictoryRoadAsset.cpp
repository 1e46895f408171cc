/*
 * Answers lookups on the trophy road and its leagues by scanning the tables from the front. The
 * lookups by trophies need ascending rows, because they stop at the first row above the given
 * count.
 */
#include "game/meta/tables/VictoryRoadAsset.hpp"

#include "engine/base/Registration.hpp"

#include <algorithm>

ASSET(VictoryRoadAsset, engine::ConfigAsset);
ASSET(VictoryRoadTierAsset, engine::ConfigAsset);

std::string VictoryRoadAsset::GetRaceUnlocked(std::int32_t n) const {
  std::int32_t count = 0;
  // Rows without a race don't advance `count`. No row matches an `n` below 1.
  for (const VictoryRoadReward& reward : rewards)
    if (!reward.raceUnlocked.empty() && ++count == n) return reward.raceUnlocked;
  return {};
}

std::span<const VictoryRoadReward> VictoryRoadAsset::GetReached(std::int32_t trophies) const {
  // The span views `rewards` itself, so it is valid only while that vector stays unchanged.
  return {rewards.begin(), std::ranges::find_if(rewards, [=](const auto& reward) { return reward.unlock > trophies; })};
}

std::int32_t VictoryRoadTierAsset::GetTierIndex(std::int32_t points) const {
  const auto next = std::ranges::find_if(tiers, [=](const auto& tier) { return tier.required > points; });
  // With tiers at 0, 100 and 300, 150 points stop at index 2 and give 1. `max` turns the -1 of an
  // empty table into 0.
  return std::max(0, static_cast<std::int32_t>(next - tiers.begin()) - 1);
}

bool VictoryRoadTierAsset::IsPointsOnTier(std::int32_t points) const {
  return std::ranges::find(tiers, points, &VictoryRoadTierValue::required) != tiers.end();
}
