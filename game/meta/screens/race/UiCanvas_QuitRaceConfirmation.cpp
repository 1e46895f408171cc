/*
 * Holds the race while the player decides whether to give it up, and carries out that decision.
 * init begins the hold and destroyed ends it, so the two must stay paired. QuitRun is static and
 * uses no state of the dialog; it works on the shared race and menu objects.
 */
#include "game/meta/screens/race/UiCanvas_QuitRaceConfirmation.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/race/RaceHold.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/text/NumberText.hpp"

COMPONENT(UiCanvas_QuitRaceConfirmation, GUIPanel);

void UiCanvas_QuitRaceConfirmation::init(const PanelArgs&, const LinkedLoads&) {
  RaceModule& race = *RaceModule::Instance();
  if (LevelController::instance) race.SetEndReason("give up");
  likesCount->setText(NumberText::grouped(race.likesCurrent));
  RaceHold::begin();
}

void UiCanvas_QuitRaceConfirmation::destroyed() { RaceHold::end(); }

void UiCanvas_QuitRaceConfirmation::QuitRun() {
  Main& main = *Main::instance;
  if (main.menuIsLoading) return;  // a second press while the level fades out
  RaceModule& race = *RaceModule::Instance();
  ++race.RaceRecordPlayerProgress->value.giveUpCount;
  race.RaceRecordPlayerProgress->Save();
  // Stays ahead of Flush: the event is created without arguments, so it has to draw on shared
  // state as it stands at this point.
  Analytics::Instance->TrackGameRaceCompleted(GameRaceCompletedEvent::Create());
  race.Flush();

  // From a level the menu has to be loaded; otherwise opening the home panel is enough.
  if (main.gameState() == GAMESTATE::Game) {
    main.RuntimeStatisticsValues->multiplayerStartedFromPanel = GUIPANEL::UiCanvas_Home;
    main.loadMenu("", GAMESTATE::MainMenu);
  } else {
    GUIPanels::instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_Home);
  }
}
