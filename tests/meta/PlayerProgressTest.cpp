/*
 * Checks how a player's progress is stored and earned, and whether the shipped tables suit one
 * another. Each test sets up a MenuWorld and only then fetches the modules through their instance
 * functions. Several tests replace loaded table rows with a few small ones, so that the results
 * can be worked out by hand. They call the modules directly and read the outcome back from them,
 * from a freshly loaded record or from the text in Preferences.
 */
#include "engine/content/Preferences.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/EventsGameModule.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/meta/progress/VictoryRoadTransactor.hpp"
#include "game/meta/rewards/ChestRewardsGetter.hpp"
#include "game/meta/rewards/GachaTableConfigAsset.hpp"
#include "game/meta/rewards/LootTableGroupAsset.hpp"
#include "game/meta/rewards/RewardGroupAsset.hpp"
#include "game/meta/rewards/StatsTokenConfigAsset.hpp"
#include "game/meta/rewards/TimedChestConfigAsset.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "tests/support/MenuWorld.hpp"

#include <set>

using engine::Preferences;

// Two runs share one folder: the first is killed after spoiling four records, the second has to
// read what is left. Each record is parsed by itself, so the broken Stats must not cost the gold,
// and a bad field must not cost its neighbour.
TEST(PlayerProgress, IsOnDiskAtTheEndOfTheFrameAndADamagedRecordCostsNoOther) {
  const TestFolder folder;
  GameWorld::earlierRun(
      folder.path,
      [](GameWorld& world) {
        ASSERT_TRUE(world.reachMenu());
        PlayerProgress::ResourcesPlayerProgress& resources = *PlayerProgressModule::instance()->resources;
        // A new player has 100, hence the 70 below. The id is stored as GOLD, so the case of the
        // letters must not matter.
        resources.value.Modify("gold", -30);
        resources.value.Modify("LIKE", 5);
        resources.Save();
        EXPECT_EQ(
            Preferences::getText("Resources"), R"({"entries":[{"id":"GOLD","amount":70},{"id":"LIKE","amount":5}]})");
        // Four kinds of damage: JSON that breaks off, a skin number far out of range, a negative
        // index beside a good count, and an entry with nothing but its key.
        Preferences::setText("Stats", R"({"run":7,"cli)");
        Preferences::setText("Skins", R"({"equipped":2000000000})");
        Preferences::setText("RaceRecord", R"({"raceIndex":-5,"giveUpCount":3})");
        Preferences::setText("Timed Chest", R"({"entries":[{"chest":"WALLRUN_TRAINING_BAG_EPIC"}]})");
        world.frames();
        // _Exit runs neither destructors nor exit handlers, so nothing can be saved on the way out
        // and only what the frames wrote remains. The exit status carries this run's failures out
        // of the process.
        std::_Exit(testing::Test::HasFailure());  // killed
      },
      MenuWorld::prepare);

  MenuWorld world(folder.path);
  const PlayerProgressModule& progress = *PlayerProgressModule::instance();
  EXPECT_EQ(progress.resources->value.coins(), 70);
  EXPECT_EQ(progress.resources->value.Likes(), 5);
  // Stats cannot be parsed, so it starts with a new player's values, and the 7 before the break is
  // not taken over.
  EXPECT_EQ(progress.stats->value.Power(), 3);
  EXPECT_EQ(progress.skinsProgress->value.equipped, SkinID::Mabbet);
  // -5 is no index and becomes 0, while giveUpCount from the same record stays 3.
  EXPECT_EQ(RaceModule::Instance()->RaceIndex(), 0);
  EXPECT_EQ(RaceModule::Instance()->RaceRecordPlayerProgress->value.giveUpCount, 3);
  // Stat and rarity come from the key alone.
  EXPECT_EQ(progress.timedChest->value.GetStatType(0), StatType::wallrun);
  EXPECT_EQ(progress.timedChest->value.GetRarity(0), Rarity::Epic);
  // One entry was stored, yet slot 3 can be asked for and counts as empty.
  EXPECT_TRUE(progress.timedChest->value.GetEmpty(3));
  EXPECT_TRUE(world.logged("\"Stats\" begins anew"));
  EXPECT_NE(GameWorld::shownError(), "");
}

