// How the main behaviour moves between the scenes.

#include "engine/scene/Scenes.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/Log.hpp"
#include "game/framework/MainBase.hpp"
#include "game/ui/EventHandlerBase.hpp"
#include "game/ui/GUIPanelsBase.hpp"

using engine::nextFrame;
using engine::until;

namespace Quennet::Base {

namespace {

// No press of this frame reaches the screens that are about to go.
void blockInput() {
  if (GUIPanelsBase::_instance) GUIPanelsBase::_instance->SetGraphicsRaycaster(false, GUIPANEL::None, false);
  if (EventHandlerBase::_instance) EventHandlerBase::_instance->eventHandledThisFrame = 255;
}

}  // namespace

// LoadScene holds back a loaded scene until the clean-up of the run values has ended. Without an
// instance there is nothing to wait for.
bool MainBase::ReadyToActivateScene() { return !instance || !instance->runValueCleanOngoing; }

engine::Routine MainBase::LoadScene(std::string scene, bool clearRunValues) {
  engine::SceneLoad load = engine::Scenes::loadAsync("Assets/Project_Assets/BundleScenes/" + scene + ".scene");
  co_await nextFrame;
  while (load.progress() < 0.9f || !ReadyToActivateScene()) co_await nextFrame;
  // The old scene is cleared only when the new one is ready to take over. The extra frame lies
  // between disabling the old objects and the activation.
  if (clearRunValues) {
    instance->ClearRunValues();
    instance->DisableSceneObjects();
    co_await nextFrame;
  }
  load.allowActivation();
  while (!load.done()) co_await nextFrame;
}

// --- into the race

void MainBase::loadLevel() {
  // The state changes before the routine starts, so a second call finds LoadingScreen instead of
  // MainMenu and is refused.
  if (gameState() != GAMESTATE::MainMenu) {
    Log::WriteError("Bad GameState to enter level " + std::to_string(engine::toInt(gameState())) + " " +
                    engine::nameOf(gameState()));
    return;
  }
  SetGameState(GAMESTATE::LoadingScreen);
  blockInput();
  startRoutine(LevelLoading());
}

// Unlike loadLevel this accepts any state. It skips LevelLoading_Start and the saving of the
// statistics, and cleans up the running level instead.
void MainBase::ReloadLevel() {
  SetGameState(GAMESTATE::LoadingScreen);
  blockInput();
  startRoutine(LevelReloading());
}

// MenuLoading sets the MainMenu state before it has finished, so loadLevel can be accepted while
// the menu is still loading. The wait for menuIsLoading keeps the two routines from loading scenes
// at the same time.
engine::Routine MainBase::LevelLoading() {
  while (menuIsLoading) co_await nextFrame;
  co_await nextFrame;
  co_await LevelLoading_Start();
  RuntimeStatisticsBaseValues->SaveAndClearRuntimeStatistics(true, false);
  co_await LevelSceneLoading();
}

engine::Routine MainBase::LevelReloading() {
  LevelCleanup();
  co_await LevelSceneLoading();
}

// The loading screen is active before the level starts to load, also when a level is replaced by
// itself.
engine::Routine MainBase::LevelSceneLoading() {
  co_await LoadScene("LoadingScreen", false);
  co_await LoadScene("Level", false);
  if (!quitting) co_await LevelLoading_Done();
}

engine::RoutineHandle MainBase::LevelLoading_Start() {
  if (GUIPanelsBase::_instance) GUIPanelsBase::_instance->CloseAllGUIPanels(GUIPANEL::None, false);
  return {};
}

engine::RoutineHandle MainBase::LevelLoading_Done() { return {}; }

// --- into the menu

void MainBase::loadMenu() {
  if (menuIsLoading)
    Log::WriteError("already loading menu True");
  else if (gameState() == GAMESTATE::MainMenu)
    Log::WriteError("GameState already MainMenu");
  // Set before the routine starts, so that LevelLoading waits from this moment on.
  menuIsLoading = true;
  blockInput();
  startRoutine(MenuLoading(true));
}

engine::Routine MainBase::MenuLoading(bool clearRunValues) {
  if (MenuLoading_UseLoadingScreenScene()) {
    SetGameState(GAMESTATE::LoadingScreen);
    co_await LoadScene("LoadingScreen", clearRunValues);
  }
  co_await MenuLoading_LoadingScreenActivated();
  co_await nextFrame;
  co_await LoadScene("MainMenu", false);
  SetGameState(GAMESTATE::MainMenu);
  co_await MenuLoading_Done();
  // A pause or slow motion from the race must not carry over into the menu. The flag falls last,
  // because it releases a waiting LevelLoading.
  engine::Time::setTimeScale(1);
  menuIsLoading = false;
}

bool MainBase::MenuLoading_UseLoadingScreenScene() { return true; }

engine::RoutineHandle MainBase::MenuLoading_LoadingScreenActivated() {
  if (GUIPanelsBase::_instance) GUIPanelsBase::_instance->CloseAllGUIPanels(GUIPANEL::None, true);
  return {};
}

engine::RoutineHandle MainBase::MenuLoading_Done() { return {}; }

}  // namespace Quennet::Base
