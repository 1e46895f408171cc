#pragma once

#include "game/ui/screens/GUIPANEL.hpp"

// Where a run leads that ends by a death or a mission's victory.
namespace RunEndScreens {

// Settles the round and opens the screen that follows it. None: the player has qualified, and the menu loads to start
// the next round.
GUIPANEL ShowNext();
void PlayWinMusic(float fadeTime = -1);

}  // namespace RunEndScreens
