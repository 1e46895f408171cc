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

// This frame's fingers: one event a finger and frame until it has ended; empty when no finger is down.
const std::vector<TouchEvent>& touches();
// What the mouse wheel did in this frame.
struct WheelEvent {
  float notches = 0;  // towards the user, as a page scrolls down
  Vector2 position;   // of the mouse
};
const WheelEvent& mouseWheel();
// Escape, or the phone's back key, went down in this frame.
bool backKeyWentDown();

}  // namespace engine
