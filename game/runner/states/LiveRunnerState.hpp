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

// How far a phase of so many seconds has come: 1 at its end, and more after that. One without length is over at once.
inline float phaseProgress(double elapsed, float duration) {
  return duration > 0 ? static_cast<float>(elapsed) / duration : 1;
}

// The seconds of a clip whose length is a rule of the game; 0 when it is missing.
float ruleClipLength(AnimationClipType type);

// Steps that were tuned as metres a frame are meant for this rate.
constexpr float tunedFramesPerSecond = 60;

// A state of the player's runner or of a bot's, with what all of them need of it.
class LiveRunnerState : public BasicRunnerState {
protected:
  LiveRunnerState(BasicRunnerController& owner, MOVEMENTSTATE slot) : BasicRunnerState(slot), runner(owner) {}

  const BasicRunnerSettings& settings() const;
  engine::Animator& animator() const;
  bool isPlayer() const;
  // It stands still to catch its breath; a bot never does.
  bool IsOutOfStamina() const;
  float progressSince(double start, float duration) const;
  // So many metres a second for this step.
  float stepOf(float speed) const;

  void triggerWithCape(std::int32_t trigger) const;
  void moveBy(const engine::Vector3& step) const;
  // These three do nothing for a bot.
  void setCamera(FollowerSettingType preset) const;
  void useStamina() const;
  void addTimeTo(float RuntimeStatistics::*seconds) const;

  // The runner's own speed factor on its way along a curve.
  struct SpeedChange {
    float from = 1;
    double startTime = 0;
  };
  SpeedChange InitSpeedChangeValues() const;
  // False when it has arrived.
  bool stepSpeedChange(const SpeedChange& change, float target, const engine::Curve& curve, float duration) const;

  BasicRunnerController& runner;
};
