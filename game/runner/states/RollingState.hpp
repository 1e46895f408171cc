#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// The roll after a quick landing, with the low collider of a slide.
class RollingState : public LiveRunnerState {
public:
  explicit RollingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Rolling) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;

private:
  void RollFinished();

  float RollAnimLength = ruleClipLength(AnimationClipType::Quick_Roll);
  double rollStartTime = 0;
};
