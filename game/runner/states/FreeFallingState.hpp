#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// Down a hole. The runner itself moves the fall and calls the drone.
class FreeFallingState : public LiveRunnerState {
public:
  explicit FreeFallingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::FreeFalling) {}

  void OnStateEnter() override;
  void OnStateExit() override;
};
