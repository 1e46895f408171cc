/*
 * Gives the movement states shared access to the runner, its settings and its animator, and does
 * the arithmetic for progress, steps and speed changes. A gradual speed change is not kept here:
 * `InitSpeedChangeValues` takes a snapshot, which the state stores and passes to `stepSpeedChange`
 * on each tick. Phases are timed with the runner's `Now` and movement with its `StepTime`.
 */
#include "game/runner/states/LiveRunnerState.hpp"

#include "engine/animation/AnimationClip.hpp"
#include "engine/animation/Animator.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/skills/PlayerSkills.hpp"

using RunnerSupport::configs;
using RunnerSupport::level;
using RunnerSupport::runRecord;

// `phaseProgress` treats a length of 0 as a phase that has already ended, so a missing clip does
// not block a move.
float ruleClipLength(AnimationClipType type) {
  const engine::Asset<engine::AnimationClip> clip = ResLoad::instance->characterInfoAsset->GetAnimationClip(type);
  return clip ? clip->length : 0;
}

const BasicRunnerSettings& LiveRunnerState::settings() const { return *runner.Settings; }

engine::Animator& LiveRunnerState::animator() const { return *runner.GetAnimator(); }

bool LiveRunnerState::isPlayer() const { return runner.IsPlayerController; }

bool LiveRunnerState::IsOutOfStamina() const {
  return isPlayer() && level().playerSkills && level().playerSkills->isOutOfStamina;
}

float LiveRunnerState::progressSince(double start, float duration) const {
  return phaseProgress(runner.Now() - start, duration);
}

// At 12 m/s, a step of 0.02 s gives 0.24 m. The cap limits positive speeds only, so a fall passes
// a positive speed and subtracts the result.
float LiveRunnerState::stepOf(float speed) const { return std::min(speed * runner.StepTime(), 42.0f); }

void LiveRunnerState::triggerWithCape(std::int32_t trigger) const {
  animator().setTrigger(trigger);
  runner.MainController->SetCapeTrigger(trigger);
}

// Changes the position at once instead of going through `Movement`.
void LiveRunnerState::moveBy(const engine::Vector3& step) const {
  runner.transform().setPosition(runner.Position() + step);
  runner.DistanceTravelledCounter += step.z;  // otherwise no track would be built for these metres
}

void LiveRunnerState::setCamera(FollowerSettingType preset) const { SmartFollower::SetSetting(preset, isPlayer()); }

void LiveRunnerState::useStamina() const {
  level().ConsumeStamina(PlayerSkills::DrainRate() * runner.StepShare(), isPlayer());
}

void LiveRunnerState::addTimeTo(float RuntimeStatistics::*seconds) const {
  if (isPlayer()) runRecord().*seconds += engine::Time::frameTime() * runner.StepShare();
}

LiveRunnerState::SpeedChange LiveRunnerState::InitSpeedChangeValues() const {
  return {runner.speedUpModifier, runner.Now()};
}

bool LiveRunnerState::stepSpeedChange(
    const SpeedChange& change, float target, const engine::Curve& curve, float duration) const {
  const float share = curve.evaluate(engine::clamp01(progressSince(change.startTime, duration)));
  // The curve decides the end: a curve that stays below 1 never completes the change. From 0.5 to
  // 1, a share of 0.5 gives 0.75.
  runner.SetSpeedUpModifier(share >= 1 ? target : engine::lerp(change.from, target, share));
  return share < 1;
}
