#pragma once

#include <optional>

namespace engine {

// What moves the clocks that Time shows.
struct Clocks {
  // Time starts anew with the default scale and steps.
  static void start(std::optional<float> fixedFrameTime);
  static void setFixedFrameTime(std::optional<float> seconds);
  static bool isFixed();
  static void stepFrame();
  // Sleeps until the next frame is due.
  static void waitForFrame();
};

}  // namespace engine
