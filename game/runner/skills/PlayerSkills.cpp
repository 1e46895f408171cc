/*
 * Runs the player's stamina and speed boost. A tap passes through RequestSkillUse, which may first
 * wait until the runner is running, for a second tap or for a hold, and then reaches
 * UseSelectedSkill and the boost routine. That routine drains stamina while it raises
 * SpeedBoostModifier, and afterwards lets the speed fade. ConsumeStamina drains it too and, at
 * zero, stops the boost and starts regainStamina, which halts the runner until enough is back. The
 * routines share playerStamina and the runner's speed modifier, so one has to be stopped before
 * another takes over.
 */
#include "game/runner/skills/PlayerSkills.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Keyboard.hpp"
#include "engine/ui/Touches.hpp"
#include "game/framework/config/DebugAsset.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/skills/LikesSystem.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/ui/race/UiCanvas_PauseMenu.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>

using engine::Time;
using engine::TouchPhase;

COMPONENT(PlayerSkills, engine::Behaviour);

namespace {

constexpr LaneObjectType speedBoost = LaneObjectType::Collectable_SpeedBoost;

// Returns the boost values. The debug panel may replace the player's values; bots always use the normal ones.
GeneralConfigsAsset::BoosterInfo booster() {
  GeneralConfigsAsset::BoosterInfo values = ResLoadBase::_instance->GeneralConfigs->boosterInfo;
  const DebugAsset* const debug = ResLoad::instance ? ResLoad::instance->debugAsset.get() : nullptr;
  if (debug && debug->isDebug) {
    values.staminaMax = debug->maxStamina;
    values.staminaStart = debug->startStamina;
    values.staminaDrainRate = debug->drainRate;
    values.speedBoostMultiplier = debug->boostMultiplier;
  }
  return values;
}

BasicRunnerController& playersRunner() { return *LevelController::instance->MainCharacterController_->BasicRunner; }
bool isRunOn() { return LevelController::instance->RunStarted && !LevelController::instance->RunEnding; }
void playBoostSound(AudioEffectClips clip) { LevelController::instance->PlayCharacterSound(clip, true); }

// The input that starts the boost: the first finger or the space bar.
namespace Pointer {

template <class... Phases> bool fingerIs(Phases... phases) {
  return !engine::touches().empty() && ((engine::touches().front().phase == phases) || ...);
}
bool wentDown() { return fingerIs(TouchPhase::Began) || engine::keyWentDown(engine::Key::Space); }
bool wentUp() { return fingerIs(TouchPhase::Ended, TouchPhase::Canceled) || engine::keyWentUp(engine::Key::Space); }
bool isHeld() {
  return fingerIs(TouchPhase::Began, TouchPhase::Moved, TouchPhase::Stationary) ||
         engine::keyIsDown(engine::Key::Space);
}

}  // namespace Pointer

void easeBoostTowards(float target, float& extraSpeed) {
  // Moves by a fraction of the remaining distance in each frame. With a target of 0.5 and a
  // fraction of 0.1, the extra speed goes from 0 to 0.05 and then 0.095, so the modifier is 1.05
  // and then 1.095.
  extraSpeed = engine::lerp(extraSpeed, target, MainBase::deltaTime * booster().speedBoostSmoothing);
  playersRunner().SpeedBoostModifier = 1 + extraSpeed;
}

}  // namespace

void PlayerSkills::Init() {
  // Both onStart and ClearSkills call this; the first call does the work, and a later one leaves
  // the current stamina alone.
  if (std::exchange(isInitialized, true)) return;
  testGroup = ResLoadBase::_instance->GeneralConfigs->internalTestValues.speedBoostInput;
  maxStamina = booster().staminaMax;
  playerStamina = booster().staminaStart;
}

void PlayerSkills::onFrame() {
  if (Pointer::wentDown() && !UiCanvas_PauseMenu::MenuActive) RequestSkillUse(1, false);
}

void PlayerSkills::UpdateUI() const {
  if (const auto display = LevelController::instance->gameplayCanvas; display && maxStamina > 0)
    display->staminaTarget = playerStamina / maxStamina;
}

