#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// The fast fall after a swipe down in the air. This state detects the landing on an obstacle, the
// `BasicRunnerController` the landing on the ground.
class QuickLandingState : public LiveRunnerState {
public:
  explicit QuickLandingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::QuickLanding) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override { InProgress = false; }
};
