/*
 * Counts frames and times the drawing of a camera, and condenses both into short lists of
 * averages. onFrame closes a frame rate interval after about a second; takeFrameRate joins two of
 * these into one sample for the running level. onBeforeCull and onAfterRender enclose one drawing,
 * and 60 accepted drawings give one entry in listRenderTime. With snapshotsToCapture at 0 the
 * lists stop growing, and the level gets no more samples.
 */
#include "game/framework/flow/RenderTimeCollector.hpp"

#include "engine/base/Math.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/level/LevelController.hpp"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

using engine::Time;

COMPONENT(RenderTimeCollector, engine::Behaviour);

namespace {

// Start value of the minimum, so a lowest time above 200 ms is shown as 200.
constexpr float slowestRender = 200;
constexpr std::int32_t framesInAnAverage = 60;

float mean(const std::vector<float>& samples) {
  if (samples.empty()) return -1;
  return std::accumulate(samples.begin(), samples.end(), 0.0f) / static_cast<float>(samples.size());
}

void addSample(LevelController& level, std::int32_t sample) {
  constexpr std::int32_t mostSamples = 30;
  constexpr std::size_t longestText = 949;
  // The count is kept in the level, so the limit holds per level and not per collector.
  if (!level.InitializeDone() || level.avgFpsCount >= mostSamples) return;
  ++level.avgFpsCount;
  level.avgFpsTotal += sample;
  // Here 0 means that there is no sample yet, which is why takeFrameRate raises a rate below 1 to
  // 1.
  if (level.minFps == 0 || sample < level.minFps) level.minFps = sample;
  std::string& text = level.averageFpsString;
  if (text.size() <= longestText) text.append(text.empty() ? "" : ",").append(std::to_string(sample));
}

}  // namespace

void RenderTimeCollector::onCreate() {
  instance = this;
  timeStartFrame = Time::now();
  listFps.reserve(mostSnapshots);
  listRenderTime.reserve(mostSnapshots);
}

void RenderTimeCollector::onFrame() {
  startDelay -= Time::frameTime();
  if (startDelay > 0) return;
  ++framesFPS;
  // Unscaled time keeps the rate right when the game runs slowed down or is paused.
  secondsFPS += Time::unscaledFrameTime();
  if (secondsFPS < 1 || !autoReset) return;
  takeFrameRate();
  resetFPS();
}

void RenderTimeCollector::forceFPSCalc() {
  // Without a counted frame the old value stays, which also avoids a division by zero.
  if (framesFPS > 0) fps = static_cast<float>(framesFPS) / secondsFPS;
}

void RenderTimeCollector::resetFPS() {
  framesFPS = 0;
  secondsFPS = 0;
}

void RenderTimeCollector::takeFrameRate() {
  forceFPSCalc();
  if (static_cast<std::int32_t>(listFps.size()) < snapshotsToCapture) listFps.push_back(fps);
  if (listFps.size() != 2) return;
  // Halves go to the even number: 59 and 60 give 60, and 60 and 61 give 60 too.
  const float rate = engine::roundHalfToEven(mean(listFps));
  listFps.clear();
  if (LevelController* const level = LevelController::instance.get())
    addSample(*level, std::max(static_cast<std::int32_t>(rate), 1));
}

void RenderTimeCollector::onBeforeCull(engine::Camera&) {
  FrameStartFlag = true;
  timeStartFrame = Time::now();
}

void RenderTimeCollector::onAfterRender(engine::Camera&) {
  // The flag is cleared even during the start delay, so a start time is used for one drawing at
  // most.
  if (!std::exchange(FrameStartFlag, false) || startDelay > 0) return;
  const auto milliseconds = static_cast<float>((Time::now() - timeStartFrame) * 1000);
  // A drawing left out here does not count towards the 60 either.
  if (tryFilterBadResults && milliseconds < 1) return;
  renderTimeLowest = std::min(renderTimeLowest, milliseconds);
  renderTimeHigh = std::max(renderTimeHigh, milliseconds);
  totalRenderTime += milliseconds;
  avgRenderTime = totalRenderTime / static_cast<float>(++framesRenderTime);
  if (framesRenderTime < framesInAnAverage || !autoReset) return;
  if (static_cast<std::int32_t>(listRenderTime.size()) < snapshotsToCapture) listRenderTime.push_back(avgRenderTime);
  // Begins the next 60 drawings with a new minimum and maximum, but keeps the finished averages.
  // avgRenderTime stays readable, since reset does not touch it.
  reset(true, false);
}

void RenderTimeCollector::reset(bool minTimeToo, bool clearLists) {
  framesRenderTime = 0;
  totalRenderTime = 0;
  if (minTimeToo) {
    renderTimeLowest = slowestRender;
    renderTimeHigh = 0;
  }
  if (clearLists) {
    listFps.clear();
    listRenderTime.clear();
  }
}

float RenderTimeCollector::getAvgFps() const { return mean(listFps); }
float RenderTimeCollector::getAvgRenderTime() const { return mean(listRenderTime); }
