/*
 * Checks records, table rows and missions by themselves, without starting a game world. The tests
 * build the objects directly, feed them numbers, keys or spreadsheet cells and compare the
 * results. In the record and mission tests the order of calls matters, because each step builds on
 * the state the one before left.
 */
#include "game/meta/events/EventRacesAsset.hpp"
#include "game/meta/missions/MissionBase.hpp"
#include "game/meta/rewards/GiftBoxAsset.hpp"
#include "game/meta/rewards/TimedChestConfigAsset.hpp"
#include "game/meta/saves/RaceRecordsPlayerProgress.hpp"
#include "game/meta/saves/TimedChestPlayerProgress.hpp"
#include "game/meta/screens/home/UiContent_TimedChest.hpp"
#include "game/meta/tables/DifficultyConfigAsset.hpp"
#include "game/meta/tables/GadgetConfigAsset.hpp"
#include "tests/support/TestErrors.hpp"

#include <gtest/gtest.h>

TEST(RaceRecords, KeepTheLowestFrameRates) {
  PlayerProgress::RaceRecords records;
  for (const float fps : {60.0f, 30.0f, 55.0f, 40.0f}) {
    records.AppendAverageFramesPerSecond(fps);
    records.roundStartCount = 2;
  }
  // With the start count at 2, each new rate is averaged half and half with the result so far: 60,
  // 45, 50, 45. The median lies between 40 and 55 and is cut from 47.5 to 47.
  EXPECT_EQ(records.averageFramePerSecond, 45);
  EXPECT_EQ(records.GetMedianFramePerSecondsAfterRounds(), 47);
  // That makes 26 rates, one more than are kept. The highest, 60, is dropped, so 55 is now the
  // last in ascending order.
  for (int round = 0; round < 22; ++round) records.AppendAverageFramesPerSecond(20);
  EXPECT_EQ(records.framePerSecondsAfterRounds.size(), 25u);
  EXPECT_EQ(records.framePerSecondsAfterRounds.back(), 55);
}

TEST(TrainingBags, FillFourSlotsAndTellTheirTime) {
  PlayerProgress::TimedChestValue bags;
  // There are four slots, so the fifth bag finds no place.
  for (const char* const key : {"a", "b", "c", "d", "e"}) bags.Add(key);
  bags.StartTimeChest(1, "2025-01-01 00:00:00");
  bags.Collect(1);
  // Takes slot 1, the one just emptied, and must not inherit the start time of the bag before it.
  bags.Add(PlayerProgress::TimedChestEntry::Key(StatType::run, Rarity::Epic));
  EXPECT_EQ(bags.GetChest(1), "RUN_TRAINING_BAG_EPIC");
  EXPECT_FALSE(bags.GetIsStarted(1));
  EXPECT_EQ(bags.GetChest(3), "d");
  EXPECT_EQ(bags.GetRarity(3), Rarity::NONE);

  using Slot = UiContent_TimedChestSlot;
  EXPECT_EQ(Slot::WaitText(3599) + " " + Slot::WaitText(3600), "3599s 1h");
  EXPECT_EQ(Slot::RemainingText(59) + ", " + Slot::RemainingText(61) + ", " + Slot::RemainingText(3900),
      "59s, 01m 01s, 1h 05m");

  TimedChestConfigAsset chances;
  // The chances add up to 90, so a tenth of 300 draws, about 30, gives NONE. The wide margin of 25
  // keeps chance from failing the test.
  chances.values = {{Rarity::Common, 0}, {Rarity::Rare, 90}};
  std::map<Rarity, int> drawn;
  for (int i = 0; i < 300; ++i) ++drawn[chances.GetRarityByChance()];
  EXPECT_EQ(drawn[Rarity::Common], 0);
  EXPECT_NEAR(drawn[Rarity::NONE], 30, 25);
}

