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

// Whether the key went down or up in this frame. A held Backspace goes down again and again.
bool keyWentDown(Key key);
bool keyWentUp(Key key);
// True from the frame in which the key went down until the one before it goes up.
bool keyIsDown(Key key);
// The text that was typed since the last frame, according to the keyboard's layout.
const std::string& typedText();

}  // namespace engine
