/*
 * Runs races in a simulated world and checks the grid, the ranking, the finish, what is drawn and
 * which blocks a round gets. A test first brings the director into a race or home, then sets up
 * its situation by hand on the runners or the tables, lets time pass where it must, and reads the
 * result. Nothing after a failed director.start() would mean anything, hence the ASSERT in front.
 */
#include "engine/graphics/SkinnedMeshRenderer.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/BlockGroupsAsset.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/tables/DifficultyConfigAsset.hpp"
#include "game/opponents/bots/BotGroupsAsset.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/runner/skills/StatSystem.hpp"
#include "game/ui/race/NameTag.hpp"
#include "tests/support/RaceWorld.hpp"

#include <set>

TEST_F(RaceWorld, SevenNamedBotsStandOnTheGridWithTheSkillsOfTheRacesUnlocked) {
  ASSERT_TRUE(director.start({.race = 1, .unlocked = 8}));
  ASSERT_EQ(race().opponentsAlive, 7);
  // The player takes his own spot in row 0. Rounding z / 3 sorts the bots into rows, so a small
  // difference in z does not make two spots of one; a shared spot would leave fewer than 8
  // entries.
  std::set<std::pair<float, float>> spots{{player().Position().x, 0}};
  std::set<std::string> names;
  std::vector<std::int32_t> baseSkills;
  const std::int32_t increase = ResLoad::instance->difficultyConfig->GetClamped(7).botSkillLevelIncrease;
  for (const auto& driver : race().autopilotControllers) {
    const BasicRunnerController& runner = *driver->basicRunner;
    const bool isStronger =
        runner.MainController->StatSystem->TotalStat() > player().MainController->StatSystem->TotalStat();
    spots.insert({runner.Position().x, std::round(runner.Position().z / 3)});
    names.insert(runner.MainController->nameTag->_GetName());
    // A bot whose total stat beats the player's has the increase on top of its skill. Taking it
    // off yields the configured value. The order of the controllers is kept because the comparison
    // with BotSkills is by position.
    baseSkills.push_back(driver->skill - (isStronger ? increase : 0));
    EXPECT_EQ(runner.Position().x, LevelController::GetLaneXPos(runner.CurrentLane, 1));
  }
  EXPECT_EQ(spots.size(), 8u);
  EXPECT_EQ(names.size(), 7u);
  EXPECT_EQ(baseSkills, ResLoad::instance->BotGroups->GetGroup("row_7_round_1").BotSkills);
}

TEST_F(RaceWorld, ThreeRoundsAreRankedAtTheFinishLine) {
  for (const auto& [round, opponents] : {std::pair(1, 7), {2, 5}, {3, 3}}) {
    ASSERT_TRUE(director.start({.round = round}));
    EXPECT_EQ(race().opponentsAlive, opponents);
    RaceRankingHandling& ranking = *level().raceRanking;
    std::int32_t announced = 0;  // a bot may arrive after him in the same frame
    ranking.OnGoalReached.listen(ranking, [&](const auto& arrival) {
      if (arrival.isPlayer) announced = arrival.rank;
    });
    RaceDirector::startAutopilotWithoutBoost(50);
    EXPECT_EQ(ranking.GetPlayerRanking(), 0);
    ASSERT_TRUE(world.until([] { return level().runEndedCalled; }, 90));

    EXPECT_EQ(ranking.GetPlayerRanking(), RaceModule::Instance()->position) << "the display and the result agree";
    EXPECT_EQ(announced, ranking.GetPlayerRanking());
    for (const auto& arrival : ranking.GetGoalReachedPlayers())
      EXPECT_EQ(arrival.GetBotIndex() < 0, arrival.isPlayer) << arrival.name;
    race().RunEnded();
    EXPECT_EQ(Main::instance->RuntimeStatisticsValues->multiplayerPlacements.size(), 1u);
    ASSERT_TRUE(director.reachResult());
  }
}

TEST_F(RaceWorld, APhotoFinishGoesToWhoTouchesTheLineFirst) {
  ASSERT_TRUE(director.start({.round = 3}));
  RaceDirector::startAutopilotWithoutBoost(100);
  // With the bots halted, the arrival entered by hand below is the only one ahead of the player,
  // so he has to come second.
  for (const auto& driver : race().autopilotControllers) driver->basicRunner->isHaltAllMovement = true;
  ASSERT_TRUE(world.until([] { return player().Position().z > 797; }));
  level().raceRanking->GoalReached("Earlier", false);  // and no frame has counted him as ahead
  ASSERT_TRUE(world.until([] { return level().runEndedCalled; }));
  EXPECT_EQ(RaceModule::Instance()->position, 2);
}

