#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// The bounce after the drone has let go, slow at first.
class BounceLandState : public LiveRunnerState {
public:
  explicit BounceLandState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::BounceLand) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  // Each ends the bounce at once.
  void RequestSlide() override;
  void RequestLaneChange() override;
  void RequestJump() override;
  void EndLanding();

private:
  float bounceHitAnimLength = ruleClipLength(AnimationClipType::Yrrels_Lift_Phase_3_Bounce);
  double bounceLandStartTime = 0;
};
