#pragma once

#include "engine/content/Asset.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>
#include <string>
#include <vector>

class GadgetSpritesAsset;
class MainCharacterController;

namespace engine {
class ClipPlayer;
class Image;
class Label;
class Material;
class Slider;
class Sprite;
}  // namespace engine

// The marker of an opponent behind the player.
struct OpponentBackTrackerObj {
  engine::Ref<engine::RectTransform> tracker;
  engine::Ref<engine::Image> image;
  engine::Ref<MainCharacterController> mainCharacterController;
  std::string charName;  // the name of the opponent's object

  void SetCharacter(engine::Ref<MainCharacterController> controller);
  void SetImage(const engine::Asset<engine::Sprite>& sprite);
};

// The display during a race. It does not know the race: level, runner and ranking pass all values to it, most of them
// every frame. It changes only what is different.
class UiCanvas_GamePlay : public GUIPanel {
public:
  // --- the start

  // Shows the player in the last place, and the start button.
  void RunStaring();
  void StartButtonSetEnabled(bool enabled);
  // Call this once for each opponent, in the order of their indexes.
  void SpawnOpponentIcon();

  // --- the race

  void UpdateRaceTimerText(std::int32_t secondsRan);
  // `aheadPlayer` is the number of opponents ahead of the player.
  void UpdateRacePosText(std::int32_t aheadPlayer);
  // `qualifyAmount` is the number of runners at the goal.
  void UpdateQualifyText(std::int32_t qualifyAmount);
  // `value` is the part of the track behind the runner, from 0 to 1. An index without an icon is ignored.
  void SetPlayerDistanceRemaining(float value);
  void SetOpponentDistanceRemaining(std::int32_t index, float value);
  void TrackAheadOpponents(engine::Ref<engine::Transform> opponent);
  void HideAheadOpponentTracker();
  void RefreshBehindOpponentTracker(const std::vector<engine::Ref<MainCharacterController>>& opponents);

  // --- the runner

  float staminaTarget = 0;  // 0 to 1; the bar moves towards it
  void UpdateEnergyBar(float amount) { staminaTarget = amount; }
  void RemoveStaminaBar();
  // The button of the speed boost. When it appears, this is counted in the statistics of the run.
  void AddPowerUp();
  void RemovePowerUp();
  void ClearPowerUps() { RemovePowerUp(); }
  // Shows the picture of the gadget that the player wears.
  void ActivateGadgetBar(std::string gadgetId);
  void UpdateGadgetBar(float amount, bool isBoosting, bool isActivate);
  // Shows a hint while the player hangs under the rescue drone: always in the first race, later only once.
  void SetRotoInstruction(bool isActivate);
  // The display has no animations for these events.
  void PlayStaminaAnim() {}
  void StopStaminaAnim() {}
  void AnimateEnergyCollection() {}

  // --- a free run

  // A free run has no finish, so this points a new player to the pause button.
  void ShowTutorialEndHint() { tutorialEndHint->setActive(true); }

  // These values are not displayed.
  bool energyMaxed = true;
  std::int32_t freeRunDistance = 0;  // in whole steps of 10 m
  std::int64_t FreeRunDistanceRan = 0;
  std::int64_t FreeRunTarget = 0;
  std::int64_t PreviousTargetFreeRunTarget = 0;
  void UpdateFreeRunTarget(std::int32_t currentDistance);
  void UpdateFreeRunTarget(std::int64_t currentDistance);

  // --- the end

  void HideGameplayUI();
  // Does nothing, because the display has no banners.
  void RewardQueueItem_MPQualified(std::string_view /*text*/) {}
  // Loads the view of the result, which appears some frames later.
  void ShowResults(std::int32_t finalPos, bool newRecord, float raceTime);

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void onFrame() override;

  // clang-format off
  FIELDS(RacePosIndicator, RacePosText, racePosBackText, QualifyText, QualifyTextBackText, RaceTimerText, ButtonPowerUp,
      ButtonStart, StaminaBar, StaminaFiller, StaminaIcon, staminaPulseColor, racePositionBG, racePositionFillBar,
      playerIcon, enemyIcon, aheadOpponentIndicator, distanceText, upArrow, downArrow, leftArrow, rightArrow,
      behindOpponentIndicator, rotoInstruction, tutorialEndHint,
      gadgetIcon, gadgetFiller, gadgetUiAnimation, gadgetSpritesAsset,
      chargingGadgetColor, itemToHideGoalReached, FreeRunTarget, PreviousTargetFreeRunTarget)
  // clang-format on

private:
  void pulseStaminaIcon();
  float placeOnProgressBar(float share) const;
  engine::Routine showFinishView(std::int32_t finalPos, bool newRecord, float raceTime);

  engine::Ref<engine::SceneObject> RacePosIndicator;  // parent of everything that only a race shows
  engine::Ref<engine::Label> RacePosText, racePosBackText;
  engine::Ref<engine::Label> QualifyText, QualifyTextBackText;  // the parent of `QualifyText` is the whole counter
  engine::Ref<engine::Label> RaceTimerText;                     // its parent is the whole timer
  engine::Ref<engine::SceneObject> ButtonPowerUp, ButtonStart;

  engine::Ref<engine::Image> StaminaBar;  // its material is filled through the property "_fillAmount"
  engine::Ref<engine::Image> StaminaFiller, StaminaIcon;
  engine::Color staminaPulseColor;

  engine::Ref<engine::RectTransform> racePositionBG;  // as wide as the track is long; its parent is the whole bar
  engine::Ref<engine::Slider> racePositionFillBar;
  engine::Ref<engine::RectTransform> playerIcon;
  engine::Ref<engine::RectTransform> enemyIcon;  // copied for each opponent

  engine::Ref<engine::RectTransform> aheadOpponentIndicator;
  engine::Ref<engine::Label> distanceText;
  engine::Ref<engine::SceneObject> upArrow, downArrow, leftArrow, rightArrow;
  engine::Ref<engine::RectTransform> behindOpponentIndicator;  // copied for each opponent

  engine::Ref<engine::SceneObject> rotoInstruction, tutorialEndHint;
  engine::Ref<engine::Image> gadgetIcon;
  engine::Ref<engine::Image> gadgetFiller;  // its parent is the whole bar
  engine::Ref<engine::ClipPlayer> gadgetUiAnimation;
  engine::Asset<GadgetSpritesAsset> gadgetSpritesAsset;
  engine::Color chargingGadgetColor;
  std::vector<engine::Ref<engine::SceneObject>> itemToHideGoalReached;

  float normalizedStamina = 0;
  engine::Asset<engine::Material> StaminaBarMat;
  std::int32_t previousOpponentsAheadPlayerCount = 0;
  std::vector<engine::Ref<engine::RectTransform>> botIcons;
  std::vector<OpponentBackTrackerObj> opponentBackTrackerObjs;
};
