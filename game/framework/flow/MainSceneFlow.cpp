// The functions of Main that run while MainBase changes scenes.

#include "engine/animation/Animator.hpp"
#include "engine/app/Application.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "engine/time/Tween.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Loading.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/presentation/characters/RuntimeTextureAtlaser.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/presentation/world/LightValueLerpBase.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/services/ads/AdEventListenerBase.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/MenuCharController.hpp"
#include "game/ui/menus/UiCanvas_Home.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/tutorials/TutorialSystem.hpp"
#include "game/util/Tools.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <charconv>

using engine::nextFrame;

namespace {

// Both ways of leaving the menu use this for the fade to black. It reads the setting at each call,
// so ResLoad must already exist.
float fadeSeconds() { return ResLoad::instance->GeneralConfigs->uiSettings.MenuLoadingScreenFadeDuration; }

// Returns 0 if `text` is not a number.
std::int32_t screenNumber(const std::string& text) {
  std::int32_t number = 0;
  const char* const end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, number);
  // The whole text must be a number that fits: "11" gives 11, while "11a", an empty text and an
  // overflowing number give 0. A negative number passes, so showRequestedScreen checks the range
  // itself.
  return result.ec == std::errc() && result.ptr == end ? number : 0;
}

// Returns the object of the character and, if there is one, that of its shadow.
std::vector<engine::Ref<engine::SceneObject>> withShadow(const engine::Transform& character) {
  std::vector<engine::Ref<engine::SceneObject>> objects = {&character.object()};
  // The shadow is an object of its own, so whoever keeps, hides, moves or destroys the character
  // must do the same to it.
  if (const auto brain = character.getComponent<MainCharacterController>(); brain && brain->Shadow)
    objects.push_back(brain->Shadow);
  return objects;
}

// `Gval::playerTransform` must not be null here. Both callers check the player and detach him from
// his parent first.
void keepPlayer() {
  for (const engine::Ref<engine::SceneObject> object : withShadow(*Gval::playerTransform))
    engine::keepAcrossScenes(object);
}

}  // namespace

// --- from the menu to a race

engine::RoutineHandle Main::LevelLoading_Start() {
  GUIPanels::instance->CloseGUIPanel(GUIPANEL::UiCanvas_Home);
  GUIPanels::instance->CloseAllGUIPanels(GUIPANEL::None, false);
  GUIPanels::instance->DestroyBackground();

  RuntimeStatistics& run = *RuntimeStatisticsValues;
  if (run.PlayMode() == PLAYMODE::multiplayer) {
    run.levelStartingSite = RaceModule::Instance()->Race().site;
    // A race without a site takes the first location of the asset, which therefore must not be
    // empty, because `at(0)` would throw.
    if (run.levelStartingSite == Site::None) run.levelStartingSite = ResLoad::instance->races->Locations.at(0).site;
  } else {
    // In -1 every bit is set, so the mask excludes no site and only the other conditions count.
    run.levelStartingSite = GetRandomStartingSite(-1);
  }
  // Only the first site continues from the scenery of the menu.
  const bool teleport = run.levelStartingSite != Site::Brinmoville_Streets;
  // This must be set before the routine starts, which reads it to choose how the character leaves
  // the menu.
  run.levelStartType = teleport ? LevelStartType::TeleportToTargetSite : LevelStartType::RotateCameraAndRunToTargetSite;
  if (!teleport && LightValueLerpBase::instance) LightValueLerpBase::instance->setEnabled(false);
  return startRoutine(LevelLoading_StartRoutine());
}

