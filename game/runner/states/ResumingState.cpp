/*
 * Takes control from the runner on entry and returns full control on exit.
 */
#include "game/runner/states/ResumingState.hpp"

#include "game/runner/movement/BasicRunnerController.hpp"

void ResumingState::OnStateEnter() { runner.ControlState = CONTROLSTATE::NoControl; }

void ResumingState::OnStateExit() { runner.ControlState = CONTROLSTATE::FullControl; }