TEST(PlayerProgress, SaysSoWhenItCannotBeWritten) {
  MenuWorld world;
  world.seconds(2);  // by then analytics take events
  // A folder with the name of the file to be written makes the write fail. It is made only now, so
  // that the start could still store its own data.
  std::filesystem::create_directory(world.folder / "preferences.json.new");
  PlayerProgressModule::instance()->resources->Save();
  world.seconds(5);
  EXPECT_NE(GameWorld::shownError(), "");
  EXPECT_EQ(std::ranges::count_if(
                world.errors(), [](const std::string& line) { return line.find("Could not write") != line.npos; }),
      2)
      << "the event about the error is stored, too, and no more is tried";
}

TEST(RaceModule, KeepsTheRoundsOfARace) {
  MenuWorld world;
  RaceModule& race = *RaceModule::Instance();
  // The index wraps at both ends. With 10 races, one step back from 0 gives 9, and 9 + 12 = 21
  // gives 1.
  race.OffsetRaceIndex(-1);
  EXPECT_EQ(race.RaceIndex(), race.RacesCount() - 1);
  race.OffsetRaceIndex(race.RacesCount() + 2);
  EXPECT_EQ(race.RaceIndex(), 1);

  race.AddRaceAttempt();
  for (const int round : {0, 1, 2}) {
    // The round has to be set first, because the attempt and the likes are booked on the current
    // one: 0, 5 and 10 likes make the 15 below, and round 1 holds the 5.
    race.SetRoundsPassed(round);
    race.RecordAttempt();
    race.AddLikesCurrent(round * 5);
    const std::int32_t lastToQualify = race.Race().QualifyingPositions()[round];
    for (const int place : {lastToQualify, lastToQualify + 1}) {
      race.SetPosition(place);
      EXPECT_EQ(race.IsQualify(), place == lastToQualify);
    }
  }
  // Both videos fall into the last round, where TotalAdsWatch() gives 1 although the stored
  // adsWatchCount becomes 2.
  race.WatchAd();
  race.WatchAd();
  EXPECT_EQ(race.likesCurrent, 15);
  EXPECT_EQ(race.gameRaceRecords[1].likes, 5);
  EXPECT_EQ(race.TotalAdsWatch(), 1);
  // Empties the running counts, so the totals of the race have to be read before it.
  race.Flush();
  EXPECT_EQ(race.TotalLikesCount(), 0);

  // A fresh object that loads for itself shows what was really stored, not what RaceModule holds
  // in memory.
  PlayerProgress::RaceRecordsPlayerProgress stored;
  stored.Load();
  EXPECT_EQ(stored.value.adsWatchCount, 2);
  EXPECT_EQ(stored.value.GetRaceAttempts(2), (PlayerProgress::AttemptCounts{{"map1", 0}, {"map2", 1}}));
  EXPECT_EQ(stored.value.mapAttempts.at(1).roundAttemptCounts, (std::vector<std::int32_t>{1, 1, 1}));
}

TEST(VictoryRoad, TellsRaceRewardAndLeagueByTrophies) {
  MenuWorld world;
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  // The middle row unlocks no race, so the two indexes differ: one counts rows with a race, the
  // other all rows. At 15 trophies the rows at 5 and 10 are reached, which gives race index 0 but
  // reward id 1.
  progress.VictoryRoadAsset()->rewards = {{5, "a"}, {10, ""}, {30, "b"}};
  progress.VictoryRoadTierAsset()->tiers = {{VictoryRoadTier::Iron, 10}, {VictoryRoadTier::Gold, 30}};
  struct Case {
    int trophies, raceIndex, rewardId;
    std::string raceID;
    VictoryRoadTier league;
  };
  // With no row reached the race index is -1, but the reward id is 3, one past the last row. The
  // case with 15 has to stay last, as the win below starts from its trophies.
  for (const Case& c : {Case{0, -1, 3, "", VictoryRoadTier::Newbie},
           Case{30, 1, 2, "b", VictoryRoadTier::Gold},
           Case{15, 0, 1, "a", VictoryRoadTier::Iron}}) {
    progress.victoryRoadPlayerProgress->value.SetTrophies(c.trophies);
    EXPECT_EQ(progress.GetRaceIndexInVictoryRoad(false), c.raceIndex);
    EXPECT_EQ(progress.GetCurrentVictoryRoadRewardId(), c.rewardId);
    EXPECT_EQ(progress.GetCurrentRaceID(), c.raceID);
    EXPECT_EQ(progress.GetCurrentVictoryRoadLeague(), c.league);
  }
  VictoryRoadTransactor& won = *VictoryRoadTransactor::Instance();
  // Won trophies wait in the transactor. Passing true counts them in, so race index 1 is reached
  // before anything is stored.
  won.AddRunTimeTrophies(100);
  EXPECT_EQ(progress.GetRaceIndexInVictoryRoad(true), 1);
  // 15 + 100 is cut to 30, the unlock of the last row, so only 15 count as gained. The second push
  // must add nothing, or one win would be paid twice.
  won.PushToData();
  won.PushToData();
  EXPECT_EQ(Preferences::getText("Victory Road"), R"({"trophies":30,"gained":15})");
}

