/*
 * Runs a gadget's cycle of activation, boost and recharge for one runner. `InitGadget` must come
 * first, because until then `onFrame` only calls `rest`. During the run, `ActivationLoop` switches
 * between the two states by comparing game time with two end times; `onFrame` then applies the
 * boost or advances the recharge, and both paths report a fill to the display. Movement is
 * affected through the runner's `gadgetSpeedModifier`, where 1 means no boost.
 */
#include "game/runner/skills/GadgetSystem.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/ParticleSystem.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/tables/GadgetConfigAsset.hpp"
#include "game/meta/tables/GadgetLevelUpCostConfigAsset.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/skills/GadgetData.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"

#include <limits>

using engine::Ref;
using engine::Time;

COMPONENT(GadgetSystem, engine::Behaviour);

namespace {

constexpr std::string_view tieredSpeedBoost = "TIERED_SPEED_BOOST";
constexpr std::string_view chargeSpeedBoost = "CHARGE_SPEED_BOOST";

bool isMovementOf(TriggerAction action, MOVEMENTSTATE state) {
  switch (action) {
    case TriggerAction::RUN: return state == MOVEMENTSTATE::Running;
    case TriggerAction::CLIMB: return state == MOVEMENTSTATE::WallClimb;
    case TriggerAction::WALLRUN: return state == MOVEMENTSTATE::WallRun;
    case TriggerAction::CLIMB_WALLRUN: return state == MOVEMENTSTATE::WallClimb || state == MOVEMENTSTATE::WallRun;
    // Actions without a case above, such as `NONE`, match every movement.
    default: return true;
  }
}

// Returns the part that remains of a period of `seconds` that ends at `endTime`, from 1 down to 0.
float shareLeft(double endTime, float seconds) {
  const auto left = static_cast<float>(endTime - Time::time());
  // With 1 second left of 4 this gives 0.25. Testing for 0 or less first avoids dividing by zero,
  // and an infinite end time gives 1.
  return left <= 0 ? 0 : left >= seconds ? 1 : left / seconds;
}

void showParticles(Ref<engine::ParticleSystem> particles, bool shown) {
  // Callers repeat this every frame; returning when nothing changes keeps the particles from
  // restarting each time.
  if (!particles || particles->object().activeSelf() == shown) return;
  particles->object().setActive(shown);
  if (shown) particles->play();
}

}  // namespace

bool GadgetSystem::isModifier(std::string_view text) {
  return text.empty() || text == tieredSpeedBoost || text == chargeSpeedBoost;
}

void GadgetSystem::InitGadget(Ref<BasicRunnerController> runnerController,
    const ::GadgetItem* item,
    const GadgetProgress& gadgetProgress,
    const GadgetConfigValue& configValue) {
  cooldownDuration = static_cast<float>(configValue.cooldown);
  activationDuration = static_cast<float>(configValue.duration);
  chargeTime = static_cast<float>(configValue.chargeTime);
  triggerAction = configValue.triggerAction;
  chargeAction = configValue.chargeAction;
  modifier = configValue.modifier;
  isAltType = configValue.isDurationFreezeWhenNotInUse;
  const std::int32_t firstLevel =
      configValue.rarity == Rarity::NONE
          ? gadgetProgress.level
          : GadgetProgressModule::instance()->gadgetLevelUpCostConfigAsset->GetStartingLevel(configValue.rarity);
  // With a default boost of 10, growth of 2, level 5 and first level 3, the boost is (10 + 2 * 2)
  // / 100 = 0.14. Without a rarity both levels are equal, so growth adds nothing.
  const auto levelsGained = static_cast<float>(gadgetProgress.level - firstLevel);
  boostingValue = (configValue.defaultBoost + configValue.growthPerLevel * levelsGained) / 100;

  basicRunner = runnerController;
  if (item) gadgetItem = std::make_shared<const ::GadgetItem>(*item);
  // Needs `basicRunner` and `gadgetItem`, so both are set before.
  createEffects();
  isInitialized = true;
}

