/*
 * Checks the counters of a run and the multiplayer state of a race. The fixture builds a world
 * with a TestMain and a TestData, because the static Add, Get and Set work on statistics reached
 * through MainBase, and a saved run is added to the user data. The race test drives a
 * RuntimeStatistics of its own and takes the number of qualifiers from a config asset.
 */
#include "game/framework/flow/RuntimeStatistics.hpp"

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "tests/support/TestMain.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <cmath>

namespace {

using Result = RuntimeStatistics::MultiplayerResult;

class RuntimeStatisticsTest : public testing::Test {
protected:
  RuntimeStatisticsTest() {
    TestMain::create();
    engine::SceneObject::create("Data")->addComponent<TestData>();
  }
  static RuntimeStatisticsBase& run() { return *MainBase::instance->RuntimeStatisticsBaseValues; }
  static std::int64_t lifetime(RUNTIMESTAT stat) { return MainBase::UserDataInstance()->getStat(stat); }

  TestWorld world;
};

TEST_F(RuntimeStatisticsTest, CountsOnlyWhatThereIs) {
  RuntimeStatisticsBase::Add(RUNTIMESTAT::TotalAdsWatched, 2);
  RuntimeStatisticsBase::Add(RUNTIMESTAT::TotalAdsWatched, 3);
  EXPECT_EQ(RuntimeStatisticsBase::Get(RUNTIMESTAT::TotalAdsWatched), 5);
  // None, MAX and values outside the enum have no counter: adding to them does nothing and reading
  // them gives 0.
  for (const RUNTIMESTAT none : {RUNTIMESTAT::None, RUNTIMESTAT::MAX, RUNTIMESTAT(-1), RUNTIMESTAT(1000)}) {
    RuntimeStatisticsBase::Add(none, 1);
    EXPECT_EQ(RuntimeStatisticsBase::Get(none), 0);
  }
  // Counters wrap at 32 bits instead of stopping at the limit: the largest value plus 1 becomes
  // the smallest.
  RuntimeStatisticsBase::Set(RUNTIMESTAT::CountJump, std::numeric_limits<std::int32_t>::max());
  RuntimeStatisticsBase::Add(RUNTIMESTAT::CountJump, 1);
  EXPECT_EQ(RuntimeStatisticsBase::Get(RUNTIMESTAT::CountJump), std::numeric_limits<std::int32_t>::min());
}

TEST_F(RuntimeStatisticsTest, AddsARunToTheLifetimeOnce) {
  RuntimeStatisticsBase::Add(RUNTIMESTAT::CountJump, 4);
  run().SaveAndClearRuntimeStatistics(false, false);  // a session closes
  EXPECT_EQ(lifetime(RUNTIMESTAT::CountJump), 4);
  // The 4 jumps were added when the session closed, so this call must not add them again: the
  // total ends at 4 + 1 = 5, not 9.
  run().SaveAndClearRuntimeStatistics(false, true);  // and opens again
  RuntimeStatisticsBase::Add(RUNTIMESTAT::CountJump, 1);
  run().SaveAndClearRuntimeStatistics(true, false);  // the next level loads
  EXPECT_EQ(lifetime(RUNTIMESTAT::CountJump), 5);
  EXPECT_EQ(RuntimeStatisticsBase::Get(RUNTIMESTAT::CountJump), 0);
}

TEST_F(RuntimeStatisticsTest, ClearsARoundOrAWholeRace) {
  const auto loader = engine::SceneObject::create("Loader")->addComponent<ResLoadBase>();
  loader->GeneralConfigs = engine::createAsset<GeneralConfigsAsset>();
  loader->GeneralConfigs->multiplayerSettings.qualifiers.resize(2);
  RuntimeStatistics race;
  // The full clear gives multiplayerResults one entry for each of the two qualifiers, so at(1)
  // below is in range.
  race.ClearCurrentMultiplayerStatistics(true);
  // Indexes count from 0, so 1 is the last of two qualifiers.
  race.multiplayerLocationIndex = 1;
  race.multiplayerPlacements = {3};
  race.multiplayerResults.at(1) = Result::qualified;
  race.raceTime = 50;
  race.multiplayerQualified = true;
  EXPECT_TRUE(race.IsLastQualifier());

  // Clearing a round resets the time, the qualified mark and the opponent's score, which becomes
  // infinite, but keeps the location index and the results of the race.
  race.ClearCurrentMultiplayerStatistics(false);
  EXPECT_EQ(race.raceTime, 0);
  EXPECT_FALSE(race.multiplayerQualified);
  EXPECT_TRUE(std::isinf(race.lastMultiplayerOpponentScore));
  EXPECT_EQ(race.multiplayerLocationIndex, 1);
  EXPECT_EQ(race.multiplayerResults[1], Result::qualified);

  race.ClearCurrentMultiplayerStatistics(true);
  EXPECT_FALSE(race.IsLastQualifier());
  EXPECT_TRUE(race.multiplayerPlacements.empty());
  EXPECT_EQ(race.multiplayerResults, std::vector(2, Result::None));
}

}  // namespace
