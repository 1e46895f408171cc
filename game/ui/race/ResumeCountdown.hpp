#pragma once

#include <cmath>
#include <cstdint>
#include <utility>

// Counts the seconds before a paused race goes on, in which the player can put the fingers back.
class ResumeCountdown {
public:
  ResumeCountdown() = default;
  explicit ResumeCountdown(float seconds) : continueRunTimer(seconds), ceiledContinueTimer(wholeSeconds()) {}

  // Returns true if there is a new number to show.
  bool advance(float seconds) {
    continueRunTimer -= seconds;
    return !isOver() && std::exchange(ceiledContinueTimer, wholeSeconds()) != wholeSeconds();
  }
  std::int32_t number() const { return ceiledContinueTimer; }
  bool isOver() const { return continueRunTimer <= 0; }

private:
  std::int32_t wholeSeconds() const { return static_cast<std::int32_t>(std::ceil(continueRunTimer)); }

  float continueRunTimer = 0;
  std::int32_t ceiledContinueTimer = 0;
};
