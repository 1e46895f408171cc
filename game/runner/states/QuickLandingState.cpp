/*
 * Pulls an airborne runner down step by step and ends the state once the linecast below it meets
 * an obstacle.
 */
#include "game/runner/states/QuickLandingState.hpp"

#include "engine/animation/Animator.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/util/gameplay/Gval.hpp"

using RunnerSupport::isOnLayer;
using RunnerSupport::level;

void QuickLandingState::OnStateEnter() {
  animator().setBool(OnGroundId, false);
  triggerWithCape(LandQuicklyId);
  level().PlayCharacterSound(AudioEffectClips::Character_Fast_Landing_And_Slide, isPlayer());
  InProgress = true;
}

void QuickLandingState::Tick() {
  // The absolute value makes the pull point downwards whichever sign the setting has.
  runner.Movement.y -= stepOf(std::abs(settings().QuickLandingSpeed));
  if (isOnLayer(runner.LinecastGround(), Gval::layer_Obstacle)) runner.OnQuickLandingStateExit();
}
