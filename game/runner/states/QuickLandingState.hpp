#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// The dive after a swipe down in the air. It ends itself on an obstacle; the runner finds the base ground.
class QuickLandingState : public LiveRunnerState {
public:
  explicit QuickLandingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::QuickLanding) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override { InProgress = false; }
};
