// The first quarter of an hour, by touches. In races the autopilot steers.

#include "engine/animation/Animator.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/ui/race/NameTag.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/LocalizationUIElement.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/ui/tutorials/GuideHolder.hpp"
#include "game/ui/tutorials/TutorialSystem.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/PlayedGame.hpp"

#include <gmock/gmock.h>

#include <set>

using enum GUIPANEL;
using testing::IsEmpty;

namespace {

float runnerZ() { return RaceDirector::player()->Position().z; }
bool tutorialIsDone() { return MainBase::UserDataInstance()->getIntFlag(IntValueFlag::TutorialDone); }
// The likes in the saved progress. Those of the race under way are in RaceModule and get here only
// when the race is over, so the tests compare the two.
std::int32_t savedLikes() { return PlayerProgressModule::instance()->resources->value.Likes(); }

bool heroIsIn(std::string_view state) {
  return Gval::playerTransform->getComponent<MainCharacterController>()->MyAnimator->currentState().isName(state);
}

// A failed ASSERT leaves only this function, not the test. Callers that must not go on after it
// wrap the call in ASSERT_NO_FATAL_FAILURE; the same goes for the other helpers here.
void answerTheAgeQuestion(PlayedGame& game) {
  ASSERT_TRUE(game.until([] { return engine::Scenes::findByName("Slider") != nullptr; }));
  game.press("Slider");
  game.press("Play");
  game.seconds(1);
  // The second question does not come in every case, so it is answered only if it is there.
  if (Main::instance->ageGate) game.press("Accept");
}

void expectFrozen(PlayedGame& game, float seconds) {
  // Gives the touch before it two frames to take effect. From then on the place must be exactly
  // equal, not just near, as a runner who stands still is not moved at all.
  game.frames(2);
  const float z = runnerZ();
  game.seconds(seconds);
  EXPECT_EQ(runnerZ(), z);
}

void expectRunning(PlayedGame& game) {
  ASSERT_TRUE(game.until([] { return engine::Time::timeScale() == 1; }, 5));
  // The time scale alone does not prove that the run goes on. After three frames the run clock
  // must also have advanced in the latest one.
  game.frames(3);
  EXPECT_GT(LevelController::instance->runDurationDeltaMicros, 0);
}

// Goes through the four hints in the order in which they are taught. At each the game must stand
// still until the right swipe comes, and neither wrong swipes nor the back key may close the hint.
void learnTheSwipes(PlayedGame& game) {
  for (const SWIPETYPE way : {SWIPETYPE::Up, SWIPETYPE::Down, SWIPETYPE::Left, SWIPETYPE::Right}) {
    SCOPED_TRACE(engine::nameOf(way));
    ASSERT_TRUE(game.sees(UiCanvas_Tutorial));
    EXPECT_TRUE(game.shows(UiCanvas_Tutorial, engine::nameOf(way)));
    const engine::Vector3 place = RaceDirector::player()->Position();
    game.swipe(way);  // too early
    // The hint has only just appeared, so even the right swipe must not count yet. The 0.6 s also
    // let that time pass, so that the same swipe is accepted further down.
    expectFrozen(game, 0.6f);
    game.picture("tutorial-" + engine::nameOf(way));
    for (const SWIPETYPE wrong : {SWIPETYPE::Left, SWIPETYPE::Up, SWIPETYPE::Down, SWIPETYPE::Right})
      if (wrong != way) game.swipe(wrong);
    game.pressBack();
    ASSERT_TRUE(game.isOpen(UiCanvas_Tutorial));
    // Compares the whole position, so a wrong swipe that moved him to another lane or into the air
    // would show too.
    EXPECT_LT((RaceDirector::player()->Position() - place).length(), 0.01f);
    game.swipe(way);
    ASSERT_FALSE(game.isOpen(UiCanvas_Tutorial));
    game.seconds(0.4f);
    game.picture("tutorial-" + engine::nameOf(way) + "-done");
  }
  // The flag is set some time after the last swipe, so it is awaited and not read at once.
  EXPECT_TRUE(game.until(tutorialIsDone, 10));
  EXPECT_FALSE(MainBase::UserDataInstance()->mustBeSaved()) << "a kill would bring the tutorial back";
  EXPECT_EQ(RuntimeStatisticsBase::Get(RUNTIMESTAT::Collisions), 0);
}

void giveUpFromThePause(PlayedGame& game) {
  game.press("Pause");
  game.press("Give up");
  ASSERT_TRUE(game.sees(UiCanvas_Home));
  // The pause had stopped the time; if that outlived the run, the menu would stand still.
  EXPECT_EQ(engine::Time::timeScale(), 1);
}

// Whatever the tuning says of this seed.
void runRound(PlayedGame& game, bool win, const std::string& name) {
  ASSERT_TRUE(game.seesGo());
  RaceDirector::startAutopilot();
  // Sets the speeds anew each time until() asks whether the run has ended. To win, the player gets
  // 1.2 and the others 0.6. To lose, the comparison turns round: the player gets 0.6 and the
  // others 1.2.
  const auto handicap = [&] {
    for (const auto runner : RaceRankingHandling::instance->characterControllers)
      runner->BasicRunner->GeneralSpeedModifier = runner->BasicRunner->IsPlayerController == win ? 1.2f : 0.6f;
    return LevelController::instance->runEndedCalled;
  };
  game.seconds(6);
  game.picture(name + "-race");
  // The speeds are first changed here, so the 6 seconds before the picture are run as tuned.
  ASSERT_TRUE(game.until(handicap, 150));
  game.seconds(0.8f);
  game.picture(name + "-finish");
  ASSERT_TRUE(engine::Scenes::findByName("Verdict")) << "within a second";
  EXPECT_EQ(engine::Scenes::findByName("Verdict")->getComponentInChildren<LocalizationUIElement>()->text(),
      Loc::getString(win ? Loc::ID::txt_made_it : Loc::ID::txt_out));
}

}  // namespace

