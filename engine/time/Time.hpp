#pragma once

#include <cstdint>

namespace engine {

// The clocks. All but now() are constant within a frame.
class Time {
public:
  // Scaled and capped at maximumFrameTime.
  static float frameTime();
  // Real, uncapped and not scaled.
  static float unscaledFrameTime();
  // Scaled seconds since the start.
  static double time();
  static double unscaledTime();
  // Real seconds since the start, read at this moment; counts on while the application is suspended.
  static double now();
  static std::int32_t frameCount();

  static float timeScale();
  // 0 or more; acts from the next frame on.
  static void setTimeScale(float scale);
  static float physicsStep();
  static void setPhysicsStep(float seconds);
  static float maximumFrameTime();
  static void setMaximumFrameTime(float seconds);
  static int targetFrameRate();
  static void setTargetFrameRate(int framesPerSecond);

  // UTC as 100-nanosecond ticks since the year 1, and what to add for local time; from the application's clock.
  static std::int64_t utcTicks();
  static std::int64_t localOffsetTicks();
};

}  // namespace engine
