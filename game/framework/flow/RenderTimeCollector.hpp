#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <vector>

// Measures frame rate and drawing time, on the camera of a race. Every two seconds it passes the frame rate to the
// running level, at most 30 times per level.
class RenderTimeCollector : public engine::Behaviour {
public:
  static inline engine::Ref<RenderTimeCollector> instance;

  float fps = 0;  // frame rate in the last second
  // In milliseconds, since the last reset.
  float avgRenderTime = 0;
  float renderTimeLowest = 200;
  float renderTimeHigh = 0;

  bool autoReset = true;
  bool tryFilterBadResults = true;  // leaves out drawing times below a millisecond
  // The maximum length of the two lists. It is set to 0 at the end of a level.
  std::int32_t snapshotsToCapture = mostSnapshots;
  float startDelay = 1;  // scaled seconds before the measurement starts
  std::vector<float> listFps;
  std::vector<float> listRenderTime;

  void reset(bool minTimeToo, bool clearLists);
  // Return the mean of the list, or -1 if it is empty.
  float getAvgFps() const;
  float getAvgRenderTime() const;
  // For use without `autoReset`: calculates the frame rate since the last reset, and resets the measurement.
  void forceFPSCalc();
  void resetFPS();

protected:
  void onCreate() override;
  void onFrame() override;
  void onBeforeCull(engine::Camera& camera) override;
  void onAfterRender(engine::Camera& camera) override;

private:
  static constexpr std::int32_t mostSnapshots = 60;

  void takeFrameRate();

  std::int32_t framesFPS = 0;
  float secondsFPS = 0;
  double timeStartFrame = 0;
  bool FrameStartFlag = false;  // drawing has begun
  std::int32_t framesRenderTime = 0;
  float totalRenderTime = 0;
};
