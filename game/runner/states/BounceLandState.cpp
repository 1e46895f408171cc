/*
 * Moves the runner forward after a bounce landing, at a share of its speed that follows a curve.
 * The landing ends when the animation time is over, or earlier when a slide, a lane change or a
 * jump is requested. Both ways go through EndLanding.
 */
#include "game/runner/states/BounceLandState.hpp"

#include "engine/animation/Animator.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"

using RunnerSupport::record;

void BounceLandState::OnStateEnter() {
  runner.ControlState = CONTROLSTATE::FullControl;
  runner.IgnoreHoles = runner.DropFromRoto = false;
  runner.Movement.y = runner.Movement.z = 0;
  runner.SetSpeedUpModifier(0.8f);
  animator().setBool(liftBounceID, true);
  record(runner, &GhostDataRecorder::ReviveLiftLand);
  bounceLandStartTime = runner.Now();
}

void BounceLandState::Tick() {
  const float bounceLandProgress = progressSince(bounceLandStartTime, bounceHitAnimLength);
  runner.Movement.z =
      stepOf(settings().BounceLandAccelerationCurve.evaluate(bounceLandProgress) * runner.CurrentMovementSpeed());
  if (bounceLandProgress >= 1) EndLanding();
}

void BounceLandState::OnStateExit() {
  animator().setBool(liftBounceID, false);
  // A request can end the landing in the middle of the curve, so the full step is set here.
  runner.Movement.z = stepOf(runner.CurrentMovementSpeed());
  runner.ControlState = CONTROLSTATE::FullControl;
  runner.SetSpeedUpModifier(1);
}

void BounceLandState::RequestSlide() {
  // Set before EndLanding, which ends this state; the runner keeps the request for afterwards.
  runner.SlideRequestPending = true;
  EndLanding();
}

void BounceLandState::RequestLaneChange() {
  runner.LaneChangeRequestPending = true;
  EndLanding();
}

void BounceLandState::RequestJump() {
  runner.JumpRequestPending = true;
  EndLanding();
}

void BounceLandState::EndLanding() { runner.OnBounceLandStateExit(); }