void GadgetSystem::onFrame() {
  const LevelController* const level = LevelController::instance.get();
  if (!isInitialized || !level || !level->RunStarted || level->RunEnding || level->runEndedCalled) return rest();
  // Runs before the state is tested, so a gadget activated now already boosts in this frame.
  ActivationLoop();
  if (!isGadgetActivated) return RechargeUIUpdate();
  UpdateGadgetEffect();
  ActivateUIUpdate();
}

// Ends the boost and the effects. The hero continues to exist after the race and must not keep them.
void GadgetSystem::rest() {
  // Clearing the flag makes repeated calls harmless; `onFrame` calls this every frame outside the
  // run.
  if (!std::exchange(isGadgetActivated, false) || !basicRunner) return;
  basicRunner->gadgetSpeedModifier = 1;
  DeactivateVFX();
}

void GadgetSystem::onDestroy() {
  for (const Ref<engine::ParticleSystem> effect : {vfx, speedLineVfx})
    if (effect) engine::destroy(effect->object());
}

bool GadgetSystem::isDoing(TriggerAction action) const {
  // A runner in the climbing state whose climb is blocked is not doing the movement, so it earns
  // neither boost nor charge from it.
  const bool hangs = basicRunner->IsIn(MOVEMENTSTATE::WallClimb) && basicRunner->ClimbingBlocked;
  return action == TriggerAction::NONE || (isMovementOf(action, basicRunner->MovementState()) && !hangs);
}

bool GadgetSystem::charges() const { return modifier == chargeSpeedBoost; }

// --- activation and cooldown

void GadgetSystem::ActivationLoop() {
  // Ending comes first, so that the next test sees the new cooldown. `cooldownEndTime` starts at
  // 0, so the first activation needs no recharge.
  if (isGadgetActivated && Time::time() > activationEndTime) DeactivateGadget();
  if (!isGadgetActivated && Time::time() > cooldownEndTime) ActivateGadget();
}

void GadgetSystem::ActivateGadget() {
  if (!isMovementOf(triggerAction, basicRunner->MovementState())) return;
  // An infinite end time never passes, and adding frame times to it changes nothing.
  activationEndTime = activationDuration > 0 ? Time::time() + static_cast<double>(activationDuration)
                                             : std::numeric_limits<double>::infinity();
  isGadgetActivated = true;
  ActivateVFX();
}

void GadgetSystem::DeactivateGadget() {
  rest();
  // A charging gadget waits for `chargeTime` instead of the cooldown; `RechargeUIUpdate` stretches
  // that wait while the charging movement is absent.
  cooldownEndTime = Time::time() + static_cast<double>(charges() ? chargeTime : cooldownDuration);
  RuntimeStatisticsBase::Add(RUNTIMESTAT::EnergyDepleted, 1);
}

void GadgetSystem::UpdateGadgetEffect() {
  switch (triggerAction) {
    case TriggerAction::RUN: return RunBoost();
    case TriggerAction::CLIMB: return ClimbBoost();
    case TriggerAction::WALLRUN: return WallRunBoost();
    case TriggerAction::CLIMB_WALLRUN: return WallRunAndClimbBoost();
    default: return;
  }
}

void GadgetSystem::boostDuring(TriggerAction action) {
  if (isDoing(action)) {
    // Set anew every frame, because a tiered boost grows during the activation.
    basicRunner->gadgetSpeedModifier = 1 + GetBoostingValue();
    return ActivateVFX();
  }
  basicRunner->gadgetSpeedModifier = 1;
  // Moving the end along with the clock freezes the time left: 3 seconds stay 3 seconds until the
  // movement resumes.
  if (isAltType) activationEndTime += static_cast<double>(Time::frameTime());
  DeactivateVFX();
}

float GadgetSystem::GetBoostingValue() const {
  if (modifier != tieredSpeedBoost) return boostingValue;
  const float done = 1 - shareLeft(activationEndTime, activationDuration);
  // With a duration of 8 seconds and a boost of 0.3, the runner gets 0.1 up to second 2, 0.2 up to
  // second 4 and 0.3 after that. Without a time limit the share done stays 0, and so the boost
  // stays at the first third.
  const float thirds = done <= 0.25f ? 1 : done <= 0.5f ? 2 : 3;
  return boostingValue * thirds / 3;
}