TEST(Chests, MergeShardsFallToLowerRaritiesAndGrantAll) {
  MenuWorld world;
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  // SUIT waits for Iron, so GLOVES is all that a new player's league offers, and Epic shards have
  // to fall to this Rare gadget.
  gadgets.gadgetConfigAsset->values = {{.iD = "GLOVES", .rarity = Rarity::Rare},
      {.iD = "SUIT", .rarity = Rarity::Epic, .tierUnlock = VictoryRoadTier::Iron}};
  progress.gachaTableConfigAsset->values.clear();
  for (const char* const item : {"EPIC ITEM SHARDS", "GOLD", "epic climb token", "NONSENSE"}) {
    // Both amounts are 3 and the rate is above 100, which takes chance out of the result. The
    // chest draws twice from each of the four tables; the two draws of shards merge into one
    // reward, so 8 draws give 7 rewards.
    progress.lootTableGroupAsset->entries.push_back({"", item, item, 3, 3, 101});
    progress.gachaTableConfigAsset->values.push_back({"", "CHEST", "", item, 2});
  }
  const std::vector<Reward> rewards = progress.GetChestRewards("CHEST");
  ASSERT_EQ(rewards.size(), 7u);
  EXPECT_EQ(rewards[0].gadget, "GLOVES") << "the first league has no Epic one";
  EXPECT_FALSE(rewards[1].gadget);
  EXPECT_EQ(progress.resources->value.coins(), 106);
  EXPECT_EQ(progress.stats->value.climb, 1 + 2 * progress.statsTokenConfigAsset->Get(Rarity::Epic).amount)
      << "by the token's rarity, not its amount";

  // The same gadget is no longer new as a reward, though its progress keeps isNew. Two chests with
  // two draws of 3 shards each make 12 points.
  EXPECT_FALSE(progress.GetChestRewards("CHEST")[0].isNewGadget);
  const GadgetProgress gloves = gadgets.gadgetProgressions->value.Get("GLOVES");
  EXPECT_EQ(gloves.level, gadgets.gadgetLevelUpCostConfigAsset->GetStartingLevel(Rarity::Rare));
  EXPECT_EQ(gloves.points, 12);
  EXPECT_TRUE(gloves.isNew);

  // With no gadget in the table the shards have nowhere to go. The reward then holds an empty id,
  // unlike that of gold, where gadget is not set at all, and no progress may be created under the
  // empty id.
  gadgets.GadgetLockAll();
  gadgets.gadgetConfigAsset->values.clear();
  EXPECT_EQ(progress.GetChestRewards("CHEST")[0].gadget, "");
  EXPECT_TRUE(gadgets.gadgetProgressions->value.own.empty());
  EXPECT_TRUE(progress.GetChestRewards("UNKNOWN").empty());
}

