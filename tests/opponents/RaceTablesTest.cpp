/*
 * Checks the tables behind a race without starting one: how text from the sheets is parsed, how
 * entries are looked up, and where opponents stand on the grid. Each test fills a small asset by
 * hand and asks it directly. Much of it concerns what a lookup answers when the key is unknown: an
 * index or value of -1, the first entry, or an empty one.
 */
#include "game/opponents/bots/BotConfigAsset.hpp"
#include "game/opponents/bots/BotGroupsAsset.hpp"
#include "game/opponents/bots/NamingGenerationAsset.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/race/RaceResultAsset.hpp"
#include "game/opponents/race/RacesAsset.hpp"

#include <gmock/gmock.h>

using testing::ElementsAre;
using BotLevel = BotBehaviorAsset::BotLevel;

TEST(RacesAsset, ListsAreSeparatedByCommaAndBlank) {
  RacesAsset::Race race;
  EXPECT_TRUE(race.PlayerCounts().empty());
  // Only a comma followed by a blank separates. This text falls into "6", " 6 " and "4", and the
  // blanks left over do no harm to the number; "6,6,4" below stays one piece, which is no number,
  // and throws.
  race._playerCounts = "6,  6 , 4";
  race._qualifyingPositions = "6,6,4";
  race._gadgetRecommendations = "A, , B";
  EXPECT_THAT(race.PlayerCounts(), ElementsAre(6, 6, 4));
  EXPECT_THROW(race.QualifyingPositions(), std::invalid_argument);
  EXPECT_THAT(race.GadgetRecommendations(), ElementsAre("A", "", "B"));
}

TEST(RacesAsset, ReadsBothLayoutsOfTheSheet) {
  const auto now = RacesAsset::Race::Create({"", "12", "picture", "sky", "group", "None", "Mexico", "id", "A, B"});
  EXPECT_EQ(now.site, Site::Mexico_Greybox);
  // Joining three fields checks in one comparison that each was read from its own column.
  EXPECT_EQ(now.raceID + now.blockGroupId + now.levelBackground, "idgroupsky");

  const auto old =
      RacesAsset::Race::Create_1_7_0({"", "id", "Name", "nowhere", "", "", "", "", "TRUE", "9", "a", "b", "c", "many"});
  EXPECT_EQ(old.site, Site::None);
  EXPECT_TRUE(old.isShuffleBlock);
  EXPECT_EQ(old.blockCountPerRound, 9);
  EXPECT_EQ(old.blockGroup_round3, "c");
  // Text that is no number, here "many", is read as 0 and does not throw.
  EXPECT_EQ(old.likesRequirement, 0);
}

TEST(RacesAsset, FindsRacesOfTheFirstLocationOnly) {
  const auto table = engine::createAsset<RacesAsset>();
  table->Locations.resize(2);
  table->Locations[0].races.resize(2);
  table->Locations[0].races[1].raceID = "near";
  table->Locations[1].races.emplace_back().raceID = "far";
  EXPECT_EQ(table->GetRaceIndex("near"), 1);
  EXPECT_EQ(table->GetRaceIndex(""), -1);
  EXPECT_EQ(table->GetRace("far").raceID, "");
}

TEST(RaceResultAsset, AnUnknownKeyIsMinusOne) {
  const auto table = engine::createAsset<RaceResultAsset>();
  table->values = {{"RACE_REWARD_1", 5}};
  std::int32_t value = 0;
  EXPECT_TRUE(table->TryGet("RACE_REWARD_1", value) && value == 5);
  // A failed lookup overwrites the 5 from the line before. && makes sure that TryGet() has run
  // before `value` is read.
  EXPECT_TRUE(!table->TryGet("RACE_REWARD_4", value) && value == -1);
}

TEST(BotAssets, ASkillHasTheHighestLevelThatItReaches) {
  // The cases lie on both sides of the limits: 59 is still Easy and 60 is Mid, 75 still Mid and 76
  // Expert. Below 0 there is no level at all.
  const std::pair<int, BotLevel> cases[] = {{0, BotLevel::VeryEasy},
      {59, BotLevel::Easy},
      {60, BotLevel::Mid},
      {75, BotLevel::Mid},
      {76, BotLevel::Expert},
      {105, BotLevel::Grandmaster}};
  for (const auto& [skill, level] : cases) EXPECT_EQ(BotBehaviorAsset::levelOf(skill), level) << skill;
  EXPECT_FALSE(BotBehaviorAsset::levelOf(-1));
}

TEST(BotAssets, WhatIsMissingFallsBackToTheFirstEntryOrToNothing) {
  // "Clumsy" names no level and becomes VeryEasy. Of the two entries for Mid the first one counts,
  // and Expert, which is missing, gets the first entry of the list.
  const engine::Asset<BotBehaviorAsset> behaviors(new BotBehaviorAsset(
      {{"Clumsy", {.FirstBoostInSec = 1}}, {"Mid", {.FirstBoostInSec = 2}}, {"Mid", {.FirstBoostInSec = 3}}}));
  EXPECT_EQ(behaviors->botBehaviors[0].Level, BotLevel::VeryEasy);
  EXPECT_EQ(behaviors->GetBehaviorDefinition(BotLevel::Mid).FirstBoostInSec, 2);
  EXPECT_EQ(behaviors->GetBehaviorDefinition(BotLevel::Expert).FirstBoostInSec, 1);

  const auto groups = engine::createAsset<BotGroupsAsset>();
  groups->botGroups = {{"first", {1}}, {"second", {2}}};
  EXPECT_EQ(groups->GetGroup("second").BotSkills[0], 2);
  EXPECT_EQ(groups->GetGroup("third").GroupId, "first");

  const auto rules = engine::createAsset<BotConfigAsset>();
  rules->ConfigGroups = {{BotLevel::Mid, {{}}, {}}};
  EXPECT_EQ(rules->GetGroupConfig(BotLevel::Mid).InFrontConfigs.size(), 1u);
  EXPECT_TRUE(rules->GetGroupConfig(BotLevel::Easy).InFrontConfigs.empty());
}

TEST(BotAssets, NamesAreDistinctAndEndWithTheList) {
  const auto names = engine::createAsset<NamingGenerationAsset>();
  EXPECT_TRUE(names->GetRandomNames(1).empty());
  names->nameData = {"A", "B", "A", "C"};
  // Nine are asked for, but "A" is listed twice, so three come back. Their order is left open.
  EXPECT_THAT(names->GetRandomNames(9), testing::UnorderedElementsAre("A", "B", "C"));
  EXPECT_EQ(names->GetRandomNames(2).size(), 2u);
}

TEST(StartGrid, HasThreeRowsAndOneInTheFinal) {
  using engine::Vector3;
  EXPECT_EQ(GhostPlaybackController::GetStartPos(0, 2, 0), Vector3(0, 0, 0));
  // The rows are 3 m apart: spots 2, 6 and 15 stand at z 0, 3 and 6. With 2 as the last argument,
  // spot 8 stays at z 0 and stands 18 m to the side.
  EXPECT_EQ(GhostPlaybackController::GetStartPos(0, 6, 0), Vector3(-3, 0, 3));
  EXPECT_EQ(GhostPlaybackController::GetStartPos(0, 15, 0), Vector3(0, 0, 6));
  EXPECT_EQ(GhostPlaybackController::GetStartPos(0, 8, 2), Vector3(18, 0, 0));
}
