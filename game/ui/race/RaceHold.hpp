#pragma once

// What the screens share that hold a race up: the pause menu and the question before giving up.
namespace RaceHold {

// Hides the pause button and silences the looping sound.
void begin();
// One of the screens is gone. Time, sound and the pause button come back, unless another still holds the race.
void end();

}  // namespace RaceHold