// Collects all sites that qualify and picks one at random. In multiplayer the Multiplayer flag
// alone is enough, whatever the mask and the unlocked sites are. For other runs, the site must
// pass the mask, be unlocked and have the BasicRun flag.
Site Main::GetRandomStartingSite(std::int32_t allowedSites) {
  const bool multiplayer = RuntimeStatisticsValues->PlayMode() == PLAYMODE::multiplayer;
  std::vector<Site> candidates;
  // Starts at 1 so that the value 0 is never a candidate.
  for (std::int32_t i = 1; i < engine::toInt(Site::COUNT); ++i) {
    const Site site = static_cast<Site>(i);
    const SiteGameModeFlags modes = ResLoad::instance->themeInfoAsset->info(site).SiteGameModes;
    const bool allowed = allowedSites == 0 || Tools::flagCheck(allowedSites, Tools::intToFlag(i));
    const bool forRuns = allowed && site != Site::Brinmoville_SpiderLair &&
                         DataHandler::instance->IsSiteUnlocked(site) &&
                         Tools::flagCheck(modes, SiteGameModeFlags::BasicRun);
    if (forRuns || (multiplayer && Tools::flagCheck(modes, SiteGameModeFlags::Multiplayer))) candidates.push_back(site);
  }
  // Besides giving a site for the start, this keeps the remainder below from dividing by zero.
  if (candidates.empty()) return Site::Brinmoville_Streets;
  // The remainder is a valid index: with 3 candidates, a random 8 gives 8 % 3 = 2, the last one.
  return candidates[RandomGenerator.next() % candidates.size()];
}

// Takes the character of the menu along to the level, where it is the runner.
engine::Routine Main::LevelLoading_StartRoutine() {
  constexpr float teleportSeconds = 0.4f;
  constexpr float lastLookSeconds = 0.2f;
  const engine::Ref<MenuCharController> menuCharacter = MainMenuCamera::instance->MenuCharacterController;
  if (menuCharacter) {
    menuCharacter->CancelEntranceAnims();
    // The scene may change while the character is still needed, so it must outlive the menu. In
    // return, this routine has to destroy it at the end. `Gval::playerTransform` is read only
    // after the template has finished loading.
    engine::keepAcrossScenes(&menuCharacter->object());
    while (menuCharacter->menuTemplateLoadHandle.isRunning()) co_await nextFrame;
  }
  EventHandlerBase::_instance->inputPressDelay = 0;

  const engine::Ref<engine::Animator> slots = menuCharacter ? menuCharacter->characterTeleportSlots : nullptr;
  const engine::Ref<engine::Transform> player = Gval::playerTransform;
  // For a new player the menu is covered by the black canvas, so the effects of the hero's departure would not be
  // visible.
  const engine::Ref<LoadingScreenBase> canvas = LoadingScreenBase::_instance;
  // False only if the canvas is visible and not in the middle of darkening. During a fade the menu
  // can still be seen, so the effects are still worth playing.
  const bool seen = !canvas || !canvas->LoadingScreenVisible() || canvas->darkenLerpEnabled;
  if (RuntimeStatisticsValues->levelStartType == LevelStartType::RotateCameraAndRunToTargetSite) {
    // With real time, the animations run on at their normal speed even if the time scale changes.
    if (slots)
      for (const engine::Ref<engine::Animator> animator :
          slots->object().getComponentsInChildren<engine::Animator>(true))
        animator->setUpdateMode(engine::AnimatorTime::Real);
    if (player) {
      // Once he has no parent, local values are world values, so this puts him at the origin of
      // the world at normal size.
      player->setParent({});
      player->setLocalPosition({});
      player->setLocalScale(engine::Vector3::one);
      keepPlayer();
    }
    // The scenery of the menu is not taken along. The black canvas hides the change to the track.
    if (LoadingScreenBase::_instance)
      LoadingScreenBase::_instance->LerpScreenDarkenTransparentToBlack(fadeSeconds(), false);
  } else {
    // `slots` comes from `menuCharacter`, so if it is set, the menu character exists too and needs
    // no check of its own.
    if (slots && seen && !RuntimeStatisticsValues->isLevelStartInstant) {
      // As a child of the slots he follows their animation while the effect plays.
      if (player) player->setParent(&slots->transform());
      slots->setTrigger("Play");
      menuCharacter->PlayMenuEffect(ResLoad::EffectTemplates::Effect_Teleport_Out, slots->transform().position());
      AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Character_Teleport_Out, false);
      co_await engine::realSeconds(teleportSeconds);
    }
    if (player) {
      // He must leave his parent before the menu character is destroyed below, because children
      // are destroyed with their parent.
      player->setParent({});
      keepPlayer();
    }
    // The matchmaking screen also stands in if there is no canvas to fade. Otherwise the fade
    // hides the change.
    if (RuntimeStatisticsValues->PlayMode() == PLAYMODE::multiplayer || !LoadingScreenBase::_instance)
      DoMatchmaking();
    else
      LoadingScreenBase::_instance->LerpScreenDarkenTransparentToBlack(fadeSeconds(), false);
  }
  // With the teleport effect, the player sees the menu for 0.4 + 0.2 = 0.6 seconds in all. If the
  // menu is covered, neither wait takes place.
  if (seen) co_await engine::realSeconds(lastLookSeconds);
  // Must run while the menu still exists, because it may read a value from the menu camera.
  MoveBrinmoBaseToLoadingScreenObjects();
  // The change of scene would not remove this object, since it was marked above to survive it.
  if (menuCharacter) engine::destroy(&menuCharacter->object());
}

