#pragma once

#include "game/runner/states/LiveRunnerState.hpp"
#include "game/runner/states/StatePhases.hpp"

// Normal running. Returns the speed to its normal value after the previous state, and to the ramp's speed on a ramp.
class RunningState : public LiveRunnerState {
public:
  explicit RunningState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Running) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  void OnRamp(bool enter) override;

private:
  void SpeedUpCheck(float target, float duration);
  void StepSpeed();
  void AccelerateToMovementSpeed();
  void DecelerateToRampSpeed();
  void ChangeSpeed(float target, const engine::Curve& curve);
  void ResetLandingAnimation();
  std::int32_t onItsFeet() const;  // returns the animation trigger
  void Record(RunningPhase recorded) const;

  RunningPhase phase{};
  SpeedChange speedChange;
  float speedUpTargetValue = 1;
  float currentSpeedChangeDuration = 0;
  bool needToResetLand = false;  // the landing animation is playing
  std::int32_t enteredInFrame = 0;
};