TEST(NewPlayer, LearnsRacesThreeRoundsAndIsRemembered) {
  const TestFolder data;
  // The first session has a process of its own, so nothing of it remains in memory. Whatever the
  // second game below knows it must have read from the folder that both share.
  GameWorld::inAnotherProcess([&] {
    PlayedGame game(PlayedGame::WithTutorial, data.path);
    ASSERT_NO_FATAL_FAILURE(answerTheAgeQuestion(game));
    ASSERT_NO_FATAL_FAILURE(learnTheSwipes(game));
    game.seconds(1);
    game.picture("tutorial-end");
    ASSERT_NO_FATAL_FAILURE(giveUpFromThePause(game));

    game.press("Play");
    ASSERT_TRUE(game.sees(UiCanvas_Guides));
    // Waits for the guide to end by itself. The limit of 29 pictures, about 35 s, keeps the loop
    // from running forever if it does not.
    for (int shot = 1; game.isOpen(UiCanvas_Guides) && shot < 30; ++shot) {
      game.picture("guide-" + std::to_string(shot));
      game.seconds(1.2f);
    }
    for (const std::int32_t round : {1, 2, 3}) {
      const std::string name = "round-" + std::to_string(round);
      SCOPED_TRACE(name);
      ASSERT_TRUE(game.sees(UiCanvas_Matchmaking));
      // 8, 6 and 4 runners in the three rounds.
      const std::string runners = std::to_string(10 - 2 * round);
      // The lobby may close before the full count has been seen, so either of the two ends the
      // wait.
      EXPECT_TRUE(game.until([&] {
        return !game.isOpen(UiCanvas_Matchmaking) ||
               game.text(UiCanvas_Matchmaking, "Content/Bottom/Search/Count") == runners + "/" + runners;
      }));
      game.picture(name + "-lobby");
      ASSERT_TRUE(game.sees(UiCanvas_GamePlay));
      game.seconds(1.2f);
      game.picture(name + "-countdown");
      EXPECT_EQ(game.text(UiCanvas_GamePlay, "Content/Countdown/Number"), "3");
      // Before the start the hero is shown in the last place, which is the number of runners.
      EXPECT_EQ(game.text(UiCanvas_GamePlay, "Content/Race/Place/Number"), runners);

      std::set<std::string> names;
      for (const auto runner : RaceRankingHandling::instance->characterControllers)
        if (!runner->nameTag->_GetName().empty()) names.insert(runner->nameTag->_GetName());
      // All runners but one carry a name: 7, 5 and 3. As a set keeps equal names once, two
      // opponents of the same name would fail here.
      EXPECT_EQ(std::ssize(names), 9 - 2 * round);

      ASSERT_NO_FATAL_FAILURE(runRound(game, true, name));
      ASSERT_TRUE(game.sees(UiCanvas_RaceFinished));
      game.seconds(1.5f);
      game.picture(name + "-result");
      EXPECT_TRUE(game.until([] { return heroIsIn("Cheer"); }, 5));
      // Likes won in a round are not saved yet; they stay with the race until its prize is taken.
      EXPECT_EQ(savedLikes(), 0);
      if (round < 3) game.press("Next round");
    }
    RaceModule& race = *RaceModule::Instance();
    EXPECT_GT(race.likesCurrent, 0);
    // Raises the likes to what the first race requires, so that the prize can be claimed however
    // many this run has earned. The same number is kept for the comparison in the menu.
    const std::int32_t likes = race.likesCurrent = std::max(race.likesCurrent, race.GetRace(1).likesRequirement);
    game.press("Claim");
    game.press("Take prize");
    ASSERT_TRUE(game.sees(UiCanvas_VictoryRoad));
    game.press("Anywhere");
    ASSERT_TRUE(game.sees(UiCanvas_Home));
    game.seconds(1.5f);
    game.picture("home-likes");
    game.seconds(6);
    game.picture("home-afterwards");
    EXPECT_EQ(savedLikes(), likes);
    EXPECT_THAT(game.errors(), IsEmpty());
    // Ends the session in an orderly way and runs one more frame for it, before the process is
    // left and the folder is read again.
    game.application.quit();
    game.frames();
  });

  // Started with the tutorial again, yet it has to open in the menu, because the folder says that
  // the tutorial is done.
  PlayedGame game(PlayedGame::WithTutorial, data.path);
  ASSERT_TRUE(game.sees(UiCanvas_Home));
  game.seconds(2);
  ASSERT_TRUE(game.inMenu());
  EXPECT_EQ(RaceUnlocker::UnlockedRaceCount(), 2);
  EXPECT_EQ(MainBase::UserDataInstance()->getInt(IntValues::FarthestGuide_Seen), 1);
  EXPECT_EQ(EventHandlerBase::_instance->onlyAllowInputId, Quennet::Input::ID::Button_TimedChestClicked)
      << "the bag that was won waits with its lesson";
}