// --- display and sound

void GadgetSystem::ActivateUIUpdate() { showFill(shareLeft(activationEndTime, activationDuration)); }

// For a gadget that charges, the time only advances during the movement that charges it.
void GadgetSystem::RechargeUIUpdate() {
  const bool ready = Time::time() > cooldownEndTime;
  if (charges() && !ready && !isDoing(chargeAction)) cooldownEndTime += static_cast<double>(Time::frameTime());
  // With 4 of 10 seconds left the bar shows 0.6. The end time is moved before this, so the bar
  // stands still while charging is interrupted.
  showFill(1 - shareLeft(cooldownEndTime, charges() ? chargeTime : cooldownDuration));
}

void GadgetSystem::showFill(float fill) {
  // Stored for every runner, while only the player's gadget reaches the display.
  currentFillDebugValue = fill;
  const Ref<UiCanvas_GamePlay> display = LevelController::instance->gameplayCanvas;
  if (!display || !basicRunner->IsPlayerController) return;
  display->UpdateGadgetBar(
      fill, basicRunner->gadgetSpeedModifier > 1, isGadgetActivated || Time::time() >= cooldownEndTime);
}

void GadgetSystem::createEffects() {
  const auto hiddenCopy = [&](Ref<engine::SceneObject> original) -> Ref<engine::ParticleSystem> {
    if (!original) return {};
    const Ref<engine::SceneObject> copy = engine::instantiate(original, transform());
    // Starts hidden, so that `showParticles` sees a change on the first activation and plays the
    // effect.
    copy->setActive(false);
    return copy->getComponent<engine::ParticleSystem>();
  };
  if (!gadgetItem) return;
  vfx = hiddenCopy(gadgetItem->Vfx);
  if (basicRunner->IsPlayerController) speedLineVfx = hiddenCopy(gadgetItem->speedLineVfx);
}

void GadgetSystem::showPose(bool shown) const {
  const Ref<engine::Animator> animator = gadgetItem && basicRunner ? basicRunner->GetAnimator() : nullptr;
  if (!animator) return;
  animator->setFloat(RunnerAnimatorIds::GadgetTypeId, shown ? gadgetItem->animationRunIndex : 0);
  animator->setFloat(RunnerAnimatorIds::GadgetTypeClimbId, shown ? gadgetItem->animationClimbIndex : 0);
  animator->setFloat(RunnerAnimatorIds::GadgetTypeWallRunId, shown ? gadgetItem->animationWallRunIndex : 0);
}

void GadgetSystem::ActivateVFX() {
  if (!gadgetItem) return;
  // Checked on each call: a runner with no speed left in this modifier loses the gadget pose,
  // while the particles stay on.
  const bool isOutOfBreath = basicRunner->SpeedBoostModifier == 0;
  showPose(!isOutOfBreath);
  showParticles(vfx, true);
  showParticles(speedLineVfx, true);
  // The loop starts once and is not restarted until `DeactivateVFX` clears the flag. It also waits
  // until the runner is really doing the movement.
  if (isSfxActivate || gadgetItem->loopSFX == AudioEffectLoopingClips{} || !isDoing(triggerAction)) return;
  LevelController& level = *LevelController::instance;
  level.StopCharacterSoundLooping(level.currClip, basicRunner->IsPlayerController);
  level.PlayCharacterSoundLooping(gadgetItem->loopSFX, basicRunner->IsPlayerController);
  isSfxActivate = true;
}

void GadgetSystem::DeactivateVFX() {
  showPose(false);
  showParticles(vfx, false);
  showParticles(speedLineVfx, false);
  // The level may be null here, for example when `onDisable` leads here. `isSfxActivate` is only
  // set when there is a `gadgetItem`, so testing it first protects the reads of `loopSFX`.
  LevelController* const level = LevelController::instance.get();
  // All sounds share one loop, which another movement may be using by now.
  if (std::exchange(isSfxActivate, false) && level && level->currClip == gadgetItem->loopSFX)
    level->StopCharacterSoundLoopingWithFade(gadgetItem->loopSFX, basicRunner->IsPlayerController);
}