// At the end of the victory road a player owns every gadget, and only bags still bring shards. So none of the rarities
// may come much too seldom.
TEST(Chests, BringSixGadgetsToTheTopInFourHundredBags) {
  MenuWorld world;
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  engine::Asset<TimedChestConfigAsset> bagTypes;
  MetaContent::load(bagTypes, "Meta/TimedChestConfigAsset");
  const GadgetLevelUpCostConfigAsset& costs = *gadgets.gadgetLevelUpCostConfigAsset;
  // A step's cost is listed under the level it starts from, so the last step belongs to MAX_LEVEL
  // - 1.
  constexpr std::int32_t lastStep = GadgetLevelUpCostConfig::MAX_LEVEL - 1;

  std::int32_t allGold = 0;
  for (const GadgetConfigValue& gadget : gadgets.gadgetConfigAsset->values)
    for (std::int32_t level = costs.GetStartingLevel(gadget.rarity); level <= lastStep; ++level)
      allGold += costs.Get(gadget.rarity, level).goldToLevelUp;
  // Nothing is upgraded or paid on the way; it is enough that the totals are there. That is why
  // gold is compared with the sum over all gadgets, and each gadget's points with the cumulative
  // shards of its last step.
  const auto hasAll = [&] {
    return progress.resources->value.coins() >= allGold &&
           std::ranges::all_of(gadgets.gadgetConfigAsset->values, [&](const GadgetConfigValue& gadget) {
             return gadgets.gadgetProgressions->value.Get(gadget.iD).points >=
                    costs.Get(gadget.rarity, lastStep).cumulativeShards;
           });
  };

  std::vector<std::int32_t> bagsOfPlayers(100);
  for (std::int32_t& bags : bagsOfPlayers) {
    // Without this reset a player would start with what the one before had gathered.
    gadgets.GadgetAllLvMin();
    progress.resources->value.Set("GOLD", 0);
    // The limit ends the loop for a player who cannot get there. He counts as 2000, which pushes
    // the median up and fails the test instead of hanging it.
    for (bags = 0; !hasAll() && bags < 2000; ++bags) {
      const auto stat = static_cast<StatType>(engine::Random::range(1, 4));
      progress.GetChestRewards(PlayerProgress::TimedChestEntry::Key(stat, bagTypes->GetRarityByChance()));
    }
  }
  std::ranges::sort(bagsOfPlayers);
  const auto gadgetCount = std::ssize(gadgets.gadgetConfigAsset->values);
  // The bound grows with the table: 400 bags for 6 gadgets, 600 for 9. Multiplying first keeps the
  // integer division from losing the remainder.
  EXPECT_LE(bagsOfPlayers[bagsOfPlayers.size() / 2], 400 * gadgetCount / 6);
}

TEST(Gadgets, CanBeUpgradedWithExactlyEnough) {
  MenuWorld world;
  GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  EXPECT_FALSE(PlayerGadgetHelper::IsCanUpgradeEquipped());
  const GadgetLevelUpCostConfigAsset& costs = *gadgets.gadgetLevelUpCostConfigAsset;
  const GadgetLevelUpCostConfig step = costs.Get(Rarity::Common, 2);
  const std::int32_t shards = step.cumulativeShards, gold = step.goldToLevelUp;
  struct Case {
    int level, shards, gold;
    bool upgradable;
  };
  // Exactly enough, one shard short, one gold short, and the top level, where no amount helps
  // because there is no further step.
  for (const Case c : {Case{2, shards, gold, true},
           Case{2, shards - 1, gold, false},
           Case{2, shards, gold - 1, false},
           Case{GadgetLevelUpCostConfig::MAX_LEVEL, 9999, 9999, false}}) {
    gadgets.gadgetProgressions->value.own = {{"EQ_20001", c.level, c.shards}};
    PlayerProgressModule::instance()->resources->value.Set("GOLD", c.gold);
    EXPECT_EQ(PlayerGadgetHelper::IsCanUpgradeEquipped(), c.upgradable);
    EXPECT_EQ(PlayerGadgetHelper::IsUsingOptimal(), !c.upgradable) << "the first race recommends it";
  }
  gadgets.GadgetAllLvMax();
  EXPECT_EQ(gadgets.gadgetProgressions->value.Get("EQ_20006").points,
      costs.Get(Rarity::Legendary, GadgetLevelUpCostConfig::MAX_LEVEL - 1).cumulativeShards);
}

TEST(Events, TicketsComeBackAndDailyEventsTakeTurns) {
  MenuWorld world;
  EventsGameModule& events = *EventsGameModule::Instance();
  events.UseTicket();
  events.UseTicket();
  EXPECT_EQ(events.TicketText(), "3/5");
  MenuWorld::pass(30 * 60);
  EXPECT_EQ(events.Tickets(), 4);
  // The count is capped at 5 but not at 0: 7 becomes 5, while -1 stays.
  for (const int count : {-1, 7}) {
    events.SetTickets(count);
    EXPECT_EQ(events.Tickets(), std::min(count, 5));
  }

  events.progress->value.StartEventRaceProgress("EVENT_1");
  // Two daily events alternate by the day: day 7 gives 1, and 14 hours later day 8 gives 0.
  EXPECT_EQ(events.DailyRotateIndex(), 1) << "a week after the first";
  MenuWorld::pass(14 * 3600);
  EXPECT_EQ(events.DailyRotateIndex(), 0);
  EXPECT_TRUE(events.GetRaceProgress("EVENT_1").IsNextDay());
  // Eleven days back from day 8 is day -3. In C++ -3 % 2 is -1, so a plain remainder would not do
  // as an index.
  MenuWorld::pass(-11 * 86400);
  EXPECT_EQ(events.DailyRotateIndex(), 1) << "before the first day, too";
}