// Moves no object, but sets `StartingLevelGenZPos`: to -5 for a teleport, otherwise to the depth
// that the menu camera holds, so that the track can continue from the menu's scenery.
void Main::MoveBrinmoBaseToLoadingScreenObjects() {
  constexpr float behindThePlayer = -5;
  const bool teleport = RuntimeStatisticsValues->levelStartType == LevelStartType::TeleportToTargetSite;
  StartingLevelGenZPos = teleport ? behindThePlayer : MainMenuCamera::instance->BrinmoBaseZDepth;
}

void Main::DoMatchmaking() { GUIPanels::instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_Matchmaking); }

// A multiplayer race gets neither the music nor the gameplay screen from here.
engine::RoutineHandle Main::LevelLoading_Done() {
  const bool multiplayer = RuntimeStatisticsValues->PlayMode() == PLAYMODE::multiplayer;
  if (DataHandler::instance->isMusicEnabled() && !multiplayer)
    AudioSystem::instance->playBackgroundMusic(BackgroundMusic::In_Game_Theme_1);
  CurveController::SetEditorEditModeKeyword(false);
  if (!multiplayer) GUIPanels::instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_GamePlay);
  return MainBase::LevelLoading_Done();
}

// Destroys the hero together with the old level, because he may be attached to a drone of that level. The new level
// creates its own hero.
void Main::LevelCleanup() {
  GUIPanels::instance->CloseAllGUIPanels(GUIPANEL::None, true);
  if (!LevelController::instance || !Gval::playerTransform) return;
  // As children of the level, they go when its object is destroyed. A hero marked by keepPlayer
  // would otherwise survive the change of scene.
  for (const engine::Ref<engine::SceneObject> object : withShadow(*Gval::playerTransform))
    object->transform().setParent(&LevelController::instance->transform());
}

// --- from a race to the menu

void Main::ClearRunValues() {
  // Goes first, so that the routines it ends cannot go on using the lane objects after their cache
  // is cleared.
  MainBase::ClearRunValues();
  LevelGenerationSeed = 0;
  ResLoad::instance->ClearLaneObjectCache();
}

// These routines have just been ended.
void Main::RunValueClearer_Done() {
  // Empties the handles, so that no later code takes an ended routine for one it can still
  // control.
  GameUtil::SlowMotionHandle = {};
  AudioSystem::instance->BGMusicHandle = {};
  AudioSystem::instance->LoopingSoundLoadHandle = {};
}

void Main::DisableSceneObjects() {
  MainBase::DisableSceneObjects();
  // The base class reaches only the root objects of the active scene. A hero kept across scenes
  // need not be among them, so he and his shadow are switched off here.
  if (LevelController::instance && LevelController::instance->MainCharacterController_)
    for (const auto object : withShadow(LevelController::instance->MainCharacterController_->transform()))
      object->setActive(false);
  engine::cancelAllTweens();
}

