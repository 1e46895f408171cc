#include "game/ui/race/UiCanvas_PauseMenu.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/time/Tween.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/level/LevelController.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/screens/GUIPanels.hpp"

#include <cmath>
#include <utility>

COMPONENT(UiCanvas_PauseMenu, GUIPanel);
OPERATION(UiCanvas_PauseMenu, GiveUp_Clicked);

void UiCanvas_PauseMenu::init(const PanelArgs&, const LinkedLoads&) {
  if (UIController::instance) UIController::instance->PauseButton->setActive(false);
  Main::SetTimescale(0, true);
  MenuActive = true;
}

void UiCanvas_PauseMenu::closeButton_Clicked() {
  if (isClosing()) return;
  const engine::Ref<LevelController> level = LevelController::instance;
  if (continueClicked || !level || level->RunEnding) {
    Close();
    return;
  }
  continueClicked = true;
  continueRunTimer = AutomaticContinueTime;
  PauseLayout->setActive(false);
  ContinueRunTimerText->object().setActive(true);
  SkipTimerRect->setActive(true);
  AudioSystem::instance->playEffectClip(AudioEffectClips::Click, false);
}

void UiCanvas_PauseMenu::onFrame() {
  if (!continueClicked || isClosing()) return;
  continueRunTimer -= engine::Time::unscaledFrameTime();
  if (continueRunTimer > 0)
    countDown();
  else
    closeButton_Clicked();
}

void UiCanvas_PauseMenu::countDown() {
  const auto number = static_cast<std::int32_t>(std::ceil(continueRunTimer));
  if (std::exchange(ceiledContinueTimer, number) == number) return;
  ContinueRunTimerText->setText(std::to_string(number));
  engine::Transform& text = ContinueRunTimerText->transform();
  text.setLocalScale({1.6f, 1.6f, 1});
  engine::scaleTo(&text, engine::Vector3::one, 0.3f, {.ease = engine::Ease::OutBack, .unscaled = true});
}

void UiCanvas_PauseMenu::GiveUp_Clicked() {
  AudioSystem::instance->playEffectClip(AudioEffectClips::Click, false);
  if (LevelController::instance->runEndedCalled) {
    Close();
    return;
  }
  LevelController::instance->RunEnded(Analytics::GAME_RESULT::give_up);
  EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_Menu);
}

void UiCanvas_PauseMenu::destroyed() {
  const GUIPanels& screens = *GUIPanels::instance;
  if (screens.isPanelActiveOrLoading(GUIPANEL::UiCanvas_PauseMenu)) return;  // the player has paused again meanwhile
  MenuActive = false;
  if (Main::instance->menuIsLoading) return;
  Main::SetTimescale(1, true);
  if (screens.isPanelActive(GUIPANEL::UiCanvas_GamePlay) && !LevelController::instance->RunEnding)
    UIController::instance->PauseButton->setActive(true);
}
