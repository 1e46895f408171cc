#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// The bounce after the release by the drone. It starts slowly.
class BounceLandState : public LiveRunnerState {
public:
  explicit BounceLandState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::BounceLand) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  // Each of these requests ends the bounce at once.
  void RequestSlide() override;
  void RequestLaneChange() override;
  void RequestJump() override;
  void EndLanding();

private:
  float bounceHitAnimLength = ruleClipLength(AnimationClipType::Yrrels_Lift_Phase_3_Bounce);
  double bounceLandStartTime = 0;
};