void Main::loadMenu(std::string arg, GAMESTATE overrideState) {
  // MainMenu means "no special request" and leaves an earlier requested state in place, whereas
  // the argument is replaced in each case. Both must be stored before the load starts, because
  // MenuLoading_Done reads them at its end.
  if (overrideState != GAMESTATE::MainMenu) OverrideGameStateOnMenuLoaded = overrideState;
  OverrideGameStateOnMenuLoadedArg = std::move(arg);
  loadMenu();
}

void Main::MenuLoading_LevelStands() {
  // The member is emptied before the routine is killed, so it never refers to the killed routine.
  if (LevelController::instance) std::exchange(LevelController::instance->InitializeRoutine, {}).kill();
}

// The text is the number of a GUIPANEL: screenNumber turns "11" into 11, and showRequestedScreen
// opens that screen instead of the home screen.
void Main::loadMenuMissionCompleted() { loadMenu("11", GAMESTATE::MenuWithoutHome); }

engine::RoutineHandle Main::MenuLoading_LoadingScreenActivated() {
  // The lobby would wait for a level that is no longer loading.
  if (const auto lobby = GUIPanels::instance->GetInstance(GUIPANEL::UiCanvas_Matchmaking))
    lobby->SetCloseAction(GUIPanel_CloseAction::Close);
  // Closes the screens, so the lobby's close action has to be set before this call.
  MainBase::MenuLoading_LoadingScreenActivated();
  DestroyCharacter();
  DestroyLoadingScreenObjects();
  ResLoad::instance->runtimeTextureAtlaser->DestroyAllAtlases();
  if (const auto screen = LoadingScreenBase::_instance; screen && screen->transparentLoadingScreenVisible)
    screen->SetTransparentLoadingScreenVisible(false, LoadingScreenReason::None);
  if (TutorialSystem::instance) TutorialSystem::instance->CancelAllTutorials();
  // Only at the start of the program, while Loading exists.
  if (Loading::instance) GUIPanels::instance->Preload(GUIPANEL::UiCanvas_Home);
  return {};
}

void Main::DestroyCharacter() {
  if (!Gval::playerTransform) return;
  for (const engine::Ref<engine::SceneObject> object : withShadow(*Gval::playerTransform)) engine::destroy(object);
  // Lets the null checks elsewhere see that there is no hero, and makes a second call harmless.
  Gval::playerTransform = {};
}

void Main::DestroyLoadingScreenObjects() {
  while (!LoadingScreenObjects.empty()) {
    const engine::Ref<engine::Transform> last = LoadingScreenObjects.back();
    // Each entry leaves the list before its object is destroyed, so the list never holds a
    // destroyed object. Entries that are already null are just dropped.
    LoadingScreenObjects.pop_back();
    if (last) engine::destroy(&last->object());
  }
}

engine::RoutineHandle Main::MenuLoading_Done() {
  // Create the ad listener now. If it were created only at the first press of a video button, no video would be loaded
  // yet.
  const engine::Ref<AdEventListenerBase> adverts = AdEventListener();
  if (ResLoad::instance->GeneralConfigs->IsForcedAdsEnabled()) adverts->LoadInterstitialAd();
  // The camera of the start gives way to those of the menu, but only if it is still the active
  // one.
  if (Loading::instance && ActiveCamera && &ActiveCamera->transform() == Loading::instance->MyMainCamera)
    ActiveCamera->setEnabled(false);
  CameraController::instance->EnableMenuCameras();
  if (DataHandler::instance->isMusicEnabled()) AudioSystem::instance->playBackgroundMusic(BackgroundMusic::Menu);
  // Must come before the screen is chosen, because showRequestedScreen shows the menu character
  // and may start a race at once.
  chooseAllowedCharacter();

  // A request counts once. Both values are reset before the call, so a new request made during it
  // is not overwritten, and the next return to the menu shows the home screen by default.
  const GUIPANEL screen = showRequestedScreen(std::exchange(OverrideGameStateOnMenuLoaded, GAMESTATE::MainMenu),
      std::exchange(OverrideGameStateOnMenuLoadedArg, {}));
  CurveController::Reset();
  return startRoutine(_WaitMainMenuToLoad(screen));
}