TEST_F(RaceWorld, OneSeesThroughAnOpponentWhoWouldHideTheHero) {
  ASSERT_TRUE(director.start({}));
  world.seconds(2);
  // Puts bot 0 beside or ahead of the player and runs one update by hand, with no frame between
  // placing and reading. A material without the DISSOLVE keyword counts as fully opaque, 1.
  const auto opacityAt = [&](std::int32_t lanesAside, float ahead) {
    place(*bot(0).basicRunner, player().CurrentLane + lanesAside, player().Position().z + ahead);
    race().UpdateManual();
    const auto material = bot(0).basicRunner->MainController->characterRenderer->myRenderer->sharedMaterial();
    return material->isKeywordEnabled("DISSOLVE") ? material->getFloat(engine::Graphics::propertyId("_Opacity")) : 1;
  };
  EXPECT_LT(opacityAt(0, -1.5f), 0.5f);
  // The hero's own material must stay untouched while the bot's is faded.
  EXPECT_FALSE(player().MainController->characterRenderer->myRenderer->sharedMaterial()->isKeywordEnabled("DISSOLVE"));
  EXPECT_EQ(opacityAt(1, -1.5f), 1);
  EXPECT_EQ(opacityAt(0, 1.5f), 1);
}

TEST_F(RaceWorld, OnlyTheNearestOpponentsAreShownWhenThereAreTooMany) {
  ASSERT_TRUE(director.start({}));
  // The bots stand at z = 70, 60 and so on down to 10, so the two nearest to the player at the
  // start are numbers 5 (z = 20) and 6 (z = 10).
  for (int i = 0; i < 7; ++i) place(*bot(i).basicRunner, 0, 70 - 10.0f * i);
  race().ShowClosestMultiplayerCharacters(2);
  for (int i = 0; i < 7; ++i)
    EXPECT_EQ(bot(i).basicRunner->MainController->Visuals->object().activeSelf(), i >= 5) << i;
}

TEST_F(RaceWorld, ARoundShufflesItsGroupAndEndsWithItsLastBlock) {
  ASSERT_TRUE(director.goHome());
  ResLoad::instance->BlockGroups->blockGroups = {{"long", {"a", "b", "c", "d", "e", "end"}}, {"short", {"a", "end"}}};
  RacesAsset& table = *ResLoad::instance->races;
  RacesAsset::Race& row = table.Locations[0].races[0];
  // Of the six blocks in "long" a round takes three from "a" to "e" and then the closing "end". A
  // group with fewer than 4 blocks, such as "short", is used whole.
  row.blockCountPerRound = 4;
  row.blockGroup_round2 = "long";
  row.blockGroupId = "short";

  std::set<std::string> firsts;
  // Five blocks can come first. With an even shuffle, 50 draws miss one of them with a chance of
  // about 5 * 0.8^50, or 1 in 14000.
  for (int i = 0; i < 50; ++i) {
    const auto blocks = table.GetRaceBlocks(0, 0, 1);
    ASSERT_EQ(std::set(blocks.begin(), blocks.end()).size(), 4u);
    ASSERT_EQ(blocks.at(3), "end");
    firsts.insert(blocks[0]);
  }
  EXPECT_EQ(firsts.size(), 5u);
  // The round argument counts from 0: 1 reads blockGroup_round2, while 3 lies behind the three
  // rounds and falls back to blockGroupId.
  EXPECT_THAT(table.GetRaceBlocks(0, 0, 3), testing::ElementsAre("a", "end"));
  EXPECT_TRUE(table.GetRaceBlocks(0, 0, 0).empty()) << "an unknown group";
  EXPECT_TRUE(table.GetRaceBlocks(0, -1, 0).empty());
  EXPECT_TRUE(world.logged("No race with locationIndex: 0 raceIndex: -1"));
  features().spawnOnlyBotsInMultiplayer = false;
  row.blockGroup_round1 = "long";
  EXPECT_THAT(table.GetRaceBlocks(0, 0, 2), testing::ElementsAre("a", "b", "c", "end"))
      << "one track for recorded runs";
  row.isShuffleBlock = false;
  EXPECT_THAT(table.GetRaceBlocks(0, 0, 1), testing::ElementsAre("a", "end"));
  world.forgetErrors();
}
