#include "engine/content/Preferences.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "tests/engine/TestWorld.hpp"

#include <gtest/gtest.h>

using PlayerProgress::ResourcesPlayerProgress;

TEST(PlayerProgress, KeepsWhatWasSaved) {
  const TestWorld world;
  const auto module = PlayerProgressModule::instance();
  EXPECT_EQ(module->resources->value.coins(), 100) << "the first start";
  module->resources->value.Modify("gold", -30);
  module->resources->value.Modify("LIKE", 5);
  module->resources->Save();
  EXPECT_EQ(
      engine::Preferences::getText("Resources"), R"({"entries":[{"id":"GOLD","amount":70},{"id":"LIKE","amount":5}]})");

  const auto again = engine::createAsset<ResourcesPlayerProgress>();
  again->Load();
  EXPECT_EQ(again->value.coins(), 70);
  EXPECT_EQ(again->value.Likes(), 5);

  engine::Preferences::setText("Resources", "{\"entries\":[{");
  again->Load();
  EXPECT_EQ(again->value.coins(), 100) << "a damaged text counts as none";
}

TEST(RaceModule, CountsAttemptsByRaceAndRound) {
  const TestWorld world;
  const auto module = RaceModule::Instance();
  module->SetRaceIndex(2);
  module->AddRaceAttempt();
  module->roundsPassed = 1;
  module->RecordAttempt();

  PlayerProgress::RaceRecordsPlayerProgress stored;
  stored.Load();
  ASSERT_EQ(stored.value.mapAttempts.size(), 3u);
  EXPECT_EQ(stored.value.raceIndex, 2);
  EXPECT_EQ(stored.value.mapAttempts[2].raceAttemptCount, 1);
  EXPECT_EQ(stored.value.mapAttempts[2].roundAttemptCounts, (std::vector<std::int32_t>{0, 1}));
}
