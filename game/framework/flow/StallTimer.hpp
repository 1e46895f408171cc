#pragma once

#include "game/framework/flow/MainBase.hpp"

#include <cstdint>
#include <utility>

// For waits that should not take long: asked once a frame, it says once that they do.
class StallTimer {
public:
  // The frames keep a device that hangs for a moment from being taken for a stall.
  explicit StallTimer(float seconds, std::int32_t frames = 0) : secondsLeft(seconds), framesLeft(frames) {}

  // True in the one frame in which the time is up.
  bool passes() {
    secondsLeft -= MainBase::unscaledDeltaTime;
    --framesLeft;
    return secondsLeft <= 0 && framesLeft < 0 && !std::exchange(reported, true);
  }
  bool passed() const { return reported; }

private:
  float secondsLeft;
  std::int32_t framesLeft;
  bool reported = false;
};
