#pragma once

#include "game/framework/flow/MainBase.hpp"

#include <cstdint>
#include <utility>

// For waits that should be short. Call `passes` once per frame: it reports once if the wait takes too long.
class StallTimer {
public:
  // The limit in frames prevents that a short freeze of the device counts as a stall.
  explicit StallTimer(float seconds, std::int32_t frames = 0) : secondsLeft(seconds), framesLeft(frames) {}

  // Returns true only in the frame in which the time is over.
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