TEST(TableRows, AreReadFromSpreadsheets) {
  std::vector<std::string> row{"id",
      "name",
      "Rare",
      "",
      "",
      "NONE",
      "0",
      "WALLRUN",
      "1%",
      "0.5%",
      "a",
      "8",
      "none",
      "",
      "Iron",
      "TRUE",
      "2%",
      "0%",
      "b",
      "12.5%",
      "1%",
      "c"};
  const GadgetConfigValue gadget = GadgetConfigValue::Create(row);
  EXPECT_EQ(gadget.defaultBoost, 12.5f);
  EXPECT_EQ(gadget.maxLevelBoost, "c");
  EXPECT_EQ(gadget.GetRunBoost(2), 2);
  EXPECT_EQ(gadget.duration, 0);
  // These cells hold Rare, 0, 1% and TRUE. The text 1x% fits none of them and must throw instead
  // of being read as 1.
  for (const std::size_t strict : {2u, 6u, 8u, 15u}) {
    std::vector<std::string> malformed = row;
    malformed[strict] = "1x%";
    EXPECT_THROW(GadgetConfigValue::Create(malformed), std::invalid_argument) << strict;
  }

  const EventRace race = EventRace::Create({"", "", "", "8", "3, 1", "", "", "", "", "", "20 -10", "Rare, odd"});
  // Numbers may be parted by a comma or a space, and the minimum is found although it stands
  // second. An unknown rarity becomes NONE and keeps its place in the list.
  EXPECT_EQ(race.positionRangeToComplete, 3);
  EXPECT_EQ(race.botPowerRangeMinInPercent, -10);
  EXPECT_EQ(race.gadgetRarities, (std::vector{Rarity::Rare, Rarity::NONE}));
  EXPECT_EQ(GameSettings::DifficultyConfig::Create({"", "1", "", "9", "3", "Common, Epic", "5", "0"}).rarity,
      RarityFlag::EpicCommon);
  EXPECT_EQ(GiftBox::Create({"", "box", "", "5-5"}).Likes(), 5);
}

TEST(Mission, PacksItsState) {
  TestErrors errors;
  // The low byte holds claimed * 10 + completed, here 23, and the progress sits above it. Each
  // count therefore has one digit, and larger ones are cut to 9, which gives 99.
  EXPECT_EQ(MissionBase::PackMissionSave(1234, 3, 2), 1234 * 256 + 23);
  EXPECT_EQ(MissionBase::PackMissionSave(0, 12, 11), 99);
  EXPECT_EQ(errors.take(),
      "PackMissionSave completedCount too big 12\nPackMissionSave claimedCount too big 11 completedCount 9\n");
  MissionBase mission;
  // -5 * 256 + 89 is -1191. Plain division by 256 would give -4, so unpacking has to round down to
  // get -5 back.
  mission.initMissionProgress(MissionBase::PackMissionSave(-5, 9, 8));
  EXPECT_EQ((std::vector{mission.progress, mission.completion, mission.claim}), (std::vector{-5, 9, 8}));
}

TEST(Mission, ClimbsThroughItsTargets) {
  MissionBase mission{.targetMax = {10, 20, 20, 50}};
  EXPECT_FALSE(mission.claimMissionTarget());
  // Progress stops at the open target, so 15 is kept as 10. After the claim it goes to 15, then 25
  // is cut to 20. As two targets are 20, both are completed at once and the count jumps from 1 to
  // 3.
  EXPECT_EQ(mission.setProgress(15, true), MissionBase::TargetCompleted);
  EXPECT_EQ(mission.updateProgress(5, true), MissionBase::Nothing) << "until it is claimed";
  EXPECT_TRUE(mission.claimMissionTarget());
  EXPECT_EQ(mission.updateProgress(5, true), MissionBase::ProgressChanged);
  EXPECT_EQ(mission.updateProgress(10, true), MissionBase::TargetCompleted);
  EXPECT_EQ((std::vector{mission.progress, mission.completion, mission.previousTarget(), mission.currentTarget()}),
      (std::vector{20, 3, 20, 50}));

  MissionBase specific{.targetMax = {10, 20}};
  // Picks the target 20 alone. With false the progress grows but completes nothing; the next call
  // with true does. A lower value set afterwards leaves the progress at 20.
  specific.setMissionTypeToSpecificTargetWithIndex(1);
  EXPECT_EQ(specific.updateProgress(25, false), MissionBase::ProgressChanged);
  EXPECT_EQ(specific.updateProgress(1, true), MissionBase::TargetCompleted);
  EXPECT_FALSE(specific.isMissionReadyToBeClaimed());
  EXPECT_EQ(specific.setProgress(3, true), MissionBase::ProgressChanged);
  EXPECT_EQ(specific.progress, 20);
}
