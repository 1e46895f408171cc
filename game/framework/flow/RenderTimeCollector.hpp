#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <vector>

// On the race's camera: measures frame rate and drawing time, and gives the running level a sample of the frame rate
// every two seconds, at most 30 a level.
class RenderTimeCollector : public engine::Behaviour {
public:
  static inline engine::Ref<RenderTimeCollector> instance;

  float fps = 0;  // of the last second
  // Milliseconds, since the last reset.
  float avgRenderTime = 0;
  float renderTimeLowest = 200;
  float renderTimeHigh = 0;

  bool autoReset = true;
  bool tryFilterBadResults = true;  // leaves out drawing times below a millisecond
  // The lists of samples take no more than this; a level that ends sets 0.
  std::int32_t snapshotsToCapture = mostSnapshots;
  float startDelay = 1;  // scaled seconds until anything is measured
  std::vector<float> listFps;
  std::vector<float> listRenderTime;

  void reset(bool minTimeToo, bool clearLists);
  // The mean of the samples, -1 without any.
  float getAvgFps() const;
  float getAvgRenderTime() const;
  // Without autoReset: the frame rate since the last reset, and the reset.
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
