#pragma once

#include "game/runner/movement/MovementState.hpp"

#include <array>
#include <memory>

class BasicRunnerController;
class BasicRunnerState;
class GhostPlaybackController;

// Contains one object for each state of a runner. They are created once and reused. The owner must outlive this object.
class BasicRunnerStateMachine {
public:
  BasicRunnerStateMachine();
  ~BasicRunnerStateMachine();

  // Creates all fifteen states.
  void Initialize(MOVEMENTSTATE startingState, BasicRunnerController& movementController);
  // Creates the states that replay a recorded run: Running, Jumping and WallClimb.
  void InitializeGhost(MOVEMENTSTATE startingState, GhostPlaybackController& ghostPlaybackController);

  // Leaves the current state and enters `enumKey`, even if they are the same. If the exit function of the old state has
  // already changed to `enumKey`, it is not entered again.
  void SetCurrentState(MOVEMENTSTATE enumKey);
  // Returns `COUNT` if there is no current state.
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
