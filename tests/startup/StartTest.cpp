/*
 * Drives the real game from its first frame to the menu or the first run, and checks what it has
 * set up on the way. A test builds one GameWorld, runs frames, and reads the game's global
 * instances between them; nothing advances while a test only looks. As a process can start the
 * game only once, each test needs a process of its own.
 */
#include "game/framework/config/Settings.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/config/SettingsFile.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "game/ui/text/Loc.hpp"
#include "tests/support/GameWorld.hpp"

using enum Loading::LoadProgress;

TEST(Start, PassesTheTwelvePhasesInTheirOrder) {
  GameWorld world;
  // What a phase leaves behind is there from then on, and not before.
  struct Phase {
    Loading::LoadProgress progress;
    bool (*reached)();
  };
  // A row is excused only while its phase is still ahead. At UserDataLoaded, for example, that
  // row's own check must already hold, because the comparison is strict.
  const Phase phases[] = {
      {LoadDatabase1, [] { return Database::instance && Database::instance->startupDone; }},
      {LoadDatabase2, [] { return MainBase::account != nullptr; }},
      {UserDataLoaded, [] { return !DataHandler::instance->userData->guidString.empty(); }},
      {TranslationsLoaded, [] { return Loc::instance != nullptr; }},
      {AnalyticsStarted, [] { return DataHandler::instance->userData->getInt(IntValues::LaunchCount) == 1; }},
      {ConnectedToServer, [] { return !NetworkPacketHandler::instance; }},  // the switch for it is off
      {AssetBundlesLoaded, [] { return ResLoad::asyncLoadQueue && ResLoad::asyncLoadQueue->myBundle; }},
      {InitSceneActivated, [] { return ResLoad::instance && ResLoad::instance->FirstLoadDone; }},
      {MainMenuActivated, [] { return GameWorld::isState(GAMESTATE::MainMenu); }},
  };
  world.frames();
  auto progress = Loading::instance->CurrentProgress;
  EXPECT_EQ(progress, Loading::LoadProgress::Start);
  while (Loading::instance && !HasFailure()) {
    // Called in each round, since it does nothing until the gate appears, and the start waits
    // there for an age.
    GameWorld::answerAgeGate();
    EXPECT_GE(Loading::instance->CurrentProgress, progress);
    progress = Loading::instance->CurrentProgress;
    for (const Phase& phase : phases)
      EXPECT_TRUE(phase.progress > progress || phase.reached()) << engine::nameOf(phase.progress);
    world.frames();
  }
  EXPECT_TRUE(GameWorld::inMenu());
}

TEST(Start, AsksANewPlayerForAgeAndConsent) {
  GameWorld world;
  const auto stored = [](IntValueFlag flag) { return MainBase::UserDataInstance()->getIntFlag(flag); };
  ASSERT_TRUE(world.until([] { return Main::instance && Main::instance->ageGate; }));
  world.seconds(1);
  world.tap("Play");
  world.seconds(1);
  EXPECT_EQ(Loading::instance->CurrentProgress, TranslationsLoaded) << "without an age nothing happens";

  world.tap("Slider");  // its middle
  world.seconds(0.5f);
  world.tap("Play");
  world.seconds(0.5f);
  EXPECT_EQ(MainBase::UserDataInstance()->getInt(IntValues::UserAge), 50);
  world.tap("Accept");
  // Not reachMenu: that would answer the gate itself with an age of 30, and the taps above would
  // prove nothing.
  EXPECT_TRUE(world.until(GameWorld::inMenu));
  EXPECT_TRUE(stored(IntValueFlag::ConsentGiven_PersonalizedAds));
  EXPECT_TRUE(stored(IntValueFlag::ConsentGiven_Analytics));
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Start, LeadsANewPlayerStraightIntoTheFirstRun) {
  GameWorld world;
  world.frames();
  // Overrides the false that GameWorld puts into the settings. It has to follow a first frame, as
  // the settings instance comes from the running game.
  Settings::instance->featuresAssetBase->showTutorial = true;
  const auto isDark = [] { return LoadingScreenBase::_instance->LoadingScreenVisible(); };
  const auto title = engine::Scenes::findByName("Splash");
  bool menuWasSeen = false;
  ASSERT_TRUE(world.until([&] {
    GameWorld::answerAgeGate();
    // Evaluated before each frame and never reset, so a menu that is visible for a single frame is
    // enough to fail the test.
    menuWasSeen |= GameWorld::inMenu() && !isDark() && !title;
    return GameWorld::isState(GAMESTATE::Game);
  }));
  EXPECT_FALSE(menuWasSeen);
  world.seconds(1);
  EXPECT_FALSE(isDark());

  Main::instance->loadMenu("", GAMESTATE::MainMenu);
  ASSERT_TRUE(world.until(GameWorld::inMenu));
  world.seconds(1);
  EXPECT_FALSE(isDark()) << "although the tutorial is not done";
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Start, SettingsFromOutsideChangeOnlyWhatTheyName) {
  // Has to come before the world, whose start reads these settings. GameWorld then takes its own
  // showTutorial value, which must not discard these.
  SettingsFile::take(R"({"features": {"SplashScreenExtraTime": 0.05}, "saveDataSalt": "elevenchars"})");
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  // The object that the settings hold and the one loaded by path must both carry the change.
  for (const auto& features : {SettingsBase::_instance->featuresAssetBase,
           ResLoadBase::LoadBundleAsset<FeatureOnOffAssetBase>("XFiles/Features", ".asset")}) {
    EXPECT_EQ(features->SplashScreenExtraTime, 0.05f);
    EXPECT_TRUE(features->analytics);
  }
  EXPECT_EQ(Quennet::Database::SaveData::salt, "elevenchars");
}