TEST(NewPlayer, IsNotKeptInTheDarkBeforeTheFirstRun) {
  for (const std::uint32_t seed : {1, 2})  // one for each site
    GameWorld::inAnotherProcess([seed] {
      PlayedGame game(PlayedGame::WithTutorial, {}, [seed](auto& settings) { settings.randomSeed = seed; });
      int blackFrames = 0;
      ASSERT_TRUE(game.until([&] {
        // Asked in each frame, since the question may appear at any moment and would otherwise
        // hold up the start.
        GameWorld::answerAgeGate();
        const auto canvas = LoadingScreenBase::_instance;
        // Adds 1 for each frame in which the loading screen covers everything and is not fading.
        // The canvas is tested first, as it need not exist in every frame.
        blackFrames += canvas && canvas->LoadingScreenVisible() && !canvas->darkenLerpEnabled;
        return game.isOpen(UiCanvas_Tutorial);
      }));
      EXPECT_LT(blackFrames, 48) << "only for as long as the level takes";
    });
}

TEST(NewPlayer, MayPauseAndGiveUpWhileTheTutorialWaits) {
  PlayedGame game(PlayedGame::WithTutorial);
  answerTheAgeQuestion(game);
  ASSERT_TRUE(game.sees(UiCanvas_Tutorial));
  game.press("Pause");
  ASSERT_TRUE(game.sees(UiCanvas_PauseMenu));
  game.seconds(1);
  game.picture("pause");
  EXPECT_FALSE(game.isSeen("Warning")) << "only a race has likes to lose";
  // This is the very swipe that the hint waits for. Made over the pause menu, it must not reach
  // the tutorial behind it.
  game.swipe(SWIPETYPE::Up);
  game.press("Continue");
  // Five seconds are enough for the pause to count down and close. After that only the hint still
  // holds the runner, and the swipe below must free him.
  expectFrozen(game, 5);
  EXPECT_FALSE(game.isOpen(UiCanvas_PauseMenu));
  ASSERT_TRUE(game.isOpen(UiCanvas_Tutorial));
  game.swipe(SWIPETYPE::Up);
  expectRunning(game);

  ASSERT_TRUE(game.sees(UiCanvas_Tutorial));
  ASSERT_NO_FATAL_FAILURE(giveUpFromThePause(game));
  // One of the four swipes had been learned, but giving up at the second hint must not count as
  // having finished.
  EXPECT_FALSE(tutorialIsDone());
  // The next free run teaches all of it again.
  EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_Menu_FreeRun);
  // Expects all four hints from the first on, so it would fail if the run took up the lesson where
  // it was left.
  learnTheSwipes(game);
  EXPECT_FALSE(TutorialSystem::instance);
  EXPECT_THAT(game.errors(), IsEmpty());
}

