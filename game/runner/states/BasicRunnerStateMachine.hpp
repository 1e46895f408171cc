#pragma once

#include "game/runner/movement/MovementState.hpp"

#include <array>
#include <memory>

class BasicRunnerController;
class BasicRunnerState;
class GhostPlaybackController;

// One object for each state of a runner, made once and used for every visit. The owner outlives it.
class BasicRunnerStateMachine {
public:
  BasicRunnerStateMachine();
  ~BasicRunnerStateMachine();

  // All fifteen states.
  void Initialize(MOVEMENTSTATE startingState, BasicRunnerController& movementController);
  // Running, Jumping and WallClimb, as a recorded run replays them.
  void InitializeGhost(MOVEMENTSTATE startingState, GhostPlaybackController& ghostPlaybackController);

  // Leaves the current state and enters this one, even when they are the same. An exit may itself ask for a state; when
  // that was this one, it is not entered twice.
  void SetCurrentState(MOVEMENTSTATE enumKey);
  // COUNT while there is none.
  MOVEMENTSTATE GetCurrentState() const { return CurrentState() ? currentKey : MOVEMENTSTATE::COUNT; }
  BasicRunnerState* CurrentState() const { return current; }
  void OnRamp(bool enter);

private:
  template <class State, class Owner> void Add(Owner& owner);
  void LeaveCurrentState();

  std::array<std::unique_ptr<BasicRunnerState>, engine::toInt(MOVEMENTSTATE::COUNT)> states;
  BasicRunnerState* current = nullptr;
  MOVEMENTSTATE currentKey = MOVEMENTSTATE::COUNT;
  int switchCount = 0;
};
