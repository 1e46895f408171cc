/*
 * Turns the values of a race into texts, marker positions and fill levels. Most setters write to
 * the elements at once, but stamina is only stored as a target, which onFrame approaches step by
 * step. That needs the material copied in init, and show registers this panel with the energy
 * controller of the level. Opponents get copies of a template marker: progress icons are added one
 * by one and found by index, while the markers for those behind form a pool that grows on demand.
 * At the end the elements are hidden and the result view is loaded asynchronously.
 */
#include "game/ui/race/UiCanvas_GamePlay.hpp"

#include "engine/animation/ClipPlayer.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/screens/race/CurrentRound.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "game/ui/race/NameTag.hpp"
#include "game/ui/race/PlaceSuffix.hpp"
#include "game/ui/race/RaceResultView.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/Tools.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <cmath>

COMPONENT(UiCanvas_GamePlay, GUIPanel);
OPERATION(UiCanvas_GamePlay, ActivateGadgetBar);
OPERATION(UiCanvas_GamePlay, ClearPowerUps);
OPERATION(UiCanvas_GamePlay, RemoveStaminaBar);

namespace {

// The part of the remaining way to its target that a value covers in this frame.
float easingStep(float rate) { return engine::clamp01(engine::Time::frameTime() * rate); }

// The element must have a parent, because the result is dereferenced without a test.
engine::SceneObject& groupOf(const engine::Component& element) { return element.transform().parent()->object(); }

// The copy gets the same parent as the original, so local positions mean the same for both.
engine::Ref<engine::RectTransform> copyBeside(engine::RectTransform& original) {
  return engine::instantiate(&original.object(), original.parent())->getComponent<engine::RectTransform>();
}

}  // namespace

void OpponentBackTrackerObj::SetCharacter(engine::Ref<MainCharacterController> controller) {
  // Markers are refreshed repeatedly, so the name is copied only when a marker passes to another
  // opponent.
  if (mainCharacterController == controller) return;
  mainCharacterController = controller;
  charName = controller->name();
}

void OpponentBackTrackerObj::SetImage(const engine::Asset<engine::Sprite>& sprite) {
  if (image->overrideSprite() != sprite) image->setOverrideSprite(sprite);
}

// --- the start

void UiCanvas_GamePlay::init(const PanelArgs&, const LinkedLoads&) {
  UpdateRaceTimerText(0);
  // With its own copy of the material, this panel can change the fill level without changing other
  // users of the original.
  StaminaBarMat = StaminaBar->material()->copy();
  StaminaBar->setMaterial(StaminaBarMat);
  UpdateQualifyText(0);
}

void UiCanvas_GamePlay::show() {
  // Without a level or an energy controller, the panel simply stays unconnected.
  const engine::Ref<LevelController> level = LevelController::instance;
  if (level && level->energyController) level->energyController->gameplayCanvas = this;
}

void UiCanvas_GamePlay::RunStaring() {
  if (const auto& opponents = LevelController::instance->multiplayerController)
    UpdateRacePosText(opponents->opponentsAlive);
  // All living opponents count as ahead: with 7 of them the place shown is 8.
  RacePosIndicator->setActive(true);
  StartButtonSetEnabled(true);
}

void UiCanvas_GamePlay::StartButtonSetEnabled(bool enabled) { ButtonStart->setActive(enabled); }

void UiCanvas_GamePlay::SpawnOpponentIcon() {
  // The position in botIcons is the index that SetOpponentDistanceRemaining expects, so the order
  // of the calls matters.
  botIcons.push_back(copyBeside(*enemyIcon));
  botIcons.back()->object().setActive(true);
}

// --- the race

void UiCanvas_GamePlay::UpdateRaceTimerText(std::int32_t secondsRan) {
  RaceTimerText->setText(Tools::ReturnTimeInMinutesSecondsFormat_SeparatedByColon(secondsRan));
}

void UiCanvas_GamePlay::UpdateRacePosText(std::int32_t aheadPlayer) {
  // The stored count avoids building the same texts again when nothing has changed.
  if (aheadPlayer == previousOpponentsAheadPlayerCount) return;
  previousOpponentsAheadPlayerCount = aheadPlayer;
  RacePosText->setText(std::to_string(aheadPlayer + 1));
  racePosBackText->setText(Loc::translated(placeSuffix(aheadPlayer + 1)));
}

void UiCanvas_GamePlay::UpdateQualifyText(std::int32_t qualifyAmount) {
  const std::int32_t places = CurrentRound::QualifyingCount();
  // The count stays between 0 and the number of places: with 8 places, 12 runners at the goal
  // still show 8.
  QualifyText->setText(std::to_string(std::max(std::min(qualifyAmount, places), 0)));
  QualifyTextBackText->setText(std::to_string(places));
}

// Positions are measured from the middle of the bar. With a width of 400, a share of 0 gives -200,
// 0.5 gives 0 and 1 gives 200.
float UiCanvas_GamePlay::placeOnProgressBar(float share) const { return racePositionBG->width() * (share - 0.5f); }

