#pragma once

#include <cmath>
#include <cstdint>
#include <utility>

// The seconds that a player gets to put the fingers back before a held race goes on.
class ResumeCountdown {
public:
  ResumeCountdown() = default;
  explicit ResumeCountdown(float seconds) : left(seconds), shown(wholeSeconds()) {}

  // True when there is a new number to show.
  bool advance(float seconds) {
    left -= seconds;
    return !isOver() && std::exchange(shown, wholeSeconds()) != wholeSeconds();
  }
  std::int32_t number() const { return shown; }
  bool isOver() const { return left <= 0; }

private:
  std::int32_t wholeSeconds() const { return static_cast<std::int32_t>(std::ceil(left)); }

  float left = 0;
  std::int32_t shown = 0;
};
