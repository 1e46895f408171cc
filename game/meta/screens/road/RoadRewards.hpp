#pragma once

#include <cstddef>

struct RewardGroup;

namespace RoadRewards {

// Tells analytics that this row of the victory road was reached.
void Track(std::size_t rowIndex, const RewardGroup& reward);
// Gives the reward to the player, saves it, and opens the screen that shows it. Returns false for an empty reward
// group.
bool TryShowRewardGet(const RewardGroup& reward);

}  // namespace RoadRewards
