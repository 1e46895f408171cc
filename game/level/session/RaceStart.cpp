// The start of a race: lobby, countdown and "go".

#include "engine/animation/Animator.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/EventChannel.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/screens/race/UiCanvas_Matchmaking.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "game/runner/skills/GadgetData.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "game/ui/race/Countdown.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/scene/TransformExtensions.hpp"

namespace {

// Draws each personality by its weight. Returns the first one if all weights are 0.
std::vector<BotPersonalityAsset::Personality> GetRandomBotPersonalities(std::size_t count) {
  // The result has `count` entries on every path, because `StartAutopilotBots` indexes it by bot.
  // If the asset is missing or empty, they are default personalities.
  std::vector<BotPersonalityAsset::Personality> drawn(count);
  const auto asset =
      ResLoadBase::LoadBundleAsset<BotPersonalityAsset>("XFiles/BotPersonality", ResLoadBase::AssetExtension);
  if (!asset || asset->personalities.empty()) return drawn;
  std::int32_t total = 0;
  for (const auto& personality : asset->personalities) total += personality.weight;
  for (auto& one : drawn) {
    one = asset->personalities.front();
    // Each weight is subtracted until the draw falls below 0. With weights 1 and 3, a draw of 0
    // takes the first personality, and 1 to 3 take the second. An entry with weight 0 is never hit
    // in the loop.
    std::int32_t left = engine::Random::range(0, total);
    for (const auto& personality : asset->personalities) {
      if ((left -= personality.weight) >= 0) continue;
      one = personality;
      break;
    }
  }
  return drawn;
}

// Speeds up the time while a player who starts far behind the line runs to it.
engine::Routine hurryToTheLine(const LevelController& level) {
  constexpr float nearEnough = -60;
  // A start at z = -200 is sped up until -60, while a start at -40 is not sped up at all. Levels
  // that save bot runs skip this and keep the normal speed.
  while (!Settings::instance->features()->saveBotGhostDatas && level.playerPosition().z < nearEnough) {
    // The scale is set again in each frame, except while the pause menu is open, so that this loop
    // does not overwrite the scale during a pause.
    if (!GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_PauseMenu)) engine::Time::setTimeScale(10);
    co_await engine::nextFrame;
  }
  // Also reached when the loop never ran, so the race begins at normal speed in either case.
  Main::SetTimescale(1, false);
  co_await engine::nextFrame;
}

// Needs `gameplayCanvas`, so `MultiplayerPrepare` calls it only after it has fetched the canvas.
// If no gadget is equipped or owned, neither the gadget nor its bar is set up.
void handOutGadget(LevelController& level) {
  const GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  const std::string id = gadgets.EquippedOrFirstOwn();
  if (id.empty()) return;
  level.MainCharacterController_->SetGadget(ResLoadBase::_instance->GeneralConfigs->GadgetData->GetGadget(id),
      gadgets.gadgetProgressions->value.Get(id),
      gadgets.gadgetConfigAsset->Get(id));
  level.gameplayCanvas->ActivateGadgetBar(id);
}

// Runs the countdown as a routine of its own. It waits for both the canvas and the template, since
// the countdown is placed inside the canvas. While it waits, the transparent loading screen can
// come up; it is hidden again as soon as both are there.
engine::Routine MultiplayerStart(LevelController& level) {
  EventChannel::Invoke(GlobalEvent::RoundStart);
  if (level.playerSkills) level.playerSkills->ClearSkills();
  const AsyncLoadPtr load =
      ResLoadBase::LoadBundleAssetAsync<engine::Transform>("Templates/GUI/Countdown", ResLoadBase::TemplateExtension);
  while (!level.energyController->gameplayCanvas || !load->isDone()) {
    level.CheckPlayerTooFarBeforeMultiplayerAnimationsFinished();
    co_await engine::nextFrame;
  }
  LoadingScreenBase::_instance->SetTransparentLoadingScreenVisible(
      false, LoadingScreenReason::MultiplayerWaitForStartAnimations);
  if (!load->transform()) co_return;

  const engine::Ref<engine::SceneObject> object =
      engine::instantiate(&load->transform()->object(), level.energyController->gameplayCanvas->ResizableContent);
  TransformExtensions::ResetTransform(&object->transform());
  const engine::Ref<Countdown> countdown = object->getComponent<Countdown>();
  if (!countdown) co_return;
  countdown->BeginCountdownAnimation();
  // The countdown is destroyed with the display when the player gives up.
  while (countdown && !countdown->isLastStep && !countdown->AnimationFinished) co_await engine::nextFrame;
  if (!countdown) co_return;
  // The runners start at the last step of the countdown, not at the end of its animation. The
  // object stays until the animation is over, which is why there is a second wait below.
  level.MainCharacterController_->BasicRunner->SetRunningState();
  if (level.multiplayerController) level.StartAutopilotBots();
  // Set after the bots have been started, so the flag does not go up while they are still being
  // configured.
  level.updateMultiplayerController = true;
  while (countdown && !countdown->AnimationFinished) co_await engine::nextFrame;
  engine::destroy(object);
}

}  // namespace

