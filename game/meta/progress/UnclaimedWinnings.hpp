#pragma once

#include <cstdint>

// Rewards that a race has earned and the screens have not paid out yet. They are stored in the preferences, and each is
// removed in the frame that pays it. If the game is killed between the finish line and the home screen, its next start
// pays the rest.
namespace UnclaimedWinnings {

// The likes of a finished race, which the home screen adds to the player's likes.
std::int32_t Likes();
// True if the player has won the final and the screen that gives the prize has not opened yet.
bool IsPrizeDue();
// The won trophies that the victory road has still to show and save.
std::int32_t Trophies();

void SetRace(std::int32_t likes, bool isPrizeDue);
void StrikeOffRace();
void StrikeOffPrize();
void SetTrophies(std::int32_t trophies);

}  // namespace UnclaimedWinnings
