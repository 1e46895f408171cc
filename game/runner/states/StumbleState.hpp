#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// A fall on the face after a bad landing: the runner slows down almost to a standstill without control, then
// accelerates again.
class StumbleState : public LiveRunnerState {
public:
  explicit StumbleState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Stumble) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  void RequestJump() override { StumbleFinished(); }

private:
  void SlowDownMovement();
  void Accelerate();
  void StumbleFinished();

  float StumbleAnimLength = ruleClipLength(AnimationClipType::Yrrels_Stumble);
  double stumbleStartTime = 0, speedUpStartTime = 0;
  float speedUpOnStateEnter = 1;
  bool slowDown = false;
};
