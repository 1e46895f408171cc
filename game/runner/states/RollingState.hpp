#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// The roll at the end of a quick landing, as low as a slide.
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
