/*
 * Pairs the start and the end of a hold on the race. begin hides the button and pauses the sound,
 * and end first checks what else still holds the race before it gives anything back. Time and
 * sound depend on the offer to continue and the tutorial, while the button has its own condition.
 */
#include "game/ui/race/RaceHold.hpp"

#include "game/framework/flow/Main.hpp"
#include "game/level/LevelController.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/race/UiCanvas_ContinueRun.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/tutorials/TutorialSystem.hpp"
#include "game/ui/widgets/FadingGroup.hpp"

void RaceHold::begin() {
  if (UIController::instance) UIController::instance->PauseButton->SetVisible(false);
  AudioSystem::instance->PauseLoopingEffect();
}

void RaceHold::end() {
  const GUIPanels& screens = *GUIPanels::instance;
  // While a menu loads or one of the two screens is open or loading, the hold goes on, so nothing
  // may return yet.
  if (Main::instance->menuIsLoading || screens.isPanelActiveOrLoading(GUIPANEL::UiCanvas_PauseMenu) ||
      screens.isPanelActiveOrLoading(GUIPANEL::UiCanvas_QuitRaceConfirmation))
    return;

  const engine::Ref<LevelController> level = LevelController::instance;
  const engine::Ref<MainCharacterController> player = level ? level->MainCharacterController_ : nullptr;
  // While the player's continue timer runs, time and sound stay stopped. Otherwise an offer that
  // is still open is told that its time is up.
  if (!player || !player->continueTimerRunning) {
    if (const auto offer = screens.GetInstance<UiCanvas_ContinueRun>()) offer->TimerWaited();
    if (!TutorialSystem::instance || !TutorialSystem::instance->HoldsTheRun()) Main::SetTimescale(1, true);
    AudioSystem::instance->unpauseLoopingEffect();
  }
  if (level && !level->RunEnding && screens.isPanelActive(GUIPANEL::UiCanvas_GamePlay))
    UIController::instance->PauseButton->SetVisible(true);
}