// Leads from the loaded level to the countdown. The steps depend on each other: the player is
// brought near the line before the camera moves and the lobby wait begins, and the canvas must
// exist before the gadget is handed out.
engine::Routine LevelController::MultiplayerPrepare() {
  EventChannel::Invoke(GlobalEvent::MultiplayerLoad);
  if (playerSkills)
    Log::WriteError("Multiple instances of PlayerSkills!");
  else
    playerSkills = object().addComponent<PlayerSkills>();
  GUIPanels& screens = *GUIPanels::instance;
  const engine::Ref<UiCanvas_Matchmaking> lobby = screens.GetInstance<UiCanvas_Matchmaking>();
  co_await hurryToTheLine(*this);

  if (multiplayerController) SyncLaneObjects(false);
  CameraController::instance->MoveCameraToLane(
      MainCharacterController_->BasicRunner->CurrentLane, MainCharacterController_);
  MainCharacterController_->MyAnimator->setTrigger(MovementController::PrepareID);
  // There is no lobby when a level is loaded again.
  if (lobby) co_await engine::seconds(lobby->TotalWaitTime());
  if (lobby) lobby->SetCloseAction(GUIPanel_CloseAction::Close);
  // The panel opens asynchronously. Fetching the canvas before the panel is active could give a
  // null reference, and it is used right away.
  screens.ShowGuiPanelAsync(GUIPANEL::UiCanvas_GamePlay);
  while (!screens.isPanelActive(GUIPANEL::UiCanvas_GamePlay)) co_await engine::nextFrame;

  gameplayCanvas = screens.GetInstance<UiCanvas_GamePlay>();
  gameplayCanvas->RunStaring();
  handOutGadget(*this);
  RunStarted = true;
  RaceModule::Instance()->RecordAttempt();
  // This only starts the routine and returns at once, so the start button is disabled while the
  // countdown is still being prepared.
  StartMultiplayer();
  gameplayCanvas->StartButtonSetEnabled(false);
}

void LevelController::StartMultiplayer() { startRoutine(MultiplayerStart(*this)); }

// Configures and starts all opponents as bots. It does nothing unless the level spawns only bots,
// because each object in the list must have an `AutopilotController` and a
// `MainCharacterController`; both are used without a null check.
void LevelController::StartAutopilotBots() {
  constexpr float secondsOfBoostPerPlace = 0.3f;
  if (!Settings::instance->features()->spawnOnlyBotsInMultiplayer) return;
  const auto& bots = multiplayerController->characterSceneObjects;
  const auto personalities = GetRandomBotPersonalities(bots.size());
  for (std::int32_t i = 0; i < std::ssize(bots); ++i) {
    AutopilotController& driver = *bots[i]->getComponent<AutopilotController>();
    // The personality and the boost times are set before `StartAutopilot`, so that the autopilot
    // starts with them.
    driver.personality = personalities[i];
    // Staggers the bots by their place in the list: the first gets 0, the second 0.3 and the third
    // 0.6 seconds.
    driver.startBoost = static_cast<float>(i) * secondsOfBoostPerPlace;
    driver.nextBoost = driver.behavior.FirstBoostInSec;
    driver.StartAutopilot();
    const MainCharacterController& brain = *bots[i]->getComponent<MainCharacterController>();
    brain.ActiveController->ControlState = CONTROLSTATE::FullControl;
    // Counts from 1. `PlayCharacterFinishSequence` multiplies this index to let each bot stop at a
    // different place.
    brain.BasicRunner->characterIndex = i + 1;
    gameplayCanvas->SpawnOpponentIcon();
  }
}

// The lap id decides here, not a distance: lap 0 never brings up the screen. `MultiplayerStart`
// calls this in each frame of its wait, so a screen that is already visible is left alone. It
// later hides the screen with the same reason that is used here.
void LevelController::CheckPlayerTooFarBeforeMultiplayerAnimationsFinished() {
  LoadingScreenBase& screen = *LoadingScreenBase::_instance;
  if (Main::instance->RuntimeStatisticsValues->multiplayerLapID != 0 && !screen.transparentLoadingScreenVisible)
    screen.SetTransparentLoadingScreenVisible(true, LoadingScreenReason::MultiplayerWaitForStartAnimations);
}
