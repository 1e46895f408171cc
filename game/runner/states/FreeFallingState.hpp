#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// A fall into a hole. The `BasicRunnerController` moves the runner and calls the drone.
class FreeFallingState : public LiveRunnerState {
public:
  explicit FreeFallingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::FreeFalling) {}

  void OnStateEnter() override;
  void OnStateExit() override;
};
