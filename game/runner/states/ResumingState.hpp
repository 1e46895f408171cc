#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// The runner stands without control, before the start or before the run continues.
class ResumingState : public LiveRunnerState {
public:
  explicit ResumingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Resuming) {}

  void OnStateEnter() override;
  void OnStateExit() override;
};