void UiCanvas_GamePlay::SetPlayerDistanceRemaining(float value) {
  playerIcon->setLocalPosition({placeOnProgressBar(value), playerIcon->localPosition().y, 0});
  racePositionFillBar->setValue(value);
}

void UiCanvas_GamePlay::SetOpponentDistanceRemaining(std::int32_t index, float value) {
  // The test for negative values must come before the cast, which would turn -1 into a huge index.
  if (index < 0 || index >= std::ssize(botIcons)) return;
  engine::RectTransform& icon = *botIcons[static_cast<std::size_t>(index)];
  const engine::Vector3 position = icon.localPosition();
  // The icon covers only part of the way per frame, unlike the player's icon, which jumps to its
  // place. In a frame of 0.02 s the step is 0.1, so an icon at -100 with target 0 moves to -90.
  icon.setLocalPosition({engine::lerp(position.x, placeOnProgressBar(value), easingStep(5)), position.y, 0});
}

void UiCanvas_GamePlay::TrackAheadOpponents(engine::Ref<engine::Transform> opponent) {
  aheadOpponentIndicator->object().setActive(true);
  const engine::Vector3 onScreen = MainBase::ActiveCamera->worldToScreen(opponent->position());
  // Only the screen position is used; the depth in z is dropped.
  aheadOpponentIndicator->setPosition({onScreen.x, onScreen.y, 0});

  // The difference is opponent minus player, so a positive z means that the opponent is ahead.
  const engine::Vector3 lead = opponent->position() - Gval::playerTransform->position();
  // Halves go to the even number: 12.5 shows "12m" and 13.5 shows "14m".
  distanceText->setText(std::to_string(engine::toInt32(engine::roundHalfToEven(lead.z))) + "m");
  constexpr float level = 0.001f;  // metres; smaller differences are rounding errors
  // Within a pair at most one arrow is visible, and none when the difference is within the
  // tolerance.
  upArrow->setActive(lead.y > level);
  downArrow->setActive(lead.y < -level);
  rightArrow->setActive(lead.x > level);
  leftArrow->setActive(lead.x < -level);
}

void UiCanvas_GamePlay::HideAheadOpponentTracker() {
  if (aheadOpponentIndicator)
    aheadOpponentIndicator->object().setActive(false);
  else
    Log::WriteWarning("The race display has no marker for the opponent ahead");
}

void UiCanvas_GamePlay::RefreshBehindOpponentTracker(
    const std::vector<engine::Ref<MainCharacterController>>& opponents) {
  constexpr float unitsPerMetre = 10;
  // The pool only grows. If 3 markers exist and 1 opponent is passed, the other two are hidden and
  // kept for later calls.
  while (opponentBackTrackerObjs.size() < opponents.size()) {
    const engine::Ref<engine::RectTransform> marker = copyBeside(*behindOpponentIndicator);
    opponentBackTrackerObjs.push_back({marker, marker->getComponent<engine::Image>(), {}, {}});
  }
  for (std::size_t i = 0; i < opponentBackTrackerObjs.size(); ++i) {
    OpponentBackTrackerObj& marker = opponentBackTrackerObjs[i];
    marker.tracker->object().setActive(i < opponents.size());
    if (i >= opponents.size()) continue;

    const MainCharacterController& opponent = *opponents[i];
    // Markers belong to list positions, not to opponents, so a changed order can give this marker
    // a new character.
    marker.SetCharacter(opponent);
    if (opponent.nameTag) marker.SetImage(opponent.nameTag->_GetPortrait());
    // An opponent 1.5 m to the right of the player is drawn 15 units to the right of the parent's
    // origin.
    const float aside = opponent.transform().position().x - Gval::playerTransform->position().x;
    // The height is that of the world origin, converted to the coordinates of the parent.
    const float lowerEdge = marker.tracker->parent()->inverseTransformPoint({}).y;
    marker.tracker->setLocalPosition({aside * unitsPerMetre, lowerEdge, 0});
  }
}

// --- the runner

void UiCanvas_GamePlay::onFrame() {
  constexpr std::int32_t fillAmount = engine::Graphics::propertyId("_fillAmount");
  // Nothing moves before init has made the material or after RemoveStaminaBar has hidden the bar.
  if (!StaminaBarMat || !StaminaBar->object().activeInHierarchy()) return;
  const float step = easingStep(3);
  // The filler runs opposite to the material: for a target of 0.8 it moves towards 0.2 while the
  // material moves towards 0.8.
  StaminaFiller->setFillAmount(engine::lerp(StaminaFiller->fillAmount(), 1 - staminaTarget, step));
  normalizedStamina = engine::lerp(normalizedStamina, staminaTarget, step);
  StaminaBarMat->setFloat(fillAmount, normalizedStamina);
  pulseStaminaIcon();
}

