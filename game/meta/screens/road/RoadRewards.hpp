#pragma once

#include <cstddef>

struct RewardGroup;

namespace RoadRewards {

// Tells analytics that this row of the victory road was reached.
void Track(std::size_t rowIndex, const RewardGroup& reward);
// Grants and saves it, and opens the screen that shows it. False for a group that holds nothing.
bool TryShowRewardGet(const RewardGroup& reward);

}  // namespace RoadRewards
