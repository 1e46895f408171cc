#pragma once

#include "engine/base/Math.hpp"
#include "game/presentation/cameras/FollowerSetting.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/runner/states/BasicRunnerState.hpp"

class BasicRunnerController;
class RuntimeStatistics;
struct BasicRunnerSettings;

namespace engine {
class Animator;
}

// Returns the progress of a phase of `duration` seconds: 1 at its end, and more after that. A phase without a duration
// has ended immediately.
inline float phaseProgress(double elapsed, float duration) {
  return duration > 0 ? static_cast<float>(elapsed) / duration : 1;
}

// Returns the length in seconds of a clip that determines how long a move lasts, or 0 if the clip is missing.
float ruleClipLength(AnimationClipType type);

// Some settings are in metres per frame. They were chosen for this frame rate.
constexpr float tunedFramesPerSecond = 60;

// Base class for the states of the player's runner and of bots.
class LiveRunnerState : public BasicRunnerState {
protected:
  LiveRunnerState(BasicRunnerController& owner, MOVEMENTSTATE slot) : BasicRunnerState(slot), runner(owner) {}

  const BasicRunnerSettings& settings() const;
  engine::Animator& animator() const;
  bool isPlayer() const;
  // Returns true while the player's runner stands still to recover stamina. Always false for a bot.
  bool IsOutOfStamina() const;
  float progressSince(double start, float duration) const;
  // Returns the metres of this step at `speed` metres per second.
  float stepOf(float speed) const;

  void triggerWithCape(std::int32_t trigger) const;
  void moveBy(const engine::Vector3& step) const;
  // These three do nothing for a bot.
  void setCamera(FollowerSettingType preset) const;
  void useStamina() const;
  void addTimeTo(float RuntimeStatistics::*seconds) const;

  // A gradual change of `speedUpModifier` along a curve.
  struct SpeedChange {
    float from = 1;
    double startTime = 0;
  };
  SpeedChange InitSpeedChangeValues() const;
  // Returns false when the target is reached.
  bool stepSpeedChange(const SpeedChange& change, float target, const engine::Curve& curve, float duration) const;

  BasicRunnerController& runner;
};
