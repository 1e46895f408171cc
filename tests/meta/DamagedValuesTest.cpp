// Values that can be read, but that no game would have written.

#include "engine/content/Preferences.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/services/analytics/LevelCompleteRecorder.hpp"
#include "game/services/analytics/ProjectAnalyticsTracker.hpp"
#include "game/services/analytics/StoredJson.hpp"
#include "tests/support/MenuWorld.hpp"
#include "tests/support/RunWorld.hpp"

#include <limits>

using engine::Preferences;

// Each count is stored near or beyond the end of its type and must come back limited, so that
// adding to it cannot overflow.
TEST(DamagedValues, CountsComeBackSoThatTheyCanBeAddedTo) {
  MenuWorld world;
  PlayerProgress::StatsPlayerProgress& stats = *PlayerProgressModule::instance()->stats;
  Preferences::setText("Stats", R"({"run": 2147483647, "climb": 7, "wallRun": -2147483648})");
  stats.Load();
  // The run count is cut to the limit, the climb count stays 7 and the negative one adds nothing.
  EXPECT_EQ(stats.value.Power(), StoredCounts::most + 7);

  Preferences::setText("Runs", R"({"levelRecords": [{}, {"fps": [{"count": 2147483647}]}]})");
  EXPECT_EQ(StoredJson::read<LevelCompleteRecord>("Runs")->levelRecords.at(1).fps.at(0).count, StoredCounts::most);

  Preferences::setInt("Unclaimed Likes", std::numeric_limits<std::int32_t>::max());
  EXPECT_EQ(UnclaimedWinnings::Likes(), StoredCounts::most);

  UserDataBase written, read;
  // Goes through the real save format, written by one object and read by another. The result is
  // capped at 2 to the power of 62, about half of the 64-bit range, which leaves room for further
  // additions.
  written.setStat(RUNTIMESTAT::CountRuns, std::numeric_limits<std::int64_t>::max());
  std::int32_t version = 0;
  ASSERT_TRUE(read.LoadSave(1, 0, 1, written.GenerateSaveData(version)));
  EXPECT_EQ(read.getStat(RUNTIMESTAT::CountRuns), std::int64_t{1} << 62);
}

// The lesson of the skateboard lets nothing through but the way to its card.
TEST(DamagedValues, NoGadgetIsWornThatCannotBeChosen) {
  // An unknown name falls back to the first gadget owned. A level of -1 counts as not owned, so
  // nothing is worn. A level of 99 is cut to the highest one, and the choice of the second gadget
  // is kept.
  const struct {
    const char* stored;
    const char* worn;
    std::int32_t level;
  } cases[] = {
      {R"({"equipped": "unknown", "own": [{"gadgetId": "EQ_20001", "level": 2}]})", "EQ_20001", 2},
      {R"({"equipped": "EQ_20001", "own": [{"gadgetId": "EQ_20001", "level": -1}]})", "", 0},
      {R"({"equipped": "EQ_20002", "own": [{"gadgetId": "EQ_20001", "level": 1}, {"gadgetId": "EQ_20002", "level": 99}]})",
          "EQ_20002",
          GadgetLevelUpCostConfig::MAX_LEVEL},
  };
  MenuWorld world;
  GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  for (const auto& [stored, worn, level] : cases) {
    Preferences::setText("Gadgets", stored);
    gadgets.gadgetProgressions->Load();
    EXPECT_EQ(gadgets.EquippedOrFirstOwn(), worn) << stored;
    EXPECT_EQ(gadgets.EquippedGadgetLevel(), level) << stored;
  }
}

TEST(DamagedValues, ASessionLastsAcrossTheEndOfThe32BitClock) {
  MenuWorld world([](engine::ApplicationSettings& settings) {
    MenuWorld::prepare(settings);
    // Set after prepare, so nothing done there can replace it. A signed 32-bit count of seconds
    // ends at 03:14:07, so the 20 seconds that pass below cross that point.
    MenuWorld::clock = DateTime::parse("2038-01-19 03:14:00")->ticks;
  });
  MenuWorld::pass(20);
  EXPECT_EQ(secondsInSession(), 20);
}

TEST(DamagedValues, AFrameEndsAtAnySpeed) {
  RunWorld world;
  ASSERT_TRUE(world.startFreeRun() && world.runTo(5));
  // At this speed a single frame covers billions of units, so work that grows with the distance
  // has to be bounded for the frame to end.
  ResLoad::instance->GeneralConfigs->BasicRunnerSettings.MovementSpeed = 1e12f;
  // Makes sure that the runner really uses the changed speed, as the test would prove nothing
  // otherwise.
  ASSERT_GT(world.runner().CurrentMovementSpeed(), 1e11f);
  const float before = world.position().z;
  world.frames();
  EXPECT_GT(world.position().z, before);
}

TEST(DamagedValues, ARaceBeginsWithAnyNumberOfOpponents) {
  RunWorld world;
  ASSERT_TRUE(world.director.goHome());
  // The number still fits into 32 bits, but creating that many opponents would not come to an end,
  // so the start has to limit it.
  ResLoad::instance->GeneralConfigs->multiplayerSettings.qualifierOpponentCount = 2'000'000'000;
  EXPECT_TRUE(world.startRace());
}
