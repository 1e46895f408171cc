#include "game/runner/states/DeadState.hpp"

#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"

using RunnerSupport::level;

void DeadState::OnStateEnter() {
  level().StopAllSkills(isPlayer());
  runner.ForceStopAllMovement();
  runner.ControlState = CONTROLSTATE::NoControl;
  deathTimeElapsed = 0;
  deadPos = runner.Position();
}

void DeadState::Tick() {
  deathTimeElapsed += runner.StepTime();
  runner.transform().setPosition(deadPos);
  if (deathTimeElapsed >= deathTime) runner.SetDefaultMovementState();
}

void DeadState::OnStateExit() { runner.ControlState = CONTROLSTATE::FullControl; }