void Main::chooseAllowedCharacter() {
  DataHandler& data = *DataHandler::instance;
  // Cleared even if the flag below is off, so an old unlock cannot change the selection on a later
  // visit.
  const Character unlocked = std::exchange(UiCanvas_Home::characterUnlockedInPreviousMission, Character::None);
  if (unlocked != Character::None &&
      ResLoad::instance->GeneralConfigs->CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::SimplifiedUIFlow))
    data.setSelectedCharacter(unlocked);
  // Comes before the unlock check, so that the check tests the character that will really be used.
  data.setSelectedCharacter(ResLoad::instance->GetCharacterOriginalType(data.SelectedCharacter()));
  if (!data.IsCharacterUnlocked(data.SelectedCharacter())) data.setSelectedCharacter(Character::Mabbet);
}

// If the program was killed between a won final and its rewards, the next start shows the screen for these.
static void showHomeOrWhatIsOwed() {
  GUIPanels& screens = *GUIPanels::instance;
  // The prize goes first: if both a prize and trophies are waiting, only the reward screen opens
  // here.
  if (Loading::instance && UnclaimedWinnings::IsPrizeDue())
    screens.ShowGUIPanel(GUIPANEL::UiCanvas_RaceRewardScreen);
  else if (Loading::instance && UnclaimedWinnings::Trophies() > 0)
    screens.ShowGUIPanel(GUIPANEL::UiCanvas_VictoryRoad, PanelArgs{true});
  else
    screens.ShowGUIPanel(GUIPANEL::UiCanvas_Home);
}

// Returns the screen for which the menu must wait, or None.
GUIPANEL Main::showRequestedScreen(GAMESTATE state, const std::string& arg) {
  GUIPanels& screens = *GUIPanels::instance;
  const std::int32_t number = screenNumber(arg);
  // Accepts 1 to COUNT - 1. An empty or unreadable text gives 0 and so counts as no screen.
  const bool isScreen = number >= 1 && number < engine::toInt(GUIPANEL::COUNT);
  GUIPANEL screen = isScreen ? static_cast<GUIPANEL>(number) : GUIPANEL::None;

  if (state == GAMESTATE::Game) {
    // loadLevel refuses any state but the menu, so this is set before the press of the start
    // button is imitated. The character is shown first as well, because LevelLoading_StartRoutine
    // takes it along.
    SetGameState(GAMESTATE::MainMenu);
    MainMenuCamera::instance->ShowMenuCharacter(true, state);
    EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_StartGame, arg, &object());
    return GUIPANEL::None;
  }
  if (state == GAMESTATE::MenuWithoutHome) {
    // Leaves before ShowMenuCharacter, so neither a screen nor the character appears.
    if (arg.empty()) return GUIPANEL::None;
    if (!isScreen) Log::WriteError("Invalid override argument on menu loaded. Arg was: '" + arg + "'");
    // If the number is invalid, the home screen opens instead, but `screen` stays None and the
    // menu does not wait for it.
    screens.ShowGuiPanelAsync(isScreen ? screen : GUIPANEL::UiCanvas_Home);
  } else if (arg.empty()) {
    showHomeOrWhatIsOwed();
  } else if (isScreen) {
    screens.ShowGUIPanel(screen);
  } else {
    Log::WriteError("Invalid override argument on menu loaded. Arg was: " + arg);
  }
  MainMenuCamera::instance->ShowMenuCharacter(true, state);
  return screen;
}

engine::Routine Main::_WaitMainMenuToLoad(GUIPANEL showNextPanel) {
  // Checks once per frame until the requested screen is active and the background has loaded. For
  // None only the background counts. There is no time limit, so a screen passed here must become
  // active at some point.
  while ((showNextPanel != GUIPANEL::None && !GUIPanels::instance->isPanelActive(showNextPanel)) ||
         MainMenuCamera::instance->LoadingBackground)
    co_await nextFrame;
}
