/*
 * Picks the step after a finished run from the play mode and the multiplayer result, then either
 * opens a panel or loads the next round.
 */
#include "game/runner/character/RunEndScreens.hpp"

#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/screens/LoadingScreen.hpp"

namespace RunEndScreens {

GUIPANEL ShowNext() {
  RuntimeStatistics& run = *Main::instance->RuntimeStatisticsValues;
  GUIPANEL next = GUIPANEL::UiCanvas_GameOver;
  if (run.PlayMode() == PLAYMODE::multiplayer) {
    LevelController::instance->multiplayerController->RunEnded();
    // The order decides: in the last qualifier the podium is shown, even if `multiplayerQualified`
    // is set.
    next = run.IsLastQualifier()      ? GUIPANEL::UiCanvas_MultiplayerPodiumScreen
           : run.multiplayerQualified ? GUIPANEL::None
                                      : GUIPANEL::UiCanvas_MultiplayerRewardScreen;
  }

  if (next == GUIPANEL::None) {
    LoadingScreen::instance->AddLerpScreenDarkenToTransparentSkips(1);
    run.ClearCurrentMultiplayerStatistics(false);
    // Raised before `loadMenu`, so that the next round is loaded with the new index.
    ++run.multiplayerLocationIndex;
    Main::instance->loadMenu(std::to_string(engine::toInt(PLAYMODE::multiplayer)), GAMESTATE::Game);
  } else {
    // The game over panel opens without this music; the podium and reward screens both get it.
    if (next != GUIPANEL::UiCanvas_GameOver) PlayWinMusic();
    GUIPanels::instance->ShowGuiPanelAsync(next);
  }
  UIController::instance->HideResources();
  return next;
}

void PlayWinMusic(float fadeTime) { AudioSystem::instance->playBackgroundMusic(BackgroundMusic::Win_Loop, fadeTime); }

}  // namespace RunEndScreens
