/*
 * Keeps all clocks in one shared `state`. Clocks::stepFrame measures how much time has passed
 * since the last frame and adds it to real and scaled time; the getters of Time then read these
 * results, while now() asks the system's clock. With a fixed frame time, now() returns the summed
 * real time instead and moves only when a frame is stepped. Clocks::start has to come first, since
 * it sets the origin that now() subtracts.
 */
#include "engine/time/Time.hpp"

#include "engine/app/Application.hpp"
#include "engine/time/Clocks.hpp"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>
#include <thread>

namespace engine {

namespace {

struct State {
  std::optional<float> fixedFrameTime;
  double started = 0;    // the system's clock at the start
  double lastFrame = 0;  // seconds since the start, at the last frame
  double due = 0;        // when the next frame is due
  double scaled = 0;
  double real = 0;
  float frameTime = 0;
  float realFrameTime = 0;
  std::int32_t frames = 0;

  float scale = 1;
  bool held = false;
  float physicsStep = 0.02f;
  int targetFrameRate = 60;
};
State state;

// After a pause of 5 seconds, scaled time moves on by a third of a second at scale 1, while real
// time takes in all 5.
constexpr float longestFrame = 1.0f / 3;

// Goes on while the device sleeps.
double systemSeconds() {
  timespec time;
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

constexpr std::int64_t ticksPerSecond = 10'000'000;
constexpr std::int64_t ticksUntil1970 = 621'355'968'000'000'000;

}  // namespace

void Clocks::start(std::optional<float> fixedFrameTime) {
  state = {};
  state.started = systemSeconds();
  state.fixedFrameTime = fixedFrameTime;
}

void Clocks::setFixedFrameTime(std::optional<float> seconds) {
  // Has to be tested before the field is overwritten. Without a new origin, now() would jump to
  // the system's time, which has drifted away from the sum of the fixed steps.
  if (state.fixedFrameTime && !seconds)
    state.started = systemSeconds() - state.real;  // real time goes on from the present time
  state.fixedFrameTime = seconds;
  state.lastFrame = state.real;
}

bool Clocks::isFixed() { return state.fixedFrameTime.has_value(); }

void Clocks::stepFrame() {
  const double now = Time::now();
  const double passed = state.fixedFrameTime ? *state.fixedFrameTime : std::max(0.0, now - state.lastFrame);
  state.lastFrame = now;
  state.realFrameTime = static_cast<float>(passed);
  state.frameTime = std::min(state.realFrameTime, longestFrame) * Time::timeScale();
  state.real += passed;
  state.scaled += state.frameTime;
  ++state.frames;
}

void Clocks::hold(bool held) { state.held = held; }

void Clocks::waitForFrame() {
  // Counts from the time at which the last frame was due, not from now: every sleep ends a little late, and these
  // delays would add up to a missed picture.
  const double now = Time::now(), period = 1.0 / state.targetFrameRate;
  // At 60 frames per second, with `due` at 1.000 and now at 1.005, the next frame is due at
  // 1.0167. A frame that is already late starts at once, and later frames are not shortened to
  // make up for it.
  state.due = std::clamp(state.due + period, now, now + period);
  std::this_thread::sleep_for(std::chrono::duration<double>(state.due - now));
}

float Time::frameTime() { return state.frameTime; }
float Time::unscaledFrameTime() { return state.realFrameTime; }
double Time::time() { return state.scaled; }
double Time::unscaledTime() { return state.real; }
double Time::now() { return state.fixedFrameTime ? state.real : systemSeconds() - state.started; }
std::int32_t Time::frameCount() { return state.frames; }

float Time::timeScale() { return state.held ? 0 : state.scale; }
// NaN fails the comparison and infinity the second test, so both count as 0.
void Time::setTimeScale(float scale) { state.scale = scale > 0 && std::isfinite(scale) ? scale : 0; }
float Time::physicsStep() { return state.physicsStep; }
void Time::setPhysicsStep(float seconds) { state.physicsStep = std::max(seconds, 0.0001f); }
float Time::maximumFrameTime() { return longestFrame; }
int Time::targetFrameRate() { return state.targetFrameRate; }
// At least 1, because waitForFrame divides by it.
void Time::setTargetFrameRate(int framesPerSecond) { state.targetFrameRate = std::max(framesPerSecond, 1); }

std::int64_t Time::utcTicks() {
  if (Application::exists() && Application::instance().settings().utcClock)
    return Application::instance().settings().utcClock();
  timespec time;
  clock_gettime(CLOCK_REALTIME, &time);
  return ticksUntil1970 + time.tv_sec * ticksPerSecond + time.tv_nsec / 100;
}

std::int64_t Time::localOffsetTicks() {
  if (Application::exists() && Application::instance().settings().localOffsetTicks)
    return *Application::instance().settings().localOffsetTicks;
  // Takes the moment from utcTicks, so that summer time follows a replaced clock too. An offset of
  // two hours becomes 7200 * 10,000,000 ticks.
  const std::time_t now = (utcTicks() - ticksUntil1970) / ticksPerSecond;
  std::tm local{};
  localtime_r(&now, &local);
  return local.tm_gmtoff * ticksPerSecond;
}

}  // namespace engine