void PlayerSkills::UpdateUI(bool powerUpButtonActive) const {
  if (const auto display = LevelController::instance->gameplayCanvas; display && testGroup == Button)
    powerUpButtonActive ? display->AddPowerUp() : display->RemovePowerUp();
  UpdateUI();
}

// --- skills

void PlayerSkills::AddSkill(LaneObjectType type, float energyCount) {
  if (!isRunOn()) return;
  // Energy counts even if the player already owns a skill. An amount of 0 only hands out the skill
  // and is not counted as a refill.
  SetStamina(playerStamina + energyCount);
  if (energyCount > 0) RuntimeStatisticsBase::Add(RUNTIMESTAT::EnergyRefills, 1);
  if (ownedSkill != LaneObjectType::None) return;
  ownedSkill = type;
  if (selectedSkill == LaneObjectType::None) SelectSkill(type);
}

void PlayerSkills::SelectSkill(LaneObjectType type) {
  selectedSkill = ownedSkill = type;
  UpdateUI(true);
}

void PlayerSkills::RemoveSkill(LaneObjectType type) {
  if (ownedSkill == type) ownedSkill = LaneObjectType::None;
  selectedSkill = ownedSkill;
}

void PlayerSkills::ClearSkills() {
  Init();
  // This also kills a running regainStamina, which can then no longer clear its two flags; they
  // are reset below.
  stopAllRoutines();
  // Also needed behind the finish line. Otherwise the hero would keep the boost in the next run.
  stopBoost();
  staminaRegen = isOutOfStamina = false;
  selectedSkill = ownedSkill = LaneObjectType::None;
  playerStamina = booster().staminaStart;
  AddSkill(speedBoost, 0);
  // AddSkill may have shown the button through SelectSkill, so it is hidden afterwards. This also
  // displays the new stamina if AddSkill returned early.
  UpdateUI(false);
}

// --- input for the boost

void PlayerSkills::RequestSkillUse(std::int32_t inputType, bool instant) {
  if (!isInitialized || selectedSkill == LaneObjectType::None || !isRunOn()) return;
  if (!playersRunner().IsIn(MOVEMENTSTATE::Running)) {
    if (!waitForRequestRoutine.isRunning()) waitForRequestRoutine = startRoutine(waitUntilRunning(inputType));
  } else if (instant || (inputType == 0 && testGroup == Button)) {
    UseSelectedSkill();
  } else if (testGroup == DoubleTap || testGroup == DoubleTapUntilEmpty) {
    inputRoutine = startRoutine(waitForSecondTap());
  } else if (testGroup == Hold) {
    inputRoutine = startRoutine(waitForHold());
  }
}

engine::Routine PlayerSkills::waitUntilRunning(std::int32_t inputType) {
  constexpr float countsAsHold = 0.2f;
  constexpr float longestWait = 60;
  for (float waited = 0; selectedSkill != LaneObjectType::None && isRunOn(); waited += Time::frameTime()) {
    // A wait of 0.3 seconds passes `instant` as true, so the request goes straight to
    // UseSelectedSkill; after 0.1 seconds it is treated like a new tap. Testing this before the
    // finger also accepts a release in the very frame in which running begins.
    if (playersRunner().IsIn(MOVEMENTSTATE::Running)) co_return RequestSkillUse(inputType, waited >= countsAsHold);
    if (!Pointer::isHeld() || waited >= longestWait) co_return;
    co_await engine::nextFrame;
  }
}

engine::Routine PlayerSkills::waitForSecondTap() {
  constexpr float longestGap = 0.5f;
  constexpr float delay = 0.25f;
  for (float waited = 0; waited < longestGap; waited += Time::frameTime()) {
    // Waits for the next frame first, because the tap that started this routine would otherwise be
    // taken for the second one.
    co_await engine::nextFrame;
    if (!Pointer::wentDown()) continue;
    co_await engine::seconds(delay);
    co_return UseSelectedSkill();
  }
}

engine::Routine PlayerSkills::waitForHold() {
  constexpr float holdTime = 0.25f;
  for (float held = 0; Pointer::isHeld(); held += Time::frameTime()) {
    if (held >= holdTime) co_return UseSelectedSkill();
    co_await engine::nextFrame;
  }
}

// --- the boost

