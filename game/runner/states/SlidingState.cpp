/*
 * Keeps the low collider active for the length of the slide clip. The end of the clip, an
 * interruption and a change of state all go through `OnStateExit`, which restores the standing
 * collider.
 */
#include "game/runner/states/SlidingState.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"

#include <utility>

using RunnerSupport::level;

void SlidingState::OnStateEnter() {
  animator().setBool(OnGroundId, true);
  animator().setFloat(SlideTypeIndexId, static_cast<float>(engine::Random::range(0, 2)));
  triggerWithCape(SlideId);
  level().PlayCharacterSound(AudioEffectClips::Character_Fast_Landing_And_Slide, isPlayer());
  if (isPlayer()) AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Slide, false);
  setCamera(FollowerSettingType::Slide);

  InProgress = true;
  slideStartTime = runner.Now();
  runner.SetActiveCollider(runner.SlideCollider);
}

void SlidingState::Tick() {
  if (!InProgress || progressSince(slideStartTime, SlideAnimLength) >= 1) SlideFinished();
}

void SlidingState::SlideFinished() {
  OnStateExit();
  runner.OnSlidingStateExit();
}

void SlidingState::OnStateExit() {
  // The exchange lets just the first call after an entry restore the collider. `SlideFinished`
  // calls this before it tells the runner, so a second call from the change of state has no
  // effect.
  if (std::exchange(InProgress, false)) runner.SetActiveCollider(runner.StandCollider);
}

void SlidingState::InterruptState() {
  animator().resetTrigger(SlideId);
  OnStateExit();
}
