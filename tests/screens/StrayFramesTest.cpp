// Pictures that flash up for a moment, mostly while one screen takes the place of another.

#include "engine/animation/Timeline.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/ui/tutorials/GuideHolder.hpp"
#include "tests/support/Film.hpp"
#include "tests/support/MenuWorld.hpp"
#include "tests/support/PlayedGame.hpp"

#include <gmock/gmock.h>

using enum GUIPANEL;

namespace {

// Plays the game with a Film running that collects stray pictures, and judges them when the object
// goes. It is made inside each test, not used as a fixture, so that a test can choose its tutorial
// state.
class FilmedGame : public PlayedGame {
public:
  explicit FilmedGame(Tutorial tutorial = PastTutorial)
      : PlayedGame(tutorial, {}, [](engine::ApplicationSettings& settings) {
          MenuWorld::prepare(settings);
          Film::prepare(settings);
        }) {}
  // Runs also when a failed assertion leaves the test early. The base is destroyed after this, so
  // the error log can still be read.
  ~FilmedGame() {
    EXPECT_THAT(film->strays, testing::IsEmpty());
    EXPECT_THAT(errors(), testing::IsEmpty());
  }

  // Runs frames until then without a look at them.
  template <class Condition> void skipUntil(Condition&& condition) {
    film->setEnabled(false);
    // Not a fatal assertion, which would return at once and leave the film switched off for the
    // rest of the test.
    EXPECT_TRUE(until(condition, 150));
    film->setEnabled(true);
  }
  // Waits for the screen, and until all of it stands.
  void look(GUIPANEL screen, float forSeconds = 1) {
    // A failure here leaves only look(), so the test itself goes on and lookAndPress() still tries
    // its press.
    ASSERT_TRUE(sees(screen)) << GUIPanels::instance->ActivePanelsDebug();
    seconds(forSeconds);
  }
  void lookAndPress(GUIPANEL screen, std::string_view control) {
    look(screen);
    press(control);
  }

private:
  // Initialised after the PlayedGame base, so filming starts on a game that has already been set
  // up.
  engine::Ref<Film> film = Film::start();
};

void answerTheQuestionsOfTheFirstStart(FilmedGame& game) {
  ASSERT_TRUE(game.until([] { return GameState::isSeen("Slider"); }));
  for (const char* const control : {"Slider", "Play", "Accept"}) game.press(control);
}

}  // namespace

TEST(StrayFrames, AreNotOnTheWayIntoTheFirstRace) {
  FilmedGame game;
  answerTheQuestionsOfTheFirstStart(game);
  game.lookAndPress(UiCanvas_Home, "Play");
  game.look(UiCanvas_Guides, 1.5f);  // up to the first card
  const auto guide = engine::Scenes::findByName("Guide_A_Basics")->getComponent<engine::TimelinePlayer>();
  // Skips the guide except its last 2 seconds, so that its end and the change to matchmaking are
  // on film.
  game.skipUntil([&] { return guide->time() > guide->duration() - 2; });
  game.look(UiCanvas_Matchmaking);
  game.skipUntil([] { return GameState::isOpen(UiCanvas_GamePlay); });
  ASSERT_TRUE(game.seesGo());
  game.seconds(1);
}

TEST(StrayFrames, AreNotInTheFirstRun) {
  FilmedGame game(PlayedGame::WithTutorial);
  answerTheQuestionsOfTheFirstStart(game);
  // With the tutorial on, the first questions lead straight into the run and its first card; the
  // swipe has to bring the next one.
  game.look(UiCanvas_Tutorial);
  game.swipe(SWIPETYPE::Up);
  game.look(UiCanvas_Tutorial);
  game.press("Pause");
  game.lookAndPress(UiCanvas_PauseMenu, "Give up");
  game.look(UiCanvas_Home);
}

TEST(StrayFrames, AreNotBetweenTheScreensAndLessonsOfTheMenu) {
  FilmedGame game;
  game.skipUntil([&] { return game.reachMenu(); });
  // Guides up to this one count as seen, so "Play" further down is expected to lead to the gadgets
  // and not to a guide.
  MainBase::UserDataInstance()->setInt(IntValues::FarthestGuide_Seen, engine::toInt(GUIDE::Guide_B_Advanced));
  game.press("Gear");
  game.lookAndPress(UiCanvas_Settings, "Close");
  for (const char* const tab : {"Skins", "Gadgets", "Events", "Shop"}) {
    game.press(tab);
    game.seconds(0.7f);
  }
  // Bag and lesson are put in place while another tab is open, so that the return to home shows
  // both for the first time.
  PlayerProgressModule::instance()->timedChest->value.Add("RUN_TRAINING_BAG_COMMON");
  TutorialPlayerProgressModule::Instance()->SetState(TutorialType::TrainingBag, TutorialState::Active);
  game.press("Home");

  game.lookAndPress(UiCanvas_Home, "Slot 0");
  game.seconds(0.5f);
  // The first press starts the bag's waiting time and this lets it pass at once; the second press
  // on the same slot then opens it.
  MenuWorld::pass(3600);
  game.press("Slot 0");
  // The rewards come one after another in this order, each waiting for a tap, so the list must
  // follow the order in which the game shows them.
  for (const GUIPANEL reward :
      {UiCanvas_GetChest, UiCanvas_GetCurrency, UiCanvas_GetStat, UiCanvas_GetGadget, UICanvas_GachaSummary})
    game.lookAndPress(reward, "Anywhere");
  game.look(UiCanvas_Home, 4);
  game.press("Play");
  game.lookAndPress(UiCanvas_GadgetSelect, "Upgrade");
  game.lookAndPress(UiCanvas_GadgetPopup, "Confirm");
  game.lookAndPress(UiCanvas_GadgetUpgraded, "Anywhere");
  game.lookAndPress(UiCanvas_GadgetSelect, "To the race");
  game.look(UiCanvas_Matchmaking);
}

TEST(StrayFrames, AreNotOnTheWayHomeFromARace) {
  FilmedGame game;
  game.skipUntil([&] { return game.startRace(); });
  RaceDirector::startAutopilot();
  game.skipUntil([] {
    // Set again at each check, so a change made by the run itself does not last. Filming resumes
    // once the run has ended, which puts the change to the result on film.
    RaceDirector::player()->GeneralSpeedModifier = 0.6f;  // too slow for the next round
    return LevelController::instance->runEndedCalled;
  });
  game.look(UiCanvas_RaceFinished, 2);
  // This button stands there only for a player who is out, so it depends on the slow run above.
  game.press("End run");
  game.look(UiCanvas_Home, 2);
}