void UiCanvas_GamePlay::pulseStaminaIcon() {
  const bool low = staminaTarget < 0.35f;
  // The sine is shifted from the range -1 to 1 into 0 to 1 and beats about twice a second. Above
  // the limit the pulse is 0, which means white and the smaller size.
  const float pulse = low ? static_cast<float>(std::sin(12 * engine::Time::time())) * 0.5f + 0.5f : 0;
  const engine::Color color = engine::lerp(engine::Color::white, staminaPulseColor, pulse);
  // The colour follows the pulse quickly while stamina is low and fades back slowly afterwards.
  StaminaIcon->setColor(engine::lerp(StaminaIcon->color(), color, easingStep(low ? 12 : 2)));
  engine::Transform& icon = StaminaIcon->transform();
  // Reading x is enough, because the same scale is written to all axes.
  const float scale = engine::lerp(icon.localScale().x, engine::lerp(1.35f, 1.6f, pulse), easingStep(12));
  icon.setLocalScale(engine::Vector3::one * scale);
}

void UiCanvas_GamePlay::RemoveStaminaBar() { StaminaBar->object().setActive(false); }

void UiCanvas_GamePlay::AddPowerUp() {
  // A button that is already visible is not counted again in the statistics.
  if (ButtonPowerUp->activeInHierarchy()) return;
  RuntimeStatisticsBase::Add(RUNTIMESTAT::TurboAvailable, 1);
  ButtonPowerUp->setActive(true);
}

void UiCanvas_GamePlay::RemovePowerUp() { ButtonPowerUp->setActive(false); }

void UiCanvas_GamePlay::ActivateGadgetBar(std::string gadgetId) {
  gadgetIcon->setSprite(gadgetSpritesAsset->Get(gadgetId).sprite);
  groupOf(*gadgetFiller).setActive(true);
}

void UiCanvas_GamePlay::UpdateGadgetBar(float amount, bool isBoosting, bool isActivate) {
  // The image shows the complement: an amount of 0.25 fills 0.75 of it.
  gadgetFiller->setFillAmount(1 - amount);
  gadgetUiAnimation->setEnabled(isBoosting);
  gadgetIcon->setColor(isActivate ? engine::Color::white : chargingGadgetColor);
}

void UiCanvas_GamePlay::SetRotoInstruction(bool isActivate) {
  // Progress is saved below, so repeated calls with the same state must end here.
  if (rotoInstruction->activeSelf() == isActivate) return;
  auto& lesson = *PlayerProgressModule::instance()->rotoTutorialProgress;
  const bool firstRace = Main::instance->RuntimeStatisticsValues->multiplayerRaceId < 2;
  // Only showing can be refused; a request to hide the hint gets through.
  if (isActivate && !firstRace && lesson.value.isInstructionShowned) return;
  rotoInstruction->setActive(isActivate);
  lesson.value.isInstructionShowned = true;
  lesson.Save();
}

// --- a free run

void UiCanvas_GamePlay::UpdateFreeRunTarget(std::int32_t currentDistance) {
  // Integer division drops the last digit, so 47 becomes 40. The maximum keeps the value from
  // falling when the runner reports a shorter distance.
  freeRunDistance = std::max(freeRunDistance, currentDistance / 10 * 10);
}

// The type of the argument selects the overload: 32 bits update the rounded distance, 64 bits the
// unrounded one.
void UiCanvas_GamePlay::UpdateFreeRunTarget(std::int64_t currentDistance) {
  if (ResLoad::instance->GeneralConfigs->CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::MissionEnergyDisabled)) return;
  if (FreeRunDistanceRan - PreviousTargetFreeRunTarget < FreeRunTarget && !energyMaxed)
    FreeRunDistanceRan = currentDistance;
}

// --- the end

void UiCanvas_GamePlay::HideGameplayUI() {
  RemoveStaminaBar();
  RacePosIndicator->setActive(false);
  groupOf(*racePositionBG).setActive(false);
  groupOf(*RaceTimerText).setActive(false);
  groupOf(*QualifyText).setActive(false);
  gadgetIcon->object().setActive(false);
  // An empty list hides all markers of opponents behind the player.
  RefreshBehindOpponentTracker({});
  for (const engine::Ref<engine::SceneObject> item : itemToHideGoalReached) item->setActive(false);
}

void UiCanvas_GamePlay::ShowResults(std::int32_t finalPos, bool newRecord, float raceTime) {
  startRoutine(showFinishView(finalPos, newRecord, raceTime));
}

// The parameters are values because the coroutine still needs them after ShowResults has returned.
engine::Routine UiCanvas_GamePlay::showFinishView(std::int32_t finalPos, bool newRecord, float raceTime) {
  const AsyncLoadPtr load =
      ResLoad::LoadBundleAssetAsync<engine::Transform>("Templates/GUI/RaceResultView", ResLoad::TemplateExtension);
  co_await loaded(load);
  // If the template could not be loaded, no result view appears.
  if (!load->transform()) co_return;
  const engine::Ref<engine::SceneObject> view = engine::instantiate(&load->transform()->object(), ResizableContent);
  view->getComponent<RaceResultView>()->init(finalPos, newRecord, raceTime);
}
