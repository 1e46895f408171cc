#pragma once

#include "engine/base/Enum.hpp"

#include <string>

namespace engine {

ENUM(Key,
    std::uint8_t,
    Escape,
    Enter,
    Backspace,
    Space,
    Left,
    Right,
    Up,
    Down,
    Digit0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9)

// In this frame.
bool keyWentDown(Key key);
bool keyWentUp(Key key);
// From the frame in which it went down up to the one before it goes up.
bool keyIsDown(Key key);
// What was typed since the last frame, as the keyboard's layout makes it.
const std::string& typedText();

}  // namespace engine
