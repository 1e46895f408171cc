/*
 * Slows a fallen runner to zero and then speeds it up again within one animation clip.
 * `SlowDownMovement` runs until its duration is over, returns full control and hands over to
 * `Accelerate`. The end of the clip, a jump request or a change of state leads to
 * `StumbleFinished`.
 */
#include "game/runner/states/StumbleState.hpp"

#include "engine/animation/Animator.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"

using RunnerSupport::count;
using RunnerSupport::level;

void StumbleState::OnStateEnter() {
  runner.ControlState =
      runner.HasControl(CONTROLSTATE::MovementControl) ? CONTROLSTATE::MovementControl : CONTROLSTATE::NoControl;
  runner.LandingRequestPending = false;
  animator().resetTriggers();
  animator().setBool(OnGroundId, true);
  animator().setBool(StumbleId, true);
  level().PlayCollisionKonckdownSound(isPlayer());
  count(RUNTIMESTAT::Faceplants, isPlayer());

  InProgress = slowDown = true;
  stumbleStartTime = runner.Now();
  speedUpOnStateEnter = runner.speedUpModifier;
}

void StumbleState::Tick() {
  RunnerSupport::recordPosition(runner);  // otherwise a replay would continue to run
  const float ground = LevelController::GetLayerYPos(LAYER::Bottom);
  if (runner.Position().y <= ground)
    runner.SetY(ground);
  else if (!runner.OnHighGround)
    runner.Movement.y -= stepOf(std::abs(settings().DropSpeed));

  if (slowDown)
    SlowDownMovement();
  else
    Accelerate();
  if (progressSince(stumbleStartTime, StumbleAnimLength) >= 1) StumbleFinished();
}

void StumbleState::SlowDownMovement() {
  const float progress = progressSince(stumbleStartTime, settings().StumbleSlowDownDuration);
  // The curve scales the modifier held on entry, so a runner that was already slow does not speed
  // up to full speed first.
  runner.SetSpeedUpModifier(
      progress < 1 ? settings().StumbleSlowDownCurve.evaluate(progress) * speedUpOnStateEnter : 0);
  if (progress < 1) return;
  slowDown = runner.StumbleRequestPending = false;
  speedUpStartTime = runner.Now();
  runner.ControlState = CONTROLSTATE::FullControl;
}

void StumbleState::Accelerate() {
  // The rest of the clip is used to get back to 1: with a clip of 2 s and a slowdown of 0.5 s, the
  // modifier is about 0.5 after 0.75 s.
  runner.SetSpeedUpModifier(
      engine::clamp01(progressSince(speedUpStartTime, StumbleAnimLength - settings().StumbleSlowDownDuration)));
}

void StumbleState::OnStateExit() {
  animator().setBool(StumbleId, false);
  if (InProgress) StumbleFinished();
}

void StumbleState::StumbleFinished() {
  InProgress = runner.StumbleRequestPending = false;
  runner.ControlState = CONTROLSTATE::FullControl;
  runner.OnStumbleStateExit();
}
