/*
 * Stops game time while the menu is open and counts down before the race goes on. The close button
 * has two stages, told apart by continueClicked: the first press starts the countdown, and the
 * second, or the end of the countdown, closes the panel. Each frame also checks that time is still
 * stopped. Giving up ends the run instead of resuming it.
 */
#include "game/ui/race/UiCanvas_PauseMenu.hpp"

#include "engine/animation/ClipPlayer.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/race/RaceHold.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/gameplay/GameUtil.hpp"

COMPONENT(UiCanvas_PauseMenu, GUIPanel);
OPERATION(UiCanvas_PauseMenu, GiveUp_Clicked);
OPERATION(UiCanvas_PauseMenu, ResetPanel);

void UiCanvas_PauseMenu::init(const PanelArgs&, const LinkedLoads&) {
  Main::SetTimescale(0, true);
  MenuActive = true;
  likesWarning->setActive(Main::instance->RuntimeStatisticsValues->PlayMode() == PLAYMODE::multiplayer);
  // Matched by RaceHold::end in destroyed.
  RaceHold::begin();
}

void UiCanvas_PauseMenu::closeButton_Clicked() {
  if (isClosing()) return;
  const engine::Ref<LevelController> level = LevelController::instance;
  // Without a level, or when the run is already ending, there is nothing to count down to, so the
  // panel closes at once.
  if (continueClicked || !level || level->RunEnding) {
    Close();
    return;
  }
  countdown = ResumeCountdown(AutomaticContinueTime);
  showCountdown(true);
  showNumber();
  AudioSystem::instance->playEffectClip(AudioEffectClips::Click, false);
}

void UiCanvas_PauseMenu::ResetPanel() { showCountdown(false); }

void UiCanvas_PauseMenu::showCountdown(bool counting) {
  // This flag makes onFrame advance the countdown and makes the next press of the close button
  // close the panel.
  continueClicked = counting;
  PauseLayout->setActive(!counting);
  ContinueRunTimerText->object().setActive(counting);
  SkipTimerRect->setActive(counting);
}

void UiCanvas_PauseMenu::showNumber() {
  ContinueRunTimerText->setText(std::to_string(countdown.number()));
  ContinueRunTimerAnim->play();
}

void UiCanvas_PauseMenu::onFrame() {
  if (isClosing() || Main::instance->menuIsLoading) return;
  // Other code may have started time again while the menu is open. Unless slow motion is running,
  // time is stopped once more, and the countdown does not advance in that frame.
  if (engine::Time::timeScale() > 0 && !GameUtil::SlowMotionHandle.isRunning()) {
    Log::WriteError("Timescale was >0f while pause menu active " + std::to_string(engine::Time::timeScale()) +
                    " activePanels " + GUIPanels::instance->ActivePanelsDebug());
    Main::SetTimescale(0, true);
  } else if (continueClicked) {
    // The time scale is 0 here, so scaled frame time would never move the countdown.
    if (countdown.advance(engine::Time::unscaledFrameTime())) showNumber();
    // continueClicked is still set, so this call takes the closing branch.
    if (countdown.isOver()) closeButton_Clicked();
  }
}

void UiCanvas_PauseMenu::GiveUp_Clicked() {
  AudioSystem::instance->playEffectClip(AudioEffectClips::Click, false);
  // If the end of the run was already called, the menu just closes, so that RunEnded is not called
  // a second time.
  if (LevelController::instance->runEndedCalled) {
    Close();
    return;
  }
  LevelController::instance->RunEnded(Analytics::GAME_RESULT::give_up);
  EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_Menu);
}

void UiCanvas_PauseMenu::destroyed() {
  // The player may have opened another pause menu while this one was closing.
  MenuActive = GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_PauseMenu);
  RaceHold::end();
}
