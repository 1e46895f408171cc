/*
 * Checks the main object of the game through TestMain: its frame clock, error dialog, ignored
 * pauses, back key, adverts, slow jobs and error reports. The fixture builds a world and a fresh
 * main object for each test, and frame() runs one engine frame of a chosen length. Much of the
 * state is static in MainBase, Time and Log, so tests set the parts they depend on before they
 * measure.
 */
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/input/InputHandler.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/events/EventHandler.hpp"
#include "tests/framework/TestSettings.hpp"
#include "tests/support/TestMain.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

COMPONENT(TestData, DataHandlerBase);
COMPONENT(TestSettings, Settings);

// Must stay a function of its own, outside the anonymous namespace, because a test looks for its
// plain name at the top of the stack trace. Inlining would remove it from there.
__attribute__((noinline)) int countBricks() {
  Log::WriteError("no bricks");
  return 0;
}

namespace {

using engine::Time;
using testing::ElementsAre;

class MainBaseTest : public testing::Test {
protected:
  MainBaseTest() {
    // The flag is static, so it is cleared before the new main object is made.
    MainBase::quitting = false;
    main = TestMain::create();
    world.frames();
  }
  void frame(float seconds) {
    world.application.setFixedFrameTime(seconds);
    world.frames();
  }

  TestWorld world;
  engine::Ref<TestMain> main;
};

TEST_F(MainBaseTest, SetsTheFrameClock) {
  struct Case {
    float frameTime, timeScale;
    float deltaTime;
    std::int32_t millis;
    float unscaled;
    std::int32_t unscaledMillis;
  };
  constexpr float longest = 0.25f;
  MainBase::maxDeltaTime = longest;
  frame(1);  // whole milliseconds: nothing is carried from here on
  // Whole milliseconds are handed out and the rest is carried over: 16.7 gives 16, then 0.7 + 16.7
  // = 17.4 gives 17, then 17.1 gives 17, then 16.8 gives 16. Scaled and unscaled time carry
  // separately. The limit comes before the scale: 0.5 s is cut to 0.25 and then halved to 125 ms.
  // Unscaled time has a limit of its own, one second, so 3 s become 1000 ms.
  const Case cases[] = {
      {0.0167f, 1, 0.0167f, 16, 0.0167f, 16},
      {0.0167f, 1, 0.0167f, 17, 0.0167f, 17},
      {0.0167f, 1, 0.0167f, 17, 0.0167f, 17},
      {0.0167f, 1, 0.0167f, 16, 0.0167f, 16},
      {0.0167f, 0, 0, 0, 0.0167f, 17},
      {0.5f, 0.5f, longest / 2, 125, 0.5f, 500},
      {3, 1, longest, 250, 1, 1000},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(testing::Message() << c.frameTime << " s at " << c.timeScale);
    Time::setTimeScale(c.timeScale);
    frame(c.frameTime);
    EXPECT_FLOAT_EQ(MainBase::deltaTime, c.deltaTime);
    EXPECT_EQ(MainBase::deltaTimeMillis, c.millis);
    EXPECT_FLOAT_EQ(MainBase::unscaledDeltaTime, c.unscaled);
    EXPECT_EQ(MainBase::unscaledDeltaTimeMillis, c.unscaledMillis);
  }
}

TEST_F(MainBaseTest, CountsFramesFromOneTo127) {
  MainBase::byteFrameCounter = 1;
  world.frames(126);
  EXPECT_EQ(MainBase::byteFrameCounter, 127);
  // The counter goes from 127 straight to 1 and leaves out 0.
  world.frames();
  EXPECT_EQ(MainBase::byteFrameCounter, 1);
}

TEST_F(MainBaseTest, ShowsTheErrorDialogOnceForAllStuckLoads) {
  constexpr std::string_view slow = "|Something is taking longer than usual. Please wait or restart your game";
  main->makeErrorDialog();
  Time::setTimeScale(0.5f);
  main->AsyncLoadStuck();
  // Stuck loads are counted, so the dialog stays until as many have finished. The time scale is
  // kept at the first one only; keeping it again here would store the 0 of the stopped game
  // instead of 0.5.
  main->AsyncLoadStuck();
  EXPECT_EQ(main->shownError(), slow);
  EXPECT_EQ(Time::timeScale(), 0);
  main->StuckAsyncLoadFinished();
  EXPECT_EQ(main->shownError(), slow);
  main->StuckAsyncLoadFinished();
  EXPECT_EQ(main->shownError(), "");
  EXPECT_EQ(Time::timeScale(), 0.5f);
}

TEST_F(MainBaseTest, KeepsAFatalErrorUntilItIsHidden) {
  main->makeErrorDialog();
  main->ShowErrorMessage(true, false, "ERROR", "disk full");
  // The second argument tells a recoverable error from a fatal one. Neither kind replaces a fatal
  // error that is shown, while a call with false first hides even that.
  main->ShowErrorMessage(true, true, "", "slow");
  main->ShowErrorMessage(true, false, "ERROR", "other");
  EXPECT_EQ(main->shownError(), "ERROR|disk full");
  main->ShowErrorMessage(false, true, "", "");
  EXPECT_EQ(main->shownError(), "");

  // A fatal one over a recoverable one keeps the text that is read already.
  main->ShowErrorMessage(true, true, "", "slow");
  // The text stays, but the error has become fatal: the button now quits the game.
  main->ShowErrorMessage(true, false, "ERROR", "disk full");
  main->AsyncLoadStuck();
  EXPECT_EQ(main->shownError(), "|slow");
  EXPECT_FALSE(world.application.isQuitting());
  main->ErrorMessageButtonClicked();
  EXPECT_TRUE(world.application.isQuitting());
  EXPECT_TRUE(main->menuIsLoading);
}

TEST_F(MainBaseTest, QuitsWhenAnErrorCannotBeShown) {
  // No dialog was made in this test, so there is nothing that could hold the player.
  main->ShowErrorMessage(true, false, "ERROR", "disk full");
  EXPECT_TRUE(world.application.isQuitting());
}

TEST_F(MainBaseTest, TakesPausesForAdvertsOnlyForAWhile) {
  main->ignoreApplicationPause(true, IgnoreApplicationPauseReason::GooglePlayLogin);
  // The login may hold off pauses for 30 seconds: 29 long frames count 29, and the one after the
  // loop makes it 30. An advert gets 120 seconds, counted anew.
  for (int i = 0; i < 29; ++i) frame(10);  // a long frame counts as a second
  EXPECT_TRUE(main->ignoresApplicationPause());
  frame(1);
  EXPECT_FALSE(main->ignoresApplicationPause());
  main->ignoreApplicationPause(true, IgnoreApplicationPauseReason::ShowAd);
  for (int i = 0; i < 119; ++i) frame(1);
  EXPECT_TRUE(main->ignoresApplicationPause());
  frame(1);
  EXPECT_FALSE(main->ignoresApplicationPause());
  frame(1);
  EXPECT_THAT(main->stuckPauses,
      ElementsAre(IgnoreApplicationPauseReason::GooglePlayLogin, IgnoreApplicationPauseReason::ShowAd));
}

TEST_F(MainBaseTest, HandsOnTheBackKeyUnlessInputIsUsed) {
  engine::SceneObject::create("Switchboard")->addComponent<EventHandler>();
  const auto input = engine::SceneObject::create("Input")->addComponent<InputHandler>();
  world.frames(10);
  bool called = false;
  MainBase::CallOnMainThread([&called] { called = true; });
  // Input counts as used for the next three frames. The back key falls into the first of them and
  // is dropped, not kept for later, as the five further frames show.
  input->inputUsedForFrame = 3;
  world.application.plantBackKey();
  world.frames();
  EXPECT_TRUE(called) << "all else in the frame still happens";
  world.frames(5);
  EXPECT_EQ(main->escapes, 0);
  world.application.plantBackKey();
  world.frames(2);
  EXPECT_EQ(main->escapes, 1);
}

TEST_F(MainBaseTest, SavesBeforeAnAdvertAndKeepsItsDistanceToTheNext) {
  const auto settings = engine::SceneObject::create("Settings")->addComponent<TestSettings>();
  const auto data = engine::SceneObject::create("Data")->addComponent<TestData>();
  engine::SceneObject::create("Analytics")->addComponent<Analytics>();

  main->WatchAd(AdPlacement::continue_run, AdType::video, "", false);
  EXPECT_FALSE(main->currentAdToWatch) << "there is none to show";
  main->_isAdAvailable = true;
  main->WatchAd(AdPlacement::continue_run, AdType::video, "again", false);
  EXPECT_EQ(main->currentAdToWatch->arg, "again");
  EXPECT_EQ(data->saves, 1);
  EXPECT_EQ(Time::timeScale(), 1) << "no service is there to show it";

  // The delay since the last advert has not passed, so the request is refused and the earlier one
  // stays in place.
  main->WatchAd(AdPlacement::continue_run, AdType::video, "too early", true);
  EXPECT_EQ(main->currentAdToWatch->arg, "again");
  settings->generalAssetsSettings->delayBetweenAds = 0;
  main->WatchAd(AdPlacement::continue_run, AdType::video, "stays paused", true);
  main->AdClosed();
  EXPECT_EQ(Time::timeScale(), 0);
  // Drops the current advert, so the second AdClosed finds none and logs it. The first one still
  // had an advert, which is why there is only one message.
  main->FailedToStartAd(true);
  main->AdClosed();
  EXPECT_THAT(main->messages(), ElementsAre("AdClosed currentAdToWatch null"));
}

TEST_F(MainBaseTest, StepsSlowJobsInTurn) {
  std::string order;
  const auto job = [&order](char name, int calls) {
    return [&order, name, calls](JobQueue*) mutable {
      order += name;
      return --calls > 0 ? JobQueue::JobBase::UPDATE_STATUS::InQueue : JobQueue::JobBase::UPDATE_STATUS::Done;
    };
  };
  main->AddSlowOutOfOrderLambdaJob(job('a', 1));
  main->AddSlowOutOfOrderLambdaJob(job('b', 3));
  main->AddSlowOutOfOrderLambdaJob(job('c', 2));
  world.frames(10);
  // An unfinished job goes behind the others: a, b and c have their first call, a is done, b and c
  // take turns, and b is left alone for its third.
  EXPECT_EQ(order, "abcbcb");
}

TEST_F(MainBaseTest, SendsTheStateOfTheGameWithAnError) {
  main->currentCulture = "en-US";
  main->SetGameState(GAMESTATE::MainMenu);
  MainBase::SetErrorLogMetaData("misc", "low battery");
  Log::FrameCount = 7;
  countBricks();
  // A stack that is passed in replaces the one taken from the running program.
  Log::WriteError("no bricks", "mason");
  ASSERT_EQ(main->reports.size(), 2u);
  EXPECT_EQ(main->reports[0].message, "no bricks");
  EXPECT_THAT(main->reports[0].metadata,
      testing::AllOf(
          testing::HasSubstr("loading=mL0 gs2 q0 cu-en-US misc=low battery"), testing::EndsWith("frame=7 ")));
  EXPECT_THAT(main->reports[0].stack, testing::StartsWith("countBricks()\n"));
  EXPECT_EQ(main->reports[1].stack, "mason");
}

}  // namespace
