/*
 * Owns the state objects of one runner and switches between them. Initialize or InitializeGhost
 * fills the slots and then enters the first state through SetCurrentState. A switch leaves the old
 * state before it enters the new one, and either step may itself call SetCurrentState.
 */
#include "game/runner/states/BasicRunnerStateMachine.hpp"

#include "game/runner/states/BounceLandState.hpp"
#include "game/runner/states/DeadState.hpp"
#include "game/runner/states/DroppingState.hpp"
#include "game/runner/states/FreeFallingState.hpp"
#include "game/runner/states/JumpState.hpp"
#include "game/runner/states/LiftingState.hpp"
#include "game/runner/states/QuickLandingState.hpp"
#include "game/runner/states/ResumingState.hpp"
#include "game/runner/states/RollingState.hpp"
#include "game/runner/states/RunningState.hpp"
#include "game/runner/states/SlidingState.hpp"
#include "game/runner/states/StumbleState.hpp"
#include "game/runner/states/WallClimbState.hpp"
#include "game/runner/states/WallRunState.hpp"
#include "game/runner/states/ZiplineState.hpp"
#include "game/runner/states/ghost/GhostStates.hpp"

// Defined here because destroying the unique_ptr elements needs the complete BasicRunnerState,
// which the header only declares.
BasicRunnerStateMachine::BasicRunnerStateMachine() = default;
BasicRunnerStateMachine::~BasicRunnerStateMachine() = default;

template <class State, class Owner> void BasicRunnerStateMachine::Add(Owner& owner) {
  auto state = std::make_unique<State>(owner);
  const MOVEMENTSTATE slot = state->StateID();
  // The state names its own slot. An object already there is destroyed, so the states must not be
  // added again while one of them is current.
  states.at(engine::toInt(slot)) = std::move(state);
}

void BasicRunnerStateMachine::Initialize(MOVEMENTSTATE startingState, BasicRunnerController& movementController) {
  Add<RunningState>(movementController);
  Add<JumpState>(movementController);
  Add<DroppingState>(movementController);
  Add<SlidingState>(movementController);
  Add<QuickLandingState>(movementController);
  Add<RollingState>(movementController);
  Add<FreeFallingState>(movementController);
  Add<WallRunState>(movementController);
  Add<WallClimbState>(movementController);
  Add<ResumingState>(movementController);
  Add<DeadState>(movementController);
  Add<LiftingState>(movementController);
  Add<ZiplineState>(movementController);
  Add<StumbleState>(movementController);
  Add<BounceLandState>(movementController);
  SetCurrentState(startingState);
}

void BasicRunnerStateMachine::InitializeGhost(
    MOVEMENTSTATE startingState, GhostPlaybackController& ghostPlaybackController) {
  Add<GhostRunningState>(ghostPlaybackController);
  Add<GhostJumpState>(ghostPlaybackController);
  Add<GhostWallClimbState>(ghostPlaybackController);
  SetCurrentState(startingState);
}

void BasicRunnerStateMachine::SetCurrentState(MOVEMENTSTATE enumKey) {
  // Comparing keys would miss an exit that enters the same state again, so switches are counted.
  // The nested call runs OnStateExit of the old state once more, because `current` changes only
  // later; an exit function must therefore not switch again on that second run.
  const int switchesBefore = switchCount;
  LeaveCurrentState();
  if (switchCount != switchesBefore) {  // the exit function has already changed the state
    if (currentKey == enumKey) return;
    LeaveCurrentState();
  }
  ++switchCount;
  // Set before OnStateEnter, so a switch made there leaves the new state and not the old one.
  currentKey = enumKey;
  current = states.at(engine::toInt(enumKey)).get();
  if (current) current->OnStateEnter();
}

void BasicRunnerStateMachine::LeaveCurrentState() {
  if (current) current->OnStateExit();
}

void BasicRunnerStateMachine::OnRamp(bool enter) {
  if (current) current->OnRamp(enter);
}
