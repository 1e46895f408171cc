#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>
#include <vector>

namespace engine {

ENUM(TouchPhase, std::uint8_t, Began, Moved, Stationary, Ended, Canceled)

struct TouchEvent {
  TouchPhase phase = TouchPhase::Began;
  Vector2 position;  // pixels, y up
  int finger = 0;    // the left mouse button is finger 0
};

// The touches of this frame. Every finger has one event in each frame until it has ended. Empty if no finger is down.
const std::vector<TouchEvent>& touches();
// The movement of the mouse wheel in this frame.
struct WheelEvent {
  float notches = 0;  // positive towards the user, which scrolls down
  Vector2 position;   // of the mouse
};
const WheelEvent& mouseWheel();
// Escape, or the phone's back key, went down in this frame.
bool backKeyWentDown();

}  // namespace engine
