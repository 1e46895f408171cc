#pragma once

#include <chrono>

namespace engine {

// The time at which several waits together must be over.
class Deadline {
public:
  explicit Deadline(int milliseconds) : end_(Clock::now() + std::chrono::milliseconds(milliseconds)) {}

  // 0 or less once it has passed.
  int millisecondsLeft() const {
    return static_cast<int>(std::chrono::ceil<std::chrono::milliseconds>(end_ - Clock::now()).count());
  }

private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point end_;
};

}  // namespace engine
