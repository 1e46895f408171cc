#include "game/runner/states/DeadState.hpp"

#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>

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
  ComeDown();
  if (deathTimeElapsed >= deathTime) runner.SetDefaultMovementState();
}

// Lowers a runner that was hit in the air to the ground or to the obstacle below.
void DeadState::ComeDown() {
  const engine::Vector3 down = -engine::Vector3::up * stepOf(std::abs(settings().DropSpeed));
  const engine::RayHit below =
      RunnerSupport::probe(runner.BodyCenter(), deadPos + down - runner.BodyCenter(), Gval::LayerMask_Ground);
  runner.SetY(std::max(below ? below.point.y : LevelController::GetLayerYPos(LAYER::Bottom), deadPos.y + down.y));
}

// Keeps the place to which a moving obstacle has pushed the runner.
void DeadState::LateTick() { deadPos = runner.Position(); }

void DeadState::OnStateExit() { runner.ControlState = CONTROLSTATE::FullControl; }
