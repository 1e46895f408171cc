// The functions of MainBase that change scenes. Every change goes through the scene "LoadingScreen", so that the
// objects of the old scene are destroyed before the next scene is loaded.

#include "engine/app/Application.hpp"
#include "engine/content/UnusedAssets.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/LoadingBase.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/flow/StallTimer.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/menus/LoadMainMenuSkip.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

using engine::nextFrame;

namespace Quennet::Base {

namespace {

const char* trueOrFalse(bool value) { return value ? "True" : "False"; }

float fadeSeconds() { return ResLoadBase::_instance->GeneralConfigs->uiSettings.MenuLoadingScreenFadeDuration; }

// Prevents that a press in this frame reaches the screens that are about to close.
void blockInput() {
  // Either object can be absent in the present scene, so both are checked.
  if (GUIPanelsBase::_instance) GUIPanelsBase::_instance->SetGraphicsRaycaster(false, GUIPANEL::None, false);
  if (EventHandlerBase::_instance) EventHandlerBase::_instance->BlockFrameEvents();
}

}  // namespace

// --- loading one scene

bool MainBase::ReadyToActivateScene() {
  // LoadScene holds back the new scene until this is true, so a fade or a cleanup of run values is
  // not cut off by the change. Without a loading screen there is no fade to wait for.
  const bool fading = LoadingScreenBase::_instance && LoadingScreenBase::_instance->darkenLerpEnabled;
  return !fading && !(instance && instance->runValueCleanOngoing);
}

// Loads the scene in the background and switches to it only when the screen is ready. The name is
// taken by value because the routine outlives the call and would otherwise refer to a destroyed
// string.
engine::Routine MainBase::LoadScene(std::string scene, bool clearRunValues) {
  StallTimer blocked(10);
  // Other asset loads must finish first. The two counts serve only the message.
  for (std::int32_t listed = 0, running = 0; !ResLoadBase::asyncLoadQueue->AllDone(listed, running);) {
    if (blocked.passes())
      Log::WriteError("LoadScene '" + scene + "' blocked by asset loads. listLoadsCount " + std::to_string(listed) +
                      " ongoingCount " + std::to_string(running));
    co_await nextFrame;
  }

  engine::SceneLoad load = ResLoadBase::LoadBundledSceneAsync(scene);
  // A new timer, so the wait for assets does not count. Both loops below share it, and thus a
  // stall is reported once per scene at most.
  StallTimer stuck(10);
  const auto checkStall = [&] {
    if (!stuck.passes()) return;
    Log::WriteError("Scene load stuck '" + scene + "' progress " + std::to_string(load.progress()) +
                    " readyToActivate " + trueOrFalse(ReadyToActivateScene()));
    instance->ShowTakingLonger(true);
  };
  co_await nextFrame;
  ResLoadBase::_instance->ClearCaches();
  // The scene stays inactive until allowActivation, so 0.9 and not 1 is the mark for being loaded.
  while (load.progress() < 0.9f || !ReadyToActivateScene()) {
    checkStall();
    co_await nextFrame;
  }
  // The fade is over by now and the old scene still exists, so its objects can be disabled before
  // the new scene replaces it.
  if (clearRunValues) {
    instance->ClearRunValues();
    instance->DisableSceneObjects();
    co_await nextFrame;
  }
  load.allowActivation();
  while (!load.done()) {
    checkStall();
    co_await nextFrame;
  }
  // Takes the notice away only if checkStall has shown it.
  if (stuck.passed()) instance->ShowTakingLonger(false);
}

// --- from the menu to a race

void MainBase::loadLevel() {
  if (gameState() != GAMESTATE::MainMenu) {
    Log::WriteError("Bad GameState to enter level " + Tools::numberAndName(gameState()));
    return;
  }
  // Set at once and not in the routine, so that a second call fails the check above and cannot
  // start another load.
  SetGameState(GAMESTATE::LoadingScreen);
  blockInput();
  startRoutine(LevelLoading());
}

void MainBase::ReloadLevel() {
  SetGameState(GAMESTATE::LoadingScreen);
  blockInput();
  // MenuLoading waits for this handle before it loads the menu.
  levelLoad = startRoutine(LevelReloading());
}

// Waits for the menu, then starts the real load as a routine of its own. Only that one is stored
// in levelLoad: MenuLoading waits for levelLoad, so if this wait were part of it, the two could
// wait for each other forever.
engine::Routine MainBase::LevelLoading() {
  for (StallTimer stuck(10); menuIsLoading;) {
    if (stuck.passes()) Log::WriteError("menuIsLoading stuck?");
    co_await nextFrame;
  }
  levelLoad = startRoutine(LevelEntering());
}

engine::Routine MainBase::LevelEntering() {
  co_await nextFrame;
  Log::SetCustomMetaData();
  co_await LevelLoading_Start();
  // Saves what the counters still hold and lets the new run begin at 0. LevelReloading does not
  // pass through here.
  RuntimeStatisticsBaseValues->SaveAndClearRuntimeStatistics(true, false);
  co_await LevelSceneLoading();
}

engine::Routine MainBase::LevelReloading() {
  LevelCleanup();
  co_await LevelSceneLoading();
}

engine::Routine MainBase::LevelSceneLoading() {
  co_await LoadScene("LoadingScreen", false);
  // The loading scene has replaced the old one, so templates and assets that only the old scene
  // used can go before the level needs the memory.
  ResLoadBase::_instance->ForgetTemplates();
  engine::unloadUnusedAssets(engine::Unloading::Stale);
  DataHandlerBase::_instance->savePlayerData({.asyncSave = true});
  co_await nextFrame;
  co_await LoadScene("Level", false);
  if (!quitting) co_await LevelLoading_Done();
}

engine::RoutineHandle MainBase::LevelLoading_Start() {
  if (GUIPanelsBase::_instance) GUIPanelsBase::_instance->CloseAllGUIPanels(GUIPANEL::None, false);
  // An empty handle: the caller has nothing to wait for.
  return {};
}

engine::RoutineHandle MainBase::LevelLoading_Done() { return {}; }

// --- from a race to the menu

void MainBase::loadMenu() {
  if (menuIsLoading)
    Log::WriteError("already loading menu True");
  else if (gameState() == GAMESTATE::MainMenu)
    Log::WriteDebug("GameState already MainMenu");  // happens on the way home from the victory road
  // Set before the routine starts, because LevelLoading waits on it. MenuLoading clears it as its
  // last step.
  menuIsLoading = true;
  blockInput();
  startRoutine(MenuLoading(true));
}

// There are two ways through this. From a race, the screen turns black, the loading scene replaces
// the level, and then the menu is loaded. At the start of the application, LoadingBase exists: its
// title picture covers the screen, the loading scene is skipped together with `clearRunValues`,
// and the fade to black follows only when the menu is complete.
engine::Routine MainBase::MenuLoading(bool clearRunValues) {
  co_await levelLoad;  // if two scenes were loaded at once, parts of both would remain
  MenuLoading_LevelStands();
  const engine::Ref<LoadingScreenBase> loadingScreen = LoadingScreenBase::_instance;
  const auto fadeToBlack = [&] {
    if (loadingScreen) loadingScreen->LerpScreenDarkenTransparentToBlack(fadeSeconds(), false);
  };

  if (!LoadingBase::_instance) fadeToBlack();
  Log::SetCustomMetaData();
  if (MenuLoading_UseLoadingScreenScene()) {
    SetGameState(GAMESTATE::LoadingScreen);
    // The fade started above runs during this load; LoadScene waits for its end before it changes
    // the scene.
    co_await LoadScene("LoadingScreen", clearRunValues);
  }
  co_await MenuLoading_LoadingScreenActivated();
  co_await nextFrame;
  co_await LoadScene("MainMenu", false);
  // From here on loadLevel accepts a call, although screens may still be loading. LevelLoading
  // therefore waits for menuIsLoading.
  SetGameState(GAMESTATE::MainMenu);
  LoadMainMenuSkip::FinishedState(LoadMainMenuSkip::LoadState::main);
  co_await MenuLoading_Done();
  // A time scale left over from the race must not slow down or stop the menu.
  engine::Time::setTimeScale(1);

  const auto screensLoading = [] { return GUIPanelsBase::_instance->loadingPanelsCount(); };
  const auto jobsDone = [] { return ResLoadBase::_instance->myJobQueue.AllDone(); };
  // The scene alone is not enough: its screens and queued jobs must be finished before the black
  // canvas is lifted.
  for (StallTimer stuck(10); screensLoading() > 0 || !jobsDone();) {
    if (stuck.passes())
      Log::WriteError("Jobs or panel load taking long. loadingPanelsCount " + std::to_string(screensLoading()) +
                      " jobs done " + trueOrFalse(jobsDone()));
    co_await nextFrame;
  }
  // At the start, the title picture covers the menu until now.
  if (LoadingBase::_instance) {
    fadeToBlack();
    // The title picture goes only when the screen is fully black, so its removal is not seen.
    co_await engine::until(ReadyToActivateScene);
    LoadingBase::_instance->DestroyLoadingCanvas();
  }
  // For a new player the first run follows directly after the menu was loaded. That run removes the black canvas.
  const bool firstRunFollows = LoadingBase::_instance && !UserDataInstance()->getIntFlag(IntValueFlag::TutorialDone);
  if (!firstRunFollows) LiftLoadingScreen();
  menuIsLoading = false;
}

// Does nothing if no black canvas is visible, so it can be called without knowing the state of the
// fade.
void MainBase::LiftLoadingScreen() {
  const engine::Ref<LoadingScreenBase> loadingScreen = LoadingScreenBase::_instance;
  if (!loadingScreen || !loadingScreen->LoadingScreenVisible()) return;
  loadingScreen->LerpScreenDarkenBlackToTransparent(fadeSeconds(), true);
  float& delay = EventHandlerBase::_instance->inputPressDelay;
  // A longer delay is kept: with a fade of 0.3 seconds, 0 becomes 0.3 and 0.5 stays.
  delay = std::max(delay, fadeSeconds());  // nobody presses a button that is still dark
}

bool MainBase::MenuLoading_UseLoadingScreenScene() { return !LoadingBase::_instance; }

engine::RoutineHandle MainBase::MenuLoading_LoadingScreenActivated() {
  if (GUIPanelsBase::_instance) GUIPanelsBase::_instance->CloseAllGUIPanels(GUIPANEL::None, true);
  return {};
}

engine::RoutineHandle MainBase::MenuLoading_Done() { return {}; }

}  // namespace Quennet::Base
