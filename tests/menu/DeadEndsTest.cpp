// Roads on which the menu once had nothing left to press, or led where it must not.

#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "tests/support/PlayedGame.hpp"

#include <gmock/gmock.h>

using enum GUIPANEL;
using Quennet::Input::ID;

namespace {

// Neither behind the black canvas nor below another screen.
bool isSeen(PlayedGame& game, GUIPANEL screen) {
  // The age question is answered on each try, since it may come up during the wait and would hold
  // everything up. Being open is not enough: the screen must also be the latest panel.
  return game.until(
      [screen] {
        GameWorld::answerAgeGate();
        return PlayedGame::isOpen(screen) && !LoadingScreenBase::_instance->LoadingScreenVisible() &&
               GUIPanels::instance->GetLatestPanel()->panelType == screen;
      },
      20);
}

// A hidden parent hides the tabs as well, which activeInHierarchy takes into account.
bool tabsAreSeen() { return NavigationBar::instance->object().activeInHierarchy(); }

}  // namespace

// The first run of a new player would begin at once, behind the black canvas.
TEST(DeadEnds, TheMenuShowsWhenSomethingComesBeforeTheFirstRun) {
  // The three starts share one folder and must keep their order, as each relies on the progress
  // that the one before has left.
  const TestFolder data;
  const auto start = [&data](const std::function<void(PlayedGame&)>& play) {
    // The errors are checked inside the new process, where the game that logs them lives.
    GameWorld::inAnotherProcess([&] {
      PlayedGame game(PlayedGame::WithTutorial, data.path);
      play(game);
      EXPECT_THAT(game.errors(), testing::IsEmpty());
    });
  };
  start([](PlayedGame& game) {
    ASSERT_TRUE(isSeen(game, UiCanvas_Tutorial));
    game.press("Pause");
    game.press("Give up");
    ASSERT_TRUE(isSeen(game, UiCanvas_Home));
    UnclaimedWinnings::SetRace(20, true);  // as behind the line of a won final
    game.frames();
  });
  // The winnings left by the first start must come up before home, and are claimed on the way
  // there.
  start([](PlayedGame& game) {
    ASSERT_TRUE(isSeen(game, UiCanvas_RaceRewardScreen));
    game.press("Take prize");
    ASSERT_TRUE(isSeen(game, UiCanvas_VictoryRoad));
    game.press("Anywhere");
    ASSERT_TRUE(isSeen(game, UiCanvas_Home));
    game.seconds(1);
  });
  // With the prize taken, home comes first, and its lesson lets only the bag be pressed.
  start([](PlayedGame& game) {
    ASSERT_TRUE(isSeen(game, UiCanvas_Home));
    EXPECT_EQ(EventHandlerBase::_instance->onlyAllowInputId, ID::Button_TimedChestClicked) << "the bag has a lesson";
  });
}

TEST(DeadEnds, HomeComesWhenAGuideHasEndedBelowANotice) {
  PlayedGame game;
  ASSERT_TRUE(game.reachMenu());
  game.press("Play");
  ASSERT_TRUE(game.sees(UiCanvas_Guides));
  // The notice opens while the guide is still there, so the guide ends beneath it and home cannot
  // come to the top at once.
  GUIPanels::instance->ShowGUIPopupAsync(PopupType::UpdateAvailable, "Update", "There is one.", {});
  // Waiting for both makes sure that the guide is gone before the back key closes the notice.
  ASSERT_TRUE(game.until([] { return PlayedGame::isOpen(UiCanvas_Popup) && !PlayedGame::isOpen(UiCanvas_Guides); }));
  game.pressBack();
  ASSERT_TRUE(isSeen(game, UiCanvas_Home));
  EXPECT_TRUE(tabsAreSeen());
  // The guide has been seen by now, so the same button leads on to the matchmaking.
  game.press("Play");
  EXPECT_TRUE(game.sees(UiCanvas_Matchmaking));
}

TEST(DeadEnds, NoFingerIsQuickEnoughForALockedRace) {
  PlayedGame game;
  ASSERT_TRUE(game.reachMenu());
  game.seconds(1);
  // Each touch gets a frame of its own, so the game sees the four steps one after another. The
  // control is looked up anew each time, as it stands at that moment.
  const auto touch = [&](engine::TouchPhase phase, std::string_view control, int finger) {
    const engine::Vector2 place = engine::Scenes::findByName(control)->transform().position().xy();
    game.application.plantTouch({phase, place, finger});
    game.frames();
  };
  // The first finger holds Play while the second changes the race, and only then lets go. The
  // release must not start the race that is now chosen.
  touch(engine::TouchPhase::Began, "Play", 0);
  touch(engine::TouchPhase::Began, "Previous", 1);
  touch(engine::TouchPhase::Ended, "Previous", 1);
  touch(engine::TouchPhase::Ended, "Play", 0);
  game.seconds(1);
  // Going back from the first race leads round to the last, which proves that the second finger
  // was heard.
  EXPECT_EQ(RaceModule::Instance()->RaceIndex(), RaceModule::Instance()->RacesCount() - 1);
  EXPECT_TRUE(isSeen(game, UiCanvas_Home));
}

TEST(DeadEnds, ARaceWithoutALocationHasTheUsualScenery) {
  PlayedGame game;
  ASSERT_TRUE(game.reachMenu());
  // Emptied before the run starts, since the run has to find its scenery without it.
  ResLoad::instance->races->Locations.at(0).races.at(0).location.clear();
  ASSERT_TRUE(game.startFreeRun());
  EXPECT_TRUE(game.director.goHome());
}
