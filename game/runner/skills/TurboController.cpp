/*
 * Counts the different stunts of a combo and sums their energy. Each ComboAction restarts the time
 * limit, even for a repeated stunt, and onFrame ends the combo when that time has passed. ComboEnd
 * also clears both energy sums, so they have to be read before.
 */
#include "game/runner/skills/TurboController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/DebugAsset.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"

#include <algorithm>
#include <cmath>

COMPONENT(TurboController, engine::Behaviour);

void TurboController::onStart() {
  const ResLoad& resources = *ResLoad::instance;
  comboResetDuration = resources.debugAsset->isDebug ? resources.debugAsset->comboDuration
                                                     : resources.GeneralConfigs->turboInfo.comboResetDuration;
}

void TurboController::onFrame() {
  if (currCombo > 0 && engine::Time::time() > comboMaxTime) ComboEnd();
}

void TurboController::ComboAction(float amount, LikesAsset::ActionType moveState) {
  const bool repeated = std::ranges::find(comboAction, moveState) != comboAction.end();
  if (!repeated) {
    comboAction.push_back(moveState);
    ++currCombo;
  }
  comboMaxTime = engine::Time::time() + static_cast<double>(comboResetDuration);
  totalEnergyAmount += repeated ? amount / 2 : amount;
  // The full amount counts here even for a repeat. Two different stunts and a repeat, 10 each,
  // give a total of 10 + 10 + 5 = 25, but a final count of 10 + 20 + 20 = 50.
  CalculateFinalEnergy_ALT(amount);
}

void TurboController::AddScore(float amount) {
  totalEnergyAmount += amount;
  CalculateFinalEnergy_ALT(amount);
}

void TurboController::ComboEnd() {
  currCombo = 0;
  comboMaxTime = 0;
  totalEnergyAmount = finalEnergyCount = 0;
  comboAction.clear();
}

void TurboController::AnimateEnergyCollection(float amount) {
  const engine::Ref<UiCanvas_GamePlay> display = LevelController::instance->gameplayCanvas;
  // Infinity would stay infinite in the division below and loop forever.
  if (!display || !std::isfinite(amount)) return;
  while (amount >= 10) amount /= 10;
  // For example, 250 has become 2.5, which gives three calls.
  for (; amount > 0; --amount) display->AnimateEnergyCollection();
}