void PlayerSkills::UseSelectedSkill() {
  if (staminaRegen || selectedSkill == LaneObjectType::None) return;
  UseSkill(selectedSkill);
  // selectedSkill stays set, so another boost can be requested without a new pickup, while
  // AddSkill sees a free place again.
  ownedSkill = LaneObjectType::None;
}

void PlayerSkills::UseSkill(LaneObjectType type) {
  if (type != speedBoost) return Log::WriteError("Invalid skill used: " + engine::nameOf(type));
  if (playersRunner().IsInAir()) return;
  // Two boost routines would both write the speed modifier, and BoostStart replaces boostEffect,
  // so the old routine and effect are stopped first. The modifier stays as it is for the new boost
  // to continue from.
  speedBoostRoutine.kill();
  stopBoostEffect();
  BoostStart();
  speedBoostRoutine = startRoutine(boost());
}

engine::Routine PlayerSkills::boost() {
  constexpr float soundInterval = 0.5f;
  constexpr float windDownTime = 2;
  // Starts at the current speed, because the previous boost may not have faded completely.
  float extraSpeed = std::max(0.0f, playersRunner().SpeedBoostModifier - 1);
  for (float sfxTimeElapse = 0; playerStamina > 0; sfxTimeElapse += Time::frameTime()) {
    easeBoostTowards(booster().speedBoostMultiplier, extraSpeed);
    SetStamina(playerStamina - booster().speedBoostStaminaDrain * MainBase::deltaTime);
    // With Hold, the boost lasts while the input is down. Button and DoubleTap end it when the
    // input goes up, and DoubleTapUntilEmpty only when the stamina is used up.
    if (testGroup == Hold ? !Pointer::isHeld() : Pointer::wentUp() && testGroup != DoubleTapUntilEmpty) break;
    if (sfxTimeElapse >= soundInterval) {
      sfxTimeElapse = 0;
      playBoostSound(AudioEffectClips::SFX_TurboLoop);
    }
    co_await engine::nextFrame;
  }

  // Called before the fade, so the effect and the likes stop now while the speed needs two more
  // seconds. If the stamina is empty, the recovery begins with the next ConsumeStamina, not here.
  BoostEnd();
  playBoostSound(AudioEffectClips::SFX_TurboEnd);
  UpdateUI(false);
  for (float elapsed = 0; elapsed < windDownTime; elapsed += Time::frameTime()) {
    co_await engine::nextFrame;
    easeBoostTowards(0, extraSpeed);
  }
  // The easing only approaches 1, so the exact value is set at the end.
  playersRunner().SpeedBoostModifier = 1;
}

void PlayerSkills::BoostStart() {
  constexpr float longestEffect = 20;
  LevelController& level = *LevelController::instance;
  engine::Transform& player = playersRunner().transform();
  boosting = true;
  boostEffect = level.PlayEffect(booster().speedBoostEffect, player.position(), player, {}, longestEffect);
  if (level.gameplayCanvas) level.gameplayCanvas->PlayStaminaAnim();
  playBoostSound(AudioEffectClips::SFX_TurboStart);
  level.PlayBoostSound(true);
  SmartFollower::SetSignal(FollowerSignal::SignalType::Boost, true);
  LikesSystem::Instance->ActionTriggered(LikesAsset::ActionType::SpeedRun, true);
  RuntimeStatisticsBase::Add(RUNTIMESTAT::Boosts, 1);
}

void PlayerSkills::BoostEnd() {
  boosting = false;
  stopBoostEffect();
  if (const auto display = LevelController::instance->gameplayCanvas) display->StopStaminaAnim();
  SmartFollower::ResetSignal();
  LikesSystem::Instance->ActionEnded(LikesAsset::ActionType::SpeedRun);
}

void PlayerSkills::stopBoostEffect() {
  if (const engine::Ref<EffectPlayer> effect = std::exchange(boostEffect, nullptr)) effect->Stop();
}

void PlayerSkills::StopAllSkills(bool isPlayer) {
  if (isPlayer && isRunOn()) stopBoost();
}

void PlayerSkills::stopBoost() {
  speedBoostRoutine.kill();
  inputRoutine.kill();
  // A killed routine cannot reach its own BoostEnd, so it is called here. During the fade
  // `boosting` is already false, and only the speed is reset.
  if (boosting) BoostEnd();
  playersRunner().SpeedBoostModifier = 1;
}

