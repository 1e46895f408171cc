#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// Standing without control: before the start, and before a run goes on.
class ResumingState : public LiveRunnerState {
public:
  explicit ResumingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Resuming) {}

  void OnStateEnter() override;
  void OnStateExit() override;
};
