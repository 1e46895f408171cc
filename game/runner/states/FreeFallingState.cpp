/*
 * Sets sound, camera and ghost recording for the fall at entry, then at exit leaves the runner
 * with full control and a speed modifier of 0.9.
 */
#include "game/runner/states/FreeFallingState.hpp"

#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"

using RunnerSupport::level;
using RunnerSupport::record;

void FreeFallingState::OnStateEnter() {
  level().PlayFallMistSound(isPlayer());
  setCamera(FollowerSettingType::Roto);
  RunnerSupport::recordPosition(runner);
  record(runner, &GhostDataRecorder::FreeFall);
}

void FreeFallingState::OnStateExit() {
  runner.SetSpeedUpModifier(0.9f);
  runner.ControlState = CONTROLSTATE::FullControl;
}