// Here the panel is closed without any swipe. The time and the control over the runner, both taken
// away for the hint, must come back all the same.
TEST(NewPlayer, RunsOnWhenTheHintIsClosedByOtherMeans) {
  PlayedGame game(PlayedGame::WithTutorial);
  answerTheAgeQuestion(game);
  ASSERT_TRUE(game.sees(UiCanvas_Tutorial));
  GUIPanels::instance->CloseGUIPanel(UiCanvas_Tutorial);
  expectRunning(game);
  EXPECT_TRUE(RaceDirector::player()->HasControl(CONTROLSTATE::InputControl));
}

TEST(NewPlayer, SkipsTheGuideFailsAndKeepsTheLikes) {
  PlayedGame game;
  ASSERT_TRUE(game.reachMenu());
  game.press("Play");
  game.pressBack();
  // After the guide is skipped the camera must stand at its place at once; a blend would be seen
  // as a flight from where the guide had left it.
  EXPECT_FALSE(CameraController::instance->cameraBrain->isBlending()) << "the guide's camera stood elsewhere";
  ASSERT_TRUE(game.sees(UiCanvas_Matchmaking, 2));
  ASSERT_NO_FATAL_FAILURE(runRound(game, false, "failed"));
  game.press("Results");
  ASSERT_TRUE(game.sees(UiCanvas_RaceResultScreen));
  game.seconds(1.6f);
  game.picture("arrivals");
  const auto& arrivals = RaceRankingHandling::instance->GetGoalReachedPlayers();
  // Rows are counted from 1 and the list from 0, so row 2 shows the second to arrive.
  EXPECT_EQ(game.text(UiCanvas_RaceResultScreen, "Content/Window/Row 2/Cell/Name"), arrivals.at(1).name);

  ASSERT_TRUE(game.sees(UiCanvas_RaceFinished));
  game.seconds(1.5f);
  game.picture("failed-result");
  EXPECT_TRUE(heroIsIn("Beaten"));
  ASSERT_FALSE(engine::Scenes::findByName("Next round"));
  // Read before the run is ended, because this is the number that the saved progress must show
  // afterwards. Unlike a race given up, a failed one keeps its likes.
  const std::int32_t likes = RaceModule::Instance()->likesCurrent;
  game.press("End run");
  ASSERT_TRUE(game.sees(UiCanvas_Home));
  game.seconds(0.5f);
  EXPECT_FALSE(heroIsIn("Beaten")) << "the next race is another chance";
  EXPECT_EQ(savedLikes(), likes);
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(NewPlayer, PausesThinksAgainAndGivesTheRaceUp) {
  PlayedGame game;
  ASSERT_TRUE(game.director.start({}));
  game.seconds(2.5f);
  game.pressBack();
  ASSERT_TRUE(game.sees(UiCanvas_PauseMenu));
  EXPECT_TRUE(game.isSeen("Warning"));
  // Noted under the pause and compared again during the countdown: the race clock must not move in
  // either.
  const std::string time = game.text(UiCanvas_GamePlay, "Content/Race/Timer/Text");
  expectFrozen(game, 2);
  game.pressBack();
  // The back key has closed the menu but the runner still waits. After 1.2 s the countdown shows
  // its second number.
  expectFrozen(game, 1.2f);
  game.picture("resume");
  EXPECT_EQ(game.text(UiCanvas_PauseMenu, "Content/Countdown"), "2");
  EXPECT_EQ(game.text(UiCanvas_GamePlay, "Content/Race/Timer/Text"), time);
  game.tap({270, 300});
  expectRunning(game);

  game.press("Quit race");
  ASSERT_TRUE(game.sees(UiCanvas_QuitRaceConfirmation));
  expectFrozen(game, 1);
  game.picture("quit-race");
  game.pressBack();
  // Declining the question resumes the race, and the pause button must be there again.
  expectRunning(game);
  EXPECT_TRUE(engine::Scenes::findByName("Pause"));

  // Gives him something to lose. Without it the saved likes would be 0 below even if giving up
  // kept them.
  RaceModule::Instance()->AddLikesCurrent(12);
  game.press("Quit race");
  game.press("Really give up");
  ASSERT_TRUE(game.sees(UiCanvas_Home));
  game.seconds(1);
  EXPECT_EQ(engine::Time::timeScale(), 1);
  EXPECT_FALSE(engine::Scenes::findByName("Pause"));
  EXPECT_EQ(savedLikes(), 0);
  EXPECT_EQ(RaceModule::Instance()->RaceRecordPlayerProgress->value.giveUpCount, 1);
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(NewPlayer, GivesUpBeforeTheStartAndBehindTheFinishLine) {
  PlayedGame game;
  ASSERT_TRUE(game.reachMenu());
  // Marks the guide as seen, so that Play leads to the race without it.
  MainBase::UserDataInstance()->setInt(IntValues::FarthestGuide_Seen, 1);
  for (const auto& [ask, confirm] : {std::pair{"Pause", "Give up"}, {"Quit race", "Really give up"}}) {
    game.press("Play");
    game.press(ask);
    // Makes sure that the press came early enough: the race must not have started when he gives
    // up.
    ASSERT_FALSE(LevelController::instance->updateMultiplayerController);
    game.press(confirm);
    ASSERT_TRUE(game.sees(UiCanvas_Home));
  }

  game.press("Play");
  ASSERT_NO_FATAL_FAILURE(runRound(game, true, "late"));
  game.pressBack();
  game.press("Give up");
  // Behind the finish line giving up leads to the result and not home, and the place he has won
  // still counts.
  ASSERT_TRUE(game.sees(UiCanvas_RaceFinished));
  EXPECT_TRUE(RaceModule::Instance()->IsQualify());
  EXPECT_THAT(game.errors(), IsEmpty());
}

// Each press falls into another moment: guide, lobby, countdown, race, pause, finish, loading, result.
TEST(NewPlayer, PressesTheBackKeyAtAnyMoment) {
  const char* const wanted = std::getenv("BACK_KEY_SEED");
  // The same seed gives the same presses, so a failure can be repeated. The variable chooses
  // another sequence; without it the seed is 1.
  engine::MersenneTwister chance(wanted ? static_cast<std::uint32_t>(std::atoi(wanted)) : 1);
  PlayedGame game;
  ASSERT_TRUE(game.reachMenu());
  game.press("Play");
  bool steered = false;
  // Presses on until the result is open and the game is back in the menu. The limit below turns a
  // screen that the key can never get past into a failure that names the open panels.
  for (int presses = 0; !game.isOpen(UiCanvas_RaceFinished) || !game.inMenu(); ++presses) {
    ASSERT_LT(presses, 3000) << GUIPanels::instance->ActivePanelsDebug();
    game.pressBackKey();
    // Waits 0 to 39 frames, so that a press may also follow the last one immediately.
    game.frames(static_cast<int>(chance.next() % 40));
    const engine::Ref<LevelController> level = LevelController::instance;
    // Starts the autopilot once, when the race is first seen running. The flag is exchanged only
    // after the other two conditions hold, so it is not used up in the lobby.
    if (level && level->updateMultiplayerController && !std::exchange(steered, true)) RaceDirector::startAutopilot();
  }
  // On the result the key may open the quit menu and close it again, so which of the two remains
  // after four presses is left open. One more press closes the menu if it is there, and then only
  // the result may be left.
  for (int i = 0; i < 4; ++i) {
    game.seconds(0.5f);
    game.pressBackKey();
  }
  game.seconds(1);
  if (game.isOpen(UiCanvas_QuitMenu)) game.pressBackKey();
  EXPECT_EQ(GUIPanels::instance->ActivePanelsDebug(), "UiCanvas_RaceFinished");
  EXPECT_EQ(engine::Time::timeScale(), 1);
  EXPECT_THAT(game.errors(), IsEmpty());
}
