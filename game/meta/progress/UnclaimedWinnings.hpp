#pragma once

#include <cstdint>

// What a race has earned but the screens have still to pay out. Each amount is struck off in the frame that pays it,
// so a game that is killed on the way from the finish line to home pays the rest at its next start.
namespace UnclaimedWinnings {

// Of a race that is over; home banks them.
std::int32_t Likes();
// The final was won, and the screen that gives the prize has still to open.
bool IsPrizeDue();
// The victory road saves them, and pays the row that they reach.
std::int32_t Trophies();

void SetRace(std::int32_t likes, bool isPrizeDue);
void StrikeOffRace();
void StrikeOffPrize();
void SetTrophies(std::int32_t trophies);

}  // namespace UnclaimedWinnings
