#pragma once

#include <optional>

namespace engine {

// Moves the clocks that Time shows.
struct Clocks {
  // Sets all clocks to 0, and the time scale and the step lengths to their defaults.
  static void start(std::optional<float> fixedFrameTime);
  static void setFixedFrameTime(std::optional<float> seconds);
  static bool isFixed();
  static void stepFrame();
  // While time is held, it stands still and Time::timeScale() is 0. A scale that is set meanwhile applies afterwards.
  static void hold(bool held);
  // Sleeps until the next frame is due.
  static void waitForFrame();
};

}  // namespace engine
