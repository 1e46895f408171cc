// Defines what the back key does. It runs the action of the first row in `rules` that fits the game state and the
// number of open screens, and whose screen is open.

#include "game/framework/flow/Main.hpp"
#include "game/framework/input/InputHandlerBase.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"
#include "game/ui/tutorials/UiCanvas_Tutorial.hpp"

using Quennet::Input::ID;

namespace {

using Action = void (*)(GUIPanelBase& screen);

// Does the same as a press of the button that sends this event.
template <ID event> void send(GUIPanelBase&) { EventHandlerBase::_instance->DefaultBehaviour(event); }
void pressCloseButton(GUIPanelBase& screen) { screen.closeButton_Clicked(); }
void close(GUIPanelBase& screen) { screen.Close(); }
void nothing(GUIPanelBase&) {}

void pauseRace(GUIPanelBase&) {
  if (GUIPanelsBase::_instance->isPanelActiveOrLoading(GUIPANEL::UiCanvas_PauseMenu)) return;
  Main::SetTimescale(0, true);
  GUIPanelsBase::_instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_PauseMenu);
}

// The other kinds of tutorial wait for the swipe that they teach.
void closeTutorial(GUIPanelBase& screen) {
  using enum UiCanvas_Tutorial::TutorialType;
  const auto type = static_cast<UiCanvas_Tutorial&>(screen).tutorialType;
  if (type == CollectHammer || type == Stunt || type == CollectLetter) screen.Close();
}

void leaveSettings(GUIPanelBase&) {
  if (Main::instance->waitingAgeGate)
    Main::instance->CloseConsentScreen();
  else
    EventHandlerBase::_instance->DefaultBehaviour(ID::Event_OpenPanel, "1");
}

// For a screen that only the debug panel opens.
void backToDebugPanel(GUIPanelBase&) { GUIPanelsBase::_instance->ShowGuiPanelAsync(GUIPANEL::UICanvas_Debug); }

struct Rule {
  GAMESTATE state;
  std::int32_t fewestOpen, mostOpen;
  GUIPANEL screen;  // must be open
  Action action;
};

constexpr std::int32_t any = 1000;
constexpr GAMESTATE race = GAMESTATE::Game;
constexpr GAMESTATE menu = GAMESTATE::MainMenu;

// clang-format off
constexpr Rule rules[] = {
    {race, 0, any, GUIPANEL::UiCanvas_QuitRaceConfirmation,    close},
    {race, 2, 3,   GUIPANEL::UiCanvas_PauseMenu,               pressCloseButton},
    {race, 1, 1,   GUIPANEL::UiCanvas_GamePlay,                pauseRace},
    {race, 0, any, GUIPANEL::UiCanvas_GameOver,                send<ID::Button_RestartRunCloseClicked>},
    {race, 2, 2,   GUIPANEL::UiCanvas_ContinueRun,             send<ID::Button_ContinueRun_Close>},
    {race, 0, any, GUIPANEL::UiCanvas_Popup,                   send<ID::Button_ClosePopupClicked>},
    {race, 0, any, GUIPANEL::UiCanvas_OfferView,               close},
    {race, 0, any, GUIPANEL::UiCanvas_Tutorial,                closeTutorial},
    {race, 0, any, GUIPANEL::UiCanvas_MultiplayerRewardScreen, pressCloseButton},
    {race, 0, any, GUIPANEL::UiCanvas_MultiplayerPodiumScreen, pressCloseButton},

    {menu, 0, any, GUIPANEL::UICanvas_MenuTutorial,            nothing},
    {menu, 2, 2,   GUIPANEL::UICanvas_SpecialOffer,            close},
    {menu, 2, 2,   GUIPANEL::UiCanvas_OfferView,               close},
    {menu, 1, 1,   GUIPANEL::UiCanvas_Shop,                    pressCloseButton},
    {menu, 1, 1,   GUIPANEL::UiCanvas_Settings,                leaveSettings},
    {menu, 1, 1,   GUIPANEL::UICanvas_Debug,                   send<ID::Button_Settings>},
    {menu, 1, 1,   GUIPANEL::UiCanvas_MultiplayerLobby,        backToDebugPanel},
    {menu, 0, any, GUIPANEL::UiCanvas_Popup,                   send<ID::Button_ClosePopupClicked>},
    {menu, 0, any, GUIPANEL::UiCanvas_GameOver,                send<ID::Button_RestartRunCloseClicked>},
    {menu, 0, any, GUIPANEL::UiCanvas_RateMe,                  send<ID::Button_RateMeNo>},
    {menu, 0, any, GUIPANEL::UiCanvas_Guides,                  pressCloseButton},
    {menu, 0, any, GUIPANEL::UiCanvas_QuitMenu,                close},
    {menu, 0, any, GUIPANEL::UiCanvas_QuitRaceConfirmation,    close},
};
// clang-format on

void act(GAMESTATE state) {
  GUIPanelsBase& screens = *GUIPanelsBase::_instance;
  const std::int32_t open = screens.activePanelCount();
  for (const Rule& rule : rules) {
    if (rule.state != state || open < rule.fewestOpen || open > rule.mostOpen) continue;
    if (const engine::Ref<GUIPanelBase> screen = screens.GetInstance(rule.screen)) return rule.action(*screen);
  }
  if (state == menu) screens.ShowGUIPanel(GUIPANEL::UiCanvas_QuitMenu, PanelArgs{});
}

}  // namespace

void Main::HandleEscapeButton() {
  if (!CanHandleEscapeButtonNow()) return;
  act(gameState());
  ++InputHandlerBase::instance->inputUsedForFrame;  // other code must not handle this press, too
}