// Where they do not, a lesson locks the player or a reward shows nothing.
TEST(MetaTables, FitEachOther) {
  MenuWorld world;
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  const GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  engine::Asset<RewardGroupAsset> groups;
  engine::Asset<GachaSpriteAsset> bags;
  engine::Asset<GadgetSpritesAsset> gadgetSprites;
  MetaContent::load(groups, "Meta/RewardGroupAsset");
  MetaContent::load(bags, "Meta/GachaSpriteAsset");
  MetaContent::load(gadgetSprites, "Meta/GadgetSpritesAsset");

  for (const GadgetConfigValue& gadget : gadgets.gadgetConfigAsset->values) {
    EXPECT_TRUE(gadgetSprites->Get(gadget.iD).sprite) << gadget.iD;
    const GadgetLevelUpCostConfigAsset& costs = *gadgets.gadgetLevelUpCostConfigAsset;
    // The sum starts at 0 with each gadget's starting level, and a step's cumulative cost includes
    // the step itself: steps of 10 and 20 shards need 10 and 30.
    for (int level = costs.GetStartingLevel(gadget.rarity), sum = 0; level < GadgetLevelUpCostConfig::MAX_LEVEL;
         ++level) {
      const GadgetLevelUpCostConfig cost = costs.Get(gadget.rarity, level);
      EXPECT_GT(cost.goldToLevelUp, 0);
      EXPECT_EQ(cost.cumulativeShards, sum += cost.shardsToLevelUp) << gadget.iD << " " << level;
    }
  }

  // Summed before the chest rows are checked, as a table without rows then reads as 0 and fails.
  std::map<std::string, float> rates;
  for (const LootTableGroup& row : progress.lootTableGroupAsset->entries) {
    rates[row.lootTableGroupID] += row.rate;
    Reward reward;
    ChestRewardsGetter::GetItem(row.itemName, reward);
    EXPECT_TRUE(reward.stat != StatType::NONE || !reward.currency.empty() || reward.gadget) << row.itemName;
  }
  for (const GachaTableValue& row : progress.gachaTableConfigAsset->values) {
    EXPECT_GT(rates[row.LootTable_GroupID], 100) << row.LootTable_GroupID;
    EXPECT_TRUE(bags->Get(row.GROUP_ID).sprite) << row.GROUP_ID;
  }

  const std::vector<VictoryRoadReward>& road = progress.VictoryRoadAsset()->rewards;
  const std::int32_t trophiesOfAWin = road.at(1).unlock;
  // Starting one win below zero lets the first row pass only at 0, so the unlocks must run 0, w,
  // 2w, with w taken from the second row.
  std::int32_t previous = -trophiesOfAWin;
  std::set<std::string> ownGadgets{std::string(GadgetConfigValue::SKATEBOARD_ID)};  // from the first bag
  for (const VictoryRoadReward& row : road) {
    EXPECT_EQ(row.unlock - std::exchange(previous, row.unlock), trophiesOfAWin) << "every win pays one row";
    const RewardGroup group = groups->Get(row.rewardGroup);
    EXPECT_EQ(group.groupID, row.rewardGroup);
    EXPECT_TRUE(!group.IsSkin() || progress.skinsAsset->GetSkinStyleSkinReward(group.itemID).sprite) << group.itemID;
    // Has to come before the race check: a race may recommend the gadget its own row gives, but
    // none from a later row.
    if (group.IsGadget()) ownGadgets.insert(group.itemID);
    if (row.raceUnlocked.empty()) continue;
    const RacesAsset::Race race = ResLoad::instance->races->GetRace(row.raceUnlocked);
    for (const std::string& gadget : race.GadgetRecommendations())
      EXPECT_TRUE(ownGadgets.contains(gadget)) << race.raceID << " recommends what the player does not have";
  }
  // The road's number for a race is one above RaceModule's index, and both must follow the same
  // order.
  for (std::int32_t race = 0; race < RaceModule::Instance()->RacesCount(); ++race)
    EXPECT_EQ(progress.VictoryRoadAsset()->GetRaceUnlocked(race + 1), RaceModule::Instance()->GetRace(race).raceID);
}
