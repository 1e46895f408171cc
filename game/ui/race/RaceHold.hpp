#pragma once

// Shared by the screens that pause a race: the pause menu, and the question before giving up.
namespace RaceHold {

// Hides the pause button and pauses the looping sound.
void begin();
// Call this after one of the screens has closed. Time, sound and the pause button return, unless another screen still
// pauses the race.
void end();

}  // namespace RaceHold
