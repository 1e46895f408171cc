#pragma once

#include <cstdint>

namespace engine {

// The clocks. All but now() are constant within a frame.
class Time {
public:
  // The length of this frame in seconds, limited to maximumFrameTime and then multiplied by timeScale.
  static float frameTime();
  // The real length of this frame in seconds, neither limited nor scaled.
  static float unscaledFrameTime();
  // The sum of all frame times in seconds, that is, scaled time.
  static double time();
  static double unscaledTime();
  // Real seconds since the start at the moment of the call. Goes on while the device sleeps.
  static double now();
  static std::int32_t frameCount();

  static float timeScale();
  // A negative scale counts as 0. Takes effect in the next frame.
  static void setTimeScale(float scale);
  static float physicsStep();
  static void setPhysicsStep(float seconds);
  static float maximumFrameTime();
  static int targetFrameRate();
  static void setTargetFrameRate(int framesPerSecond);

  // UTC in ticks of 100 ns since the year 1, and the ticks to add for local time. ApplicationSettings can replace both.
  static std::int64_t utcTicks();
  static std::int64_t localOffsetTicks();
};

}  // namespace engine