// A race that the player gives up may end during a boost.
void PlayerSkills::onDestroy() {
  if (Gval::playerTransform) Gval::playerTransform->getComponent<BasicRunnerController>()->SpeedBoostModifier = 1;
}

// --- stamina

float PlayerSkills::DrainRate() { return booster().staminaDrainRate; }

void PlayerSkills::SetStamina(float amount) {
  // With a maximum of 100, 90 + 25 gives 100 and 5 - 8 gives 0. Init must have set maxStamina, or
  // the result is 0.
  playerStamina = engine::clamp(amount, 0, maxStamina);
  UpdateUI();
}

void PlayerSkills::RemoveExtraStamina() {
  const float extraStaminaGap = maxStamina / 2;
  SetStamina(std::min(playerStamina, extraStaminaGap));
}

void PlayerSkills::ConsumeStamina(float amount) {
  // Ignoring the drain during a recovery also keeps a second regainStamina from starting.
  if (!isRunOn() || staminaRegen) return;
  SetStamina(playerStamina - amount * MainBase::deltaTime);
  UpdateUI(playerStamina > 0);
  if (playerStamina > 0) return;
  // The boost routine has to end first; it would overwrite the modifier with which regainStamina
  // stops the runner.
  stopBoost();
  startRoutine(regainStamina());
  RuntimeStatisticsBase::Add(RUNTIMESTAT::EnergyDepleted, 1);
}

engine::Routine PlayerSkills::regainStamina() {
  constexpr float speedAfterRest = 0.71f;
  BasicRunnerController& runner = playersRunner();
  staminaRegen = true;
  // The rest begins only while running or on a wall. Until then, for example in a jump, the runner
  // keeps its control, but staminaRegen already blocks boosts and further drain.
  co_await engine::until([&] {
    return runner.IsIn(MOVEMENTSTATE::Running) || (runner.IsIn(MOVEMENTSTATE::WallClimb) && !runner.isFinishingClimb);
  });

  const bool onWall = runner.IsIn(MOVEMENTSTATE::WallClimb);
  engine::Animator& animator = *runner.GetAnimator();
  isOutOfStamina = true;
  runner.SpeedBoostModifier = 0;
  runner.SetSpeedUpModifier(0);
  runner.ControlState = onWall ? CONTROLSTATE::NoControl : CONTROLSTATE::MovementControl;
  animator.setTrigger(onWall ? RunnerAnimatorIds::OutOfStaminaWallID : RunnerAnimatorIds::OutOfStaminaID);
  LikesSystem::Instance->ActionTriggered(LikesAsset::ActionType::OutOfEnergy, true);

  const float rate = booster().staminaRegenLimit / booster().staminaRegenTime;
  // SetStamina stops at maxStamina, so a higher limit alone would not be reached and the loop
  // would last until the run ends. With a limit of 50 and a time of 2.5 seconds, the rate is 20
  // per second.
  while (playerStamina < std::min(booster().staminaRegenLimit, maxStamina) && isRunOn()) {
    SetStamina(playerStamina + rate * MainBase::deltaTime);
    if (onWall) animator.setBool(RunnerAnimatorIds::ClimbCollideId, false);
    co_await engine::nextFrame;
  }

  // The runner may have slipped off the wall or run over an edge meanwhile. If it was knocked down or has fallen, that
  // movement state restores the control.
  if (runner.IsIn(MOVEMENTSTATE::WallClimb))
    runner.ControlState = CONTROLSTATE::ClimbControl | CONTROLSTATE::InputControl;
  else if (!runner.IsDead() && !runner.IsIn(MOVEMENTSTATE::Lifting))
    runner.ControlState = CONTROLSTATE::FullControl;
  if (runner.IsIn(MOVEMENTSTATE::Running)) animator.setTrigger(RunnerAnimatorIds::RunId);
  runner.SetSpeedUpModifier(speedAfterRest);
  runner.SpeedBoostModifier = 1;
  animator.setSpeed(1);
  staminaRegen = isOutOfStamina = false;
  // Removes the overshoot of the last step, and fills up the rest if the end of the run broke off
  // the loop.
  SetStamina(booster().staminaRegenLimit);
  UpdateUI(true);
  AddSkill(speedBoost, 0);
}
