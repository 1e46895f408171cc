/*
 * Adds the fall of each step to the runner's shared `Movement` and measures the depth of the fall,
 * on which the landing request and the effects depend. Entry picks one of two falls by
 * `DropFromRoto`, which `LiftingState` sets before it releases the runner. A drop from the drone
 * has its own speeds and skips the depth count. Both falls bring a reduced speed modifier back to
 * 1.
 */
#include "game/runner/states/DroppingState.hpp"

#include "engine/animation/Animator.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"

#include <utility>

using engine::Vector3;
using RunnerSupport::configs;
using RunnerSupport::level;

void DroppingState::OnStateEnter() {
  if (runner.DropFromRoto) {
    runner.IgnoreHoles = false;
    runner.SetSpeedUpModifier(1);
    animator().setBool(liftFallingID, true);
  } else {
    runner.StumbleRequestPending = false;
    triggerWithCape(runner.GlideInProgress ? GlideID : DropId);
  }
  // Comes last, because the speed change starts from the modifier found here.
  InitSpeedValues();
}

void DroppingState::InitSpeedValues() {
  acceleration = InitSpeedChangeValues();
  currentDrippingAmount = 0;
}

void DroppingState::Tick() {
  Vector3& step = runner.Movement;
  if (runner.DropFromRoto) {
    step.y -= stepOf(1.3f * std::abs(settings().LiftDroppingSpeed));
    step.z = stepOf(settings().LiftDroppingForwardSpeed);
  } else {
    // The minimum lets a runner fall even if it stands still, for example without stamina or behind the finish line.
    step.y -= stepOf(std::abs(settings().DropSpeed) * std::max(runner.SpeedUpModifier(), 0.3f));
    if (runner.WallSideJumpInProgress) runner.DriftSideways();
    currentDrippingAmount -= step.y;
    ShowDepth();
  }
  if (runner.speedUpModifier < 1) AccelerateToMovementSpeed();
}

void DroppingState::AccelerateToMovementSpeed() {
  stepSpeedChange(acceleration, 1, settings().droppingToRunAccelerationCurve, settings().droppingToRunAccelerationTime);
}

void DroppingState::ShowDepth() {
  constexpr float landingTreshold = 1.5f;
  const float deep = settings().StumbleDropDistanceTreshold;
  // With a threshold of 4, the stumble trigger is set from 3.5 m, a landing is requested above 1.5
  // m and the speed lines start at 4 m.
  if (!runner.StumbleRequestPending && currentDrippingAmount >= deep - 0.5f) animator().setTrigger(StumbleFallId);
  if (currentDrippingAmount > landingTreshold || currentDrippingAmount >= deep) runner.LandingRequestPending = true;
  if (currentDrippingAmount >= deep && isPlayer() && !std::exchange(playSpeedLines, true))
    effectPlayer =
        level().PlayEffect(configs().boosterInfo.speedBoostEffect, runner.Position(), runner.transform(), {}, 20);
}

void DroppingState::OnStateExit() {
  animator().setBool(liftFallingID, false);
  // A trigger that no transition has used would stay set and could start a stumble fall later.
  animator().resetTrigger(StumbleFallId);
  if (const engine::Ref<EffectPlayer> speedLines = std::exchange(effectPlayer, nullptr)) speedLines->Stop();
  playSpeedLines = false;
}

void DroppingState::RequestJump() {
  if (runner.DropFromRoto || runner.CurrentJumpIndex > 0) return;
  // `JumpState::StartJump` takes an index of 1 as a double jump, so it is set before the request.
  runner.CurrentJumpIndex = 1;
  runner.DoubleJumpRequestOnDropping();
}
