// Roads that the screens never take, and switches that are off in the shipped game.

#include "game/framework/flow/ApplicationReload.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "tests/support/RaceWorld.hpp"

class Detours : public RaceWorld {
protected:
  // The autopilot has 90 seconds to end the run, and the result screen must then be reached as
  // well.
  bool finishes() {
    director.startAutopilot();
    return world.until([] { return level().runEndedCalled; }, 90) && director.reachResult();
  }
  bool reloadsLevel() {
    // The reference turns false once its object is destroyed. Without that check the old, long
    // initialized level would satisfy the wait at once.
    const engine::Ref<LevelController> old = LevelController::instance;
    Main::instance->ReloadLevel();
    return world.until([&] { return !old && LevelController::instance && level().InitializeDone(); });
  }
  static float metres() { return player().transform().position().z; }
};

TEST_F(Detours, AFreeRunThatIsLoadedAgainBeginsAnew) {
  ASSERT_TRUE(director.startFreeRun(3));
  world.seconds(4);
  ASSERT_TRUE(reloadsLevel());
  EXPECT_LT(metres(), 5);
  world.seconds(2);
  // Two seconds bring the runner to about 40 metres. Had the four seconds before the reload
  // counted too, it would be far beyond the 50 allowed.
  EXPECT_NEAR(metres(), 40, 10);
  EXPECT_EQ(GUIPanels::instance->ActivePanelsDebug(), "UiCanvas_GamePlay");
  EXPECT_TRUE(director.goHome());
}

TEST_F(Detours, ARaceThatIsLoadedAgainBeginsAnew) {
  ASSERT_TRUE(director.start({.gadget = "EQ_20001"}));
  // Reloads while the player is in the air, so a movement state left over from the old level would
  // show.
  ASSERT_TRUE(world.until([] { return player().IsIn(MOVEMENTSTATE::Lifting); }));
  ASSERT_TRUE(reloadsLevel());
  world.seconds(1);
  EXPECT_LT(metres(), 1) << "until the countdown is over";
  ASSERT_TRUE(world.until([] { return level().updateMultiplayerController; }));
  EXPECT_EQ(GUIPanels::instance->ActivePanelsDebug(), "UiCanvas_GamePlay");
  EXPECT_TRUE(finishes());
}

TEST_F(Detours, ARestartInTheMiddleOfARaceLeadsToTheNextOne) {
  ASSERT_TRUE(director.start({.gadget = "EQ_20001"}));
  world.seconds(4);
  const engine::Ref<Main> old = Main::instance;
  old->doApplicationReload();
  // The old Main must be gone before the menu is awaited, or the menu checks could still meet the
  // old application.
  ASSERT_TRUE(world.until([&] { return !old && Loading::instance; }));
  ASSERT_TRUE(world.reachMenu());
  EXPECT_EQ(RaceModule::Instance()->likesCurrent, 0);
  ASSERT_TRUE(director.start({}));
  EXPECT_TRUE(finishes());
}

TEST_F(Detours, RunsEndAlsoWithTheSwitchesForDevelopersOn) {
  ASSERT_TRUE(director.goHome());
  features().manualUpdateLaneObjectAnimators = features().ghostLocalPlaybackTest = features().NoTransitionBlocks = true;
  // Flipped rather than set, so the run uses the opposite of whatever the default is.
  features().spawnOnlyBestBots = !features().spawnOnlyBestBots;
  ASSERT_TRUE(director.start({.race = 8}));
  EXPECT_TRUE(finishes());
  ASSERT_TRUE(director.startFreeRun(2));
  director.startAutopilot();
  // The distance stands for the end here: 1800 metres in 150 seconds ask for at least 12 metres a
  // second on average.
  EXPECT_TRUE(world.until([] { return metres() > 1800; }, 150));
}
