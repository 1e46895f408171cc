#pragma once

#include "game/ui/screens/GUIPANEL.hpp"

// The screens that follow the death of the runner or the victory in a mission.
namespace RunEndScreens {

// Ends the round and opens the next screen. Returns `GUIPANEL::None` if the player has qualified; the next round is
// then loaded instead.
GUIPANEL ShowNext();
void PlayWinMusic(float fadeTime = -1);

}  // namespace RunEndScreens
