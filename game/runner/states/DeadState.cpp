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

// It may have been hit in the air.
void DeadState::ComeDown() {
  const engine::Vector3 down = -engine::Vector3::up * stepOf(std::abs(settings().DropSpeed));
  const engine::RayHit below =
      RunnerSupport::probe(runner.BodyCenter(), deadPos + down - runner.BodyCenter(), Gval::LayerMask_Ground);
  runner.SetY(std::max(below ? below.point.y : LevelController::GetLayerYPos(LAYER::Bottom), deadPos.y + down.y));
}

// Something that moves may have pushed it aside. The flight of its fall moves it only for the eye, between the frames.
void DeadState::LateTick() { deadPos = runner.Position(); }

void DeadState::OnStateExit() { runner.ControlState = CONTROLSTATE::FullControl; }
