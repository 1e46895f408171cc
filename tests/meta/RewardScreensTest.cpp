/*
 * Plays the menu, reward and gadget screens by touch and compares what they show with the progress
 * behind them. Collector starts a game in the menu and supplies the steps: wait for a screen, take
 * its picture, tap on, drag, or play a whole race. The free functions read cards, details and
 * logged events back as plain values. Progress sits in singletons, so a test first writes
 * trophies, gold or gadgets there and then opens the screen that has to show them. Many expected
 * sums are computed from the shipped tables. The KilledGame tests run each game in its own process
 * and hand on only a data folder.
 */
#include "engine/base/JsonDocument.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/progress/VictoryRoadTransactor.hpp"
#include "game/meta/rewards/ChestPossibleItems.hpp"
#include "game/meta/rewards/LootTableGroupAsset.hpp"
#include "game/meta/rewards/StatsTokenConfigAsset.hpp"
#include "game/meta/rewards/TimedChestConfigAsset.hpp"
#include "game/meta/screens/gadgets/GadgetStanding.hpp"
#include "game/meta/screens/gadgets/UiContent_GadgetCell.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/meta/screens/road/RoadPlan.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/ui/cells/UiContent_VictoryRoadCell.hpp"
#include "game/ui/tutorials/GuideHolder.hpp"
#include "game/ui/widgets/FadingGroup.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "tests/support/MenuWorld.hpp"
#include "tests/support/PlayedGame.hpp"

#include <gmock/gmock.h>

#include <fstream>
#include <regex>
#include <set>

using enum Quennet::Base::GUIPANEL;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Both ids are also the names of the gadget cards, so tests pass them to press() as well as to the
// progress.
const std::string skateboard(GadgetConfigValue::SKATEBOARD_ID);
const std::string gloves = "EQ_20002";

// With a clock that only the test moves, and past the guides.
class Collector : public PlayedGame {
public:
  // A folder that already holds a preferences.json continues that player, which the KilledGame
  // tests rely on. The menu is open when the constructor returns; if it is not reached, EXPECT
  // marks the test as failed but lets it run on.
  explicit Collector(const std::filesystem::path& data = {}) : PlayedGame(PastTutorial, data, MenuWorld::prepare) {
    EXPECT_TRUE(reachMenu());
    MainBase::UserDataInstance()->setInt(IntValues::FarthestGuide_Seen, engine::toInt(GUIDE::Guide_B_Advanced));
  }

  static PlayerProgressModule& progress() { return *PlayerProgressModule::instance(); }
  static PlayerProgress::GadgetPlayerProgressionValue& gadgets() {
    return GadgetProgressModule::instance()->gadgetProgressions->value;
  }
  static std::int32_t coins() { return progress().resources->value.coins(); }
  // --- from the shipped tables

  static LootTableGroup loot(std::string_view table) {
    // The id has to be in the table, since the found entry is dereferenced as it comes. The caller
    // gets a copy.
    return *std::ranges::find(progress().lootTableGroupAsset->entries, table, &LootTableGroup::lootTableGroupID);
  }
  // The price of the step that leaves this level: stepFrom(1) is what going from level 1 to 2
  // takes. Its cumulativeShards counts from the very beginning, so tests can give a gadget exactly
  // enough shards, or one too few.
  static GadgetLevelUpCostConfig stepFrom(std::int32_t level, Rarity rarity = Rarity::Common) {
    return GadgetProgressModule::instance()->gadgetLevelUpCostConfigAsset->Get(rarity, level);
  }
  // The lower bound is used as the exact amount: tests add it to the purse after the first bag, so
  // they hold as long as that table pays this very number.
  static std::int32_t firstGold() { return loot("GOLD_COMMON").quantityMin; }
  static std::int32_t firstToken() { return progress().statsTokenConfigAsset->Get(Rarity::Common).amount; }
  // The seconds a started bag of this rarity needs. They go to MenuWorld::pass, because running
  // frames does not move the game's clock.
  static std::int32_t waitFor(Rarity bag) {
    engine::Asset<TimedChestConfigAsset> bags;
    MetaContent::load(bags, "Meta/TimedChestConfigAsset");
    return bags->Get(bag).waitInSeconds;
  }

  // Returned by reference, so that a test can also place the player anywhere on the road by
  // assignment.
  static std::int32_t& trophies() { return progress().victoryRoadPlayerProgress->value.trophies; }

  // Keeps lessons from holding back buttons in tests about something else. A test about one lesson
  // calls this first and then sets that lesson back to Waiting.
  static void passLessons() {
    for (const auto& lesson : engine::enumTable<TutorialType>().entries())
      TutorialPlayerProgressModule::Instance()->SetState(
          static_cast<TutorialType>(lesson.value), TutorialState::Completed);
  }
  // Writes the state directly, without price or reward screen. The shards are a running total over
  // all levels, not the rest towards the next one. Level 0 with 0 shards makes a gadget locked
  // again.
  static void own(const std::string& gadget, std::int32_t level, std::int32_t shards) {
    gadgets().SetLevel(gadget, level);
    gadgets().SetPoints(gadget, shards);
  }
  static void open(GUIPANEL screen, PanelArgs args = {}) { GUIPanels::instance->ShowGUIPanel(screen, std::move(args)); }

  // Plants 21 touches with frames run after each one, so the game sees a moving finger and not a
  // jump. From x 420 to x 100 that is 16 units a step.
  void drag(engine::Vector2 from, engine::Vector2 to) {
    constexpr int steps = 20;
    for (int step = 0; step <= steps; ++step, frames()) {
      using enum engine::TouchPhase;
      // Without the cast the division would be one of integers, and the finger would stay at the
      // start until the last step.
      const engine::Vector2 place = engine::lerp(from, to, static_cast<float>(step) / steps);
      application.plantTouch({step == 0 ? Began : step == steps ? Ended : Moved, place});
    }
  }

  // Waits for it, and gives it time to show all it has.
  void look(GUIPANEL screen, std::string_view pictureName, float forSeconds = 1) {
    // ASSERT leaves only this function, not the test, so a caller carries on after a missing
    // screen. The message then names the panels that are open instead.
    ASSERT_TRUE(sees(screen)) << pictureName << ", but " << GUIPanels::instance->ActivePanelsDebug();
    seconds(forSeconds);
    picture(pictureName);
  }
  void lookAndTap(GUIPANEL screen, std::string_view pictureName, float forSeconds = 1) {
    look(screen, pictureName, forSeconds);
    press("Anywhere");
  }

  // Against slowed bots, up to the victory road. The result is the way that the first second took the hero: a little
  // later the first obstacle comes, and the blocks are shuffled.
  float winRace() {
    // Measured in the first round only; the later rounds just have to be won to reach the prize.
    float metres = 0;
    for (const std::int32_t round : {1, 2, 3}) {
      // The checks here are EXPECT, because ASSERT returns without a value and so does not compile
      // in a function that returns a float.
      EXPECT_TRUE(sees(UiCanvas_Matchmaking));
      EXPECT_TRUE(seesGo());
      const float start = position().z;
      seconds(1);
      if (round == 1) metres = position().z - start;
      RaceDirector::startAutopilot();
      // Serves as the condition for until(), so the speeds are set again at every poll and not
      // just once. At 1.2 against 0.6 the hero is twice as fast as the bots, which lets him come
      // first in each round.
      const auto handicap = [] {
        for (const auto one : RaceRankingHandling::instance->characterControllers)
          one->BasicRunner->GeneralSpeedModifier = one->BasicRunner->IsPlayerController ? 1.2f : 0.6f;
        return LevelController::instance->runEndedCalled;
      };
      EXPECT_TRUE(until(handicap, 150));
      EXPECT_TRUE(sees(UiCanvas_RaceFinished));
      // Rounds 1 and 2 lead on to another matchmaking, the third to the prize. The caller finds
      // the victory road after "Take prize".
      press(round < 3 ? "Next round" : "Claim");
    }
    press("Take prize");
    return metres;
  }
};

std::vector<std::string> eventNamesIn(const std::filesystem::path& data) {
  std::vector<std::string> names;
  // The log holds one JSON object per line, each with an "event" member. If the file does not
  // exist, the loop does not run and the list is empty.
  std::ifstream lines(data / "analytics.jsonl");
  for (std::string line; std::getline(lines, line);) names.push_back(engine::parseJson(line).find("event")->text);
  return names;
}

std::string detail(GUIPANEL screen, const std::string& path) {
  return PlayedGame::text(screen, "Content/Bottom/Collection/Details/" + path);
}

std::vector<std::string> cardsOn(GUIPANEL screen) {
  std::vector<std::string> ids;
  // The ids come in the order of the grid's children, so a comparison with ElementsAre checks the
  // sorting of the cards too. Each child must carry a gadget cell.
  for (const engine::Transform* card : PlayedGame::part(screen, "Content/Bottom/Collection/Cards/Grid")->children())
    ids.push_back(card->getComponent<UiContent_GadgetCell>()->gadgetId);
  return ids;
}

std::vector<std::string> markedOn(GUIPANEL screen) {
  std::vector<std::string> ids;
  for (const engine::Transform* card : PlayedGame::part(screen, "Content/Bottom/Collection/Cards/Grid")->children())
    if (const auto cell = card->getComponent<UiContent_GadgetCell>(); cell->highlight->activeSelf())
      ids.push_back(cell->gadgetId);
  // A list and not a single id, so that two cards highlighted at the same time would show up.
  return ids;
}

// The left and the right edge on the screen.
std::pair<float, float> edges(const engine::Transform& part) {
  // The corners start at the bottom left and go round to the right side, so the first and the last
  // one give the two edges.
  const auto corners = part.getComponent<engine::RectTransform>()->worldCorners();
  return {corners.front().x, corners.back().x};
}

}  // namespace

// One continuous story, in which each step needs the one before: the won race gives the bag, the
// bag gives gold and shards, these pay for the upgrade, and the upgrade must show in the second
// race.
TEST(FirstHour, LeadsFromAWinOverBagAndUpgradeToAFasterRace) {
  Collector game;
  game.press("Play");
  const float onFoot = game.winRace();
  game.look(UiCanvas_VictoryRoad, "road-won", 1.9f);
  game.lookAndTap(UiCanvas_GetSkin, "skin");
  ASSERT_TRUE(game.sees(UiCanvas_Home));
  EXPECT_EQ(game.trophies(), 10);
  EXPECT_EQ(game.progress().skinsProgress->value.Get(SkinID::Mabbet_Colour01_).level, 1);
  EXPECT_GT(game.progress().resources->value.Likes(), 0);

  game.seconds(5);
  // The first press only starts the bag. Once the clock has moved on by the bag's full wait, the
  // same slot opens it.
  game.press("Slot 0");
  MenuWorld::pass(game.waitFor(Rarity::Common));
  game.press("Slot 0");
  game.lookAndTap(UiCanvas_GetChest, "chest");
  game.lookAndTap(UiCanvas_GetCurrency, "gold", 0.7f);
  game.lookAndTap(UiCanvas_GetStat, "token");
  game.lookAndTap(UiCanvas_GetGadget, "gadget-new");
  game.lookAndTap(UICanvas_GachaSummary, "summary");
  EXPECT_EQ(NavigationBar::instance->getComponent<FadingGroup>()->alpha(), 1) << "the summary vanishes at once";
  // The run stat starts at 1, so with a token of 5, for example, the label has to read 6.
  const auto isStronger = [&] {
    return MenuWorld::text("Stats", "run/Points") == std::to_string(1 + game.firstToken());
  };
  // Directly after the summary the label must still show the old value, otherwise the order of
  // stat and finger below would prove nothing.
  ASSERT_FALSE(isStronger());
  // Waits for whichever comes first. If that were the finger, it would still be there 0.3 seconds
  // later and the next check would fail. After 3 more seconds both have to be visible.
  EXPECT_TRUE(game.until([&] { return isStronger() || MenuWorld::isSeen("Finger"); }, 3));
  game.seconds(0.3f);
  EXPECT_FALSE(MenuWorld::isSeen("Finger")) << "the better stat comes first";
  game.seconds(3);
  EXPECT_TRUE(MenuWorld::isSeen("Finger"));
  EXPECT_TRUE(isStronger());
  // The player starts with 100 coins, and the first bag's gold comes on top.
  EXPECT_EQ(MenuWorld::text("TopBar", "Counters/Area/Coins/Text"), std::to_string(100 + game.firstGold()));

  RaceModule::Instance()->SetRaceIndex(0);  // the same start, to compare
  game.press("Play");
  game.look(UiCanvas_GadgetSelect, "lesson-upgrade");
  // This press must have no effect while the upgrade lesson is running. The same button is pressed
  // again after the upgrade and then starts the race.
  game.press("To the race");
  EXPECT_FALSE(Main::instance->GameStarting) << "the lesson comes first";
  game.press("Upgrade");
  game.look(UiCanvas_GadgetPopup, "lesson-confirm");
  game.press("Confirm");
  game.lookAndTap(UiCanvas_GadgetUpgraded, "upgraded");
  EXPECT_EQ(game.gadgets().Get(skateboard).level, 2);
  // The upgrade costs gold just once: the 100 from the start plus the bag's gold, less the price
  // of the step from level 1 to 2.
  EXPECT_EQ(game.coins(), 100 + game.firstGold() - game.stepFrom(1).goldToLevelUp);
  game.look(UiCanvas_GadgetSelect, "lesson-race");
  game.press("To the race");
  // The margin of 3 percent keeps small differences between two runs from counting as an effect.
  // With 10 metres on foot, the skateboard has to make more than 10.3.
  EXPECT_GT(game.winRace(), onFoot * 1.03f);

  game.lookAndTap(UiCanvas_GetGadget, "gadget-road");
  ASSERT_TRUE(game.sees(UiCanvas_Home));
  game.seconds(5);
  EXPECT_EQ(game.trophies(), 20);
  // The second win brings the gloves from the road, and they arrive at level 3, not at level 1.
  EXPECT_EQ(game.gadgets().Get(gloves).level, 3);
  EXPECT_EQ(MenuWorld::filter(), Quennet::Input::ID::None) << "all lessons are over";
  // ElementsAre demands this exact order and number, so an additional event anywhere in the story
  // fails here, as does a race that is logged twice.
  EXPECT_THAT(eventNamesIn(game.folder),
      ElementsAre("LAUNCH_FIRST_TIME",
          "LAUNCH_SESSION_STARTED",
          "INSTALL_PARAMETERS_RECEIVED",
          "GAME_RACE_COMPLETED",
          "GAME_RACE_COMPLETED"));
  EXPECT_THAT(game.errors(), IsEmpty());
}

// --- killed

namespace {

// Taps whatever leads on from the first won final, until the gadget is upgraded. `afterFrame` sees every frame.
bool followTheLessons(Collector& game, const std::function<void()>& afterFrame) {
  // The hook runs after each single call of frames(), so a change on the disk is noticed in the
  // step that made it.
  const auto run = [&](int count) {
    for (int i = 0; i < count; ++i, afterFrame()) game.frames();
  };
  // The clock gains one second per round, whether something was tapped or not. That is what lets
  // the started bag become ready. After 200 rounds the function gives up.
  for (int taps = 0; taps < 200; ++taps, MenuWorld::pass(1)) {
    run(20);
    // Looked at only after the 20 steps, so a save that follows the upgrade still reaches the hook
    // before the function returns.
    if (game.gadgets().Get(skateboard).level > 1) return true;
    // While the bag lies in slot 0, the slot is tapped, first to start it and later to open it.
    // Only when it is empty does "Play" lead to the upgrade lesson.
    const char* const onHome = game.progress().timedChest->value.GetEmpty(0) ? "Play" : "Slot 0";
    // The first name that the scene has is tapped and the rest are skipped. What may lie over the
    // home screen is listed first, because the home control comes into question only when none of
    // the others is there.
    for (const char* const name : {"Anywhere", "Take prize", "Claim", "Confirm", "Upgrade", onHome}) {
      const auto control = engine::Scenes::findByName(name);
      if (!control) continue;
      // Taken before the touches, since the control may be gone once the first of them has worked.
      // Planting them here and not through press() keeps the frames inside a tap visible to the
      // hook.
      const engine::Vector2 place = control->transform().position().xy();
      for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
        game.application.plantTouch({phase, place});
        run(2);
      }
      break;
    }
  }
  return false;
}

// Compares exact sums rather than minimums, so a reward that got lost and one that was paid twice
// both fail.
void expectEverythingOnce(Collector& game) {
  const PlayerProgressModule& progress = game.progress();
  EXPECT_EQ(progress.resources->value.Likes(), 60);
  EXPECT_EQ(game.trophies(), 10);
  EXPECT_EQ(progress.skinsProgress->value.Get(SkinID::Mabbet_Colour01_).level, 1);
  EXPECT_TRUE(progress.timedChest->value.GetIsAllSlotsEmpty());
  // The power is 3 before the bag, and its single token is added to that.
  EXPECT_EQ(progress.stats->value.Power(), 3 + game.firstToken());
  EXPECT_EQ(game.gadgets().Get(skateboard).level, 2);
  // The upgrade takes gold but leaves the shard total alone, so the points still equal what the
  // bag gave.
  EXPECT_EQ(game.gadgets().Get(skateboard).points, game.loot("FIRST_SHARDS").quantityMin);
  EXPECT_EQ(game.coins(), 100 + game.firstGold() - game.stepFrom(1).goldToLevelUp);
  EXPECT_THAT(game.errors(), IsEmpty());
}

// Puts the race into the state after two passed rounds, without running it. The fields are set
// before KeepWinnings(), which takes no arguments and works with what the module holds.
void showResultOfFinal(std::int32_t place, std::int32_t likes) {
  RaceModule& race = *RaceModule::Instance();
  race.roundsPassed = 2;
  race.position = place;
  race.likesCurrent = likes;
  race.KeepWinnings();
  NavigationBar::SetVisible(false);
  Collector::open(UiCanvas_RaceFinished);
}

}  // namespace

// Every state that the disk is in after some frame becomes the folder of a start of its own.
TEST(KilledGame, LosesNothingAndPaysNothingTwiceFromAWonFinalToTheUpgrade) {
  // Belongs to the outer process, so the collected folders outlast the game that filled them.
  const TestFolder states;
  // Every game here gets its own process, so nothing from the singletons of one can reach the
  // next; only the files do.
  GameWorld::inAnotherProcess([&] {
    const TestFolder data;
    Collector game(data.path);
    showResultOfFinal(1, 60);
    std::string last;
    int count = 0;
    EXPECT_TRUE(followTheLessons(game, [&] {
      std::ifstream file(data.path / "preferences.json");
      const std::string now(std::istreambuf_iterator<char>(file), {});
      // exchange() stores the new content and returns the previous one, so an unchanged file ends
      // the hook here. Before the first save both are empty and no state is written.
      if (std::exchange(last, now) == now) return;
      const std::filesystem::path state = states.path / std::to_string(++count);
      std::filesystem::create_directory(state);
      std::ofstream(state / "preferences.json") << now;
    }));
    // Guards the second half of the test: with too few states it would pass without having tried
    // the critical moments.
    EXPECT_GE(count, 8) << "result, prize, road, likes, bag started and opened, gadget chosen and upgraded";
    // The run that was not interrupted must reach the same sums as the restarted ones below.
    expectEverythingOnce(game);
  });

  const std::vector<std::filesystem::path> folders(std::filesystem::directory_iterator(states.path), {});
  for (const std::filesystem::path& folder : folders)
    GameWorld::inAnotherProcess([&] {
      SCOPED_TRACE("killed in state " + folder.filename().string());
      Collector game(folder);
      // A start goes on from wherever its state stopped and taps its way to the upgrade; no hook
      // is needed, because nothing is collected any more.
      EXPECT_TRUE(followTheLessons(game, [] {})) << GUIPanels::instance->ActivePanelsDebug();
      expectEverythingOnce(game);
    });
}

TEST(KilledGame, KeepsTheLikesOfALostFinalButGivesNoPrize) {
  const TestFolder data;
  GameWorld::inAnotherProcess([&] {
    Collector game(data.path);
    showResultOfFinal(4, 20);
    // The process ends right after these frames, without a tap on the result screen, so the likes
    // must have been saved by then.
    game.frames();
  });
  // The first start shows that the likes are there, the second that starting again does not add
  // them once more.
  for (int start = 0; start < 2; ++start)
    GameWorld::inAnotherProcess([&] {
      Collector game(data.path);
      // After a won final the prize would still be waiting; here the game has to come straight to
      // the home screen.
      EXPECT_TRUE(game.isOpen(UiCanvas_Home));
      EXPECT_EQ(game.progress().resources->value.Likes(), 20);
    });
}

// --- the victory road

TEST(RoadPlan, KeepsOnlyTheMapsAroundThePlayer) {
  VictoryRoadAsset road;
  // The row at 30 holds gold and the row at 60 an event, so neither counts as a race. That is why
  // 40 is race 4 and not race 5.
  road.rewards = {{0, "a"}, {10, "b"}, {20, "c"}, {30, "", "gold"}, {40, "d"}, {50, "e"}, {60, "f", "", "EVENT_1"}};
  VictoryRoadTierAsset leagues;
  leagues.tiers = {{}};
  RewardGroupAsset rewards;
  rewards.rewardGroups = {{"GOLD", "Currency"}};
  // The player has 25 trophies; a cell with a map is 700 high, one without is 200.
  const RoadPlan plan = RoadPlan::Make({road, leagues, rewards, GadgetConfigAsset()}, 25, 700, 200);

  std::vector<std::string> cells;
  for (const RoadPlan::Cell& cell : plan.cells)
    cells.push_back(std::to_string(cell.row.unlock) + " " + std::to_string(std::lround(cell.height)) +
                    (cell.map == RoadPlan::Map::None ? "" : " race " + std::to_string(cell.raceNumber)));
  // Around 25 the rows 20 and 40 keep their maps. The races at 10 and 50 vanish, while the rows at
  // 0, 30 and 60 stay as low cells.
  EXPECT_THAT(cells, ElementsAre("0 200", "20 700 race 3", "30 200", "40 700 race 4", "60 200"));
  // The big map belongs to the row at 20. It lies on the 200 of the first cell and is 700 high, so
  // its middle is 200 + 350 = 550.
  EXPECT_EQ(plan.MiddleOf(RoadPlan::Map::Big), 550);
  // 25 is halfway from 20, whose cell starts at 200, to 30, whose cell starts at 900, which gives
  // 550 as well.
  EXPECT_EQ(plan.HeightAt(25), 550);
  // Beyond the last row the height stops where that row's cell starts: 200 + 700 + 200 + 700 =
  // 1800.
  EXPECT_EQ(plan.HeightAt(999), 1800);
}

TEST(VictoryRoad, PaysEachKindOfRowOnceWithTheBarInSight) {
  Collector game;
  game.passLessons();
  game.own(skateboard, 1, 0);
  std::vector<VictoryRoadReward>& rows = game.progress().VictoryRoadAsset()->rewards;
  // Makes a gap in front of the last row. The win from end - 20 ends 10 below that row, where
  // there is then nothing to pay, and has to lead straight home.
  rows.erase(rows.end() - 2);
  const std::int32_t end = rows.back().unlock;
  const auto before = [&](std::string_view reward) {
    // Every win in this test is worth 10 trophies, so starting 10 below a row makes the bar arrive
    // exactly on it.
    return std::ranges::find(rows, reward, &VictoryRoadReward::rewardGroup)->unlock - 10;
  };
  const LootTableGroup bagGold = game.loot("GOLD_EPIC");
  // One win and its outcome: the trophies before it, how many are really added, the first screen
  // after the road and the range for the gold. At the end of the road the gain is 0, although 10
  // were won.
  struct Win {
    std::int32_t from, gain;
    GUIPANEL firstScreen;
    std::int32_t leastGold, mostGold;
  };
  for (const Win& win : {Win{before("LEAGUE_Iron"), 10, UiCanvas_GetThemeKey, 0, 0},
           Win{before("BAG_EPIC"), 10, UiCanvas_GetChest, bagGold.quantityMin, bagGold.quantityMax},
           Win{before("GOLD_150"), 10, UiCanvas_GetCurrency, 150, 150},
           Win{before("SKIN_10"), 10, UiCanvas_GetSkin, 0, 0},
           Win{end - 20, 10, UiCanvas_Home, 0, 0},
           Win{end, 0, UiCanvas_Home, 0, 0}}) {
    const std::string name = "road-" + std::to_string(win.from);
    SCOPED_TRACE(name);
    const std::int32_t gold = game.coins();
    game.trophies() = win.from;
    // The trophies are only pending at first. The saved number stays at win.from while the road is
    // shown and has changed by the time the home screen is back.
    VictoryRoadTransactor::Instance()->AddRunTimeTrophies(10);
    game.open(UiCanvas_VictoryRoad, {true});
    game.look(UiCanvas_VictoryRoad, name, 2);
    const float knob = game.part(UiCanvas_VictoryRoad, "Content/View/Road/Bar/Fill/Knob")->position().y;
    // The knob marks the end of the bar, so its height on the screen tells whether the road has
    // scrolled to the player's place.
    EXPECT_TRUE(knob > 100 && knob < 850) << knob;
    EXPECT_FALSE(MenuWorld::isSeen("Footer")) << "a bar without its button";
    const auto road = game.part(UiCanvas_VictoryRoad, "Content/View")->getComponent<engine::RectTransform>();
    EXPECT_EQ(road->worldCorners().front().y, 0) << "the road ends above the edge of the screen";
    EXPECT_EQ(game.trophies(), win.from);

    game.look(win.firstScreen, name + "-reward");
    // The number of reward screens differs from row to row, so it taps on until home appears, at
    // most 40 times. "Anywhere" is tapped only while it is visible. Where the first screen was
    // home already, the loop does not run.
    for (int taps = 0; taps < 40 && !game.isOpen(UiCanvas_Home); ++taps) {
      if (game.isOpen(UICanvas_GachaSummary)) game.look(UICanvas_GachaSummary, "summary-epic", 2);
      if (MenuWorld::isSeen("Anywhere")) game.tap("Anywhere");
      game.seconds(0.4f);
    }
    ASSERT_TRUE(game.sees(UiCanvas_Home));
    EXPECT_EQ(game.trophies(), win.from + win.gain);
    // For the rows without gold both bounds are 0, so coins from a wrong reward would be noticed
    // too.
    EXPECT_THAT(game.coins() - gold, testing::AllOf(testing::Ge(win.leastGold), testing::Le(win.mostGold)));
  }

  game.trophies() = 0;
  GadgetConfigAsset& gadgets = *GadgetProgressModule::instance()->gadgetConfigAsset;
  // A copy, because the insert may move the elements of the vector and the value is needed again
  // further down.
  const GadgetConfigValue first = gadgets.values.front();
  // Four more gadgets for the same league make its banner crowded. The edges of the first and the
  // last one then show whether the row still fits inside.
  gadgets.values.insert(gadgets.values.end(), 4, first);
  game.press("Trophies");
  game.look(UiCanvas_VictoryRoad, "road-start", 5);
  std::vector<std::string> closedRaces;
  for (const auto cell : engine::Scenes::findAll<UiContent_VictoryRoadCell>())
    if (cell->likesNote->activeInHierarchy()) closedRaces.push_back(cell->raceIndexText->text());
  // With 0 trophies and 0 likes, only the next race may show the note about missing likes, not
  // every later one.
  EXPECT_THAT(closedRaces, ElementsAre("Race 2"));
  const auto league = game.part(UiCanvas_VictoryRoad, "Content/View/Road/League_Newbie/Banner");
  const std::vector<engine::Transform*> newGadgets = league->find("Gadgets")->children();
  ASSERT_EQ(newGadgets.size(), gadgets.GetAllWithTier(first.tierUnlock).size());
  EXPECT_GT(edges(*newGadgets.front()).first, edges(*league).first);
  EXPECT_LT(edges(*newGadgets.back()).second, edges(*league).second);
  const auto road = game.part(UiCanvas_VictoryRoad, "Content/View/Road");
  const float start = road->position().y;
  game.drag({270, 700}, {270, 300});
  // The finger moves down by 400 and the road has to follow by more than 300, which leaves room
  // for the distance it takes until a drag is recognised.
  EXPECT_LT(road->position().y, start - 300) << "a finger scrolls it";
  game.press("Go home");
  EXPECT_TRUE(game.sees(UiCanvas_Home));
  EXPECT_THAT(game.errors(), IsEmpty());
}

// --- gadgets

TEST(Gadgets, ShowWhereEachStandsAndTakeExactlyThePrice) {
  Collector game;
  game.passLessons();
  std::vector<GadgetConfigValue>& table = GadgetProgressModule::instance()->gadgetConfigAsset->values;
  // Six gadgets are few enough to write down the complete order of the cards.
  table.resize(6);
  table[1].climb = 30;
  table[1].climbGrowth = 3;
  const GadgetLevelUpCostConfig rare = game.stepFrom(4, Rarity::Rare), epic = game.stepFrom(7, Rarity::Epic);
  // The four owned gadgets stand at the limits: the first is at the highest level with 8 shards
  // left over, the second and the fourth have exactly enough for the next step, and the third is
  // one shard short.
  game.own(skateboard, 13, game.stepFrom(12).cumulativeShards + 8);
  game.own(gloves, 4, rare.cumulativeShards);
  game.own("EQ_20003", 4, rare.cumulativeShards - 1);
  game.own("EQ_20005", 7, epic.cumulativeShards);
  game.press("Gadgets");
  ASSERT_TRUE(game.sees(UiCanvas_Gadgets));
  // Owned gadgets come first, those not yet owned follow, which puts EQ_20005 before EQ_20004.
  EXPECT_THAT(
      cardsOn(UiCanvas_Gadgets), ElementsAre(skateboard, gloves, "EQ_20003", "EQ_20005", "EQ_20004", "EQ_20006"));

  // Builds the text of the shard bar. For a step of 10 shards with 1 missing it is "9/10".
  const auto ofStep = [](const GadgetLevelUpCostConfig& step, std::int32_t missing = 0) {
    return std::to_string(step.shardsToLevelUp - missing) + "/" + std::to_string(step.shardsToLevelUp);
  };
  struct Case {
    // An empty greyButton means that the real upgrade button has to be there; otherwise it is the
    // label of the grey one.
    std::string gadget, kind, shards, greyButton;
  };
  // The gloves come last on purpose of the steps below: they stay selected, so the presses on
  // "Upgrade" are for them.
  for (const Case& one : {Case{skateboard, "Lv13, Run", "8", "Maxed"},
           Case{"EQ_20003", "Lv4, Wall run", ofStep(rare, 1), "Upgrade"},
           Case{"EQ_20004", "Lv6, Run", "-", "Upgrade"},
           Case{"EQ_20005", "Lv7, Walls", ofStep(epic), ""},
           Case{gloves, "Lv4, Climb", ofStep(rare), ""}}) {
    game.press(one.gadget);
    game.picture("gadgets-" + one.gadget);
    EXPECT_THAT(detail(UiCanvas_Gadgets, "Kind"), testing::StartsWith(one.kind));
    EXPECT_EQ(detail(UiCanvas_Gadgets, "Shards/Text"), one.shards);
    EXPECT_EQ(MenuWorld::isSeen("Upgrade"), one.greyButton.empty()) << one.gadget;
    const bool isGrey = MenuWorld::isSeen("No upgrade");
    EXPECT_EQ(isGrey ? detail(UiCanvas_Gadgets, "No upgrade/Label") : "", one.greyButton);
    EXPECT_THAT(markedOn(UiCanvas_Gadgets), ElementsAre(one.gadget));
  }
  EXPECT_EQ(game.gadgets().equipped, "") << "the tab only shows them";
  game.drag({420, 160}, {100, 160});
  EXPECT_LT(engine::Scenes::findByName("EQ_20006")->transform().position().x, 490) << "the cards scroll";

  // One coin below the price must lead to the refusal, the exact price to the confirmation.
  game.progress().resources->value.Set("GOLD", rare.goldToLevelUp - 1);
  game.press("Upgrade");
  game.look(UiCanvas_GadgetNotEnough, "not-enough");
  game.press("Close");
  game.progress().resources->value.Set("GOLD", rare.goldToLevelUp);
  game.press("Upgrade");
  game.look(UiCanvas_GadgetPopup, "confirm");
  game.press("Confirm");
  // Sends the upgrade event once more without a button. The gold is used up by then, so the level
  // must stay at 5 and the purse at 0.
  EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_GadgetUpgrade);
  EXPECT_EQ(game.coins(), 0);
  EXPECT_EQ(game.gadgets().Get(gloves).level, 5) << "a second event buys nothing";
  EXPECT_EQ(game.text(UiCanvas_GadgetUpgraded, "Content/Line"), "Lv5");
  // 16.5 is half of 30 + 3 and 18 is half of 30 + 2 * 3, with the climb and its growth set above.
  EXPECT_EQ(game.text(UiCanvas_GadgetUpgraded, "Content/Boosts/climb/Old"), "16.5%");
  EXPECT_EQ(game.text(UiCanvas_GadgetUpgraded, "Content/Boosts/climb/New"), "18%");
  game.press("Anywhere");
  EXPECT_TRUE(MenuWorld::isSeen("Tabs"));
  const GadgetLevelUpCostConfig next = game.stepFrom(5, Rarity::Rare);
  // The gloves had exactly the shards for the last step, so the bar for the next one starts at 0.
  EXPECT_EQ(detail(UiCanvas_Gadgets, "Shards/Text"), ofStep(next, next.shardsToLevelUp));
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(Gadgets, BeforeARaceThoseOfTheLeagueAreOfferedAndOwnOnesEquipped) {
  Collector game;
  game.passLessons();
  // Brings back the one lesson that this test is about, after all were marked as completed.
  TutorialPlayerProgressModule::Instance()->SetState(TutorialType::SelectSkateboard, TutorialState::Waiting);
  GadgetProgressModule::instance()->gadgetConfigAsset->values.resize(6);
  std::vector<RacesAsset::Race>& races = ResLoad::instance->races->Locations[0].races;
  races[1]._gadgetRecommendations = gloves;
  races[3]._gadgetRecommendations = "EQ_20004";
  game.trophies() = 40;  // the second league, whose race recommends a gadget of the third
  game.own(gloves, 3, 0);
  game.gadgets().SetEquipped(gloves);
  game.own(skateboard, 1, 0);
  game.press("Play");
  game.look(UiCanvas_GadgetSelect, "lesson-select");
  // EQ_20004 is recommended for this race but missing here, as it belongs to a later league.
  EXPECT_THAT(cardsOn(UiCanvas_GadgetSelect), ElementsAre(skateboard, gloves, "EQ_20003"));
  game.press("EQ_20003");
  // EQ_20003 is not owned, so tapping its card must leave the gloves equipped.
  EXPECT_EQ(game.gadgets().equipped, gloves);
  game.press(skateboard);
  EXPECT_EQ(game.gadgets().equipped, skateboard);
  // After the choice the lesson lets only the button to the race through.
  EXPECT_EQ(MenuWorld::filter(), Quennet::Input::ID::Button_Menu_Multiplayer);

  Teacher::Dismiss();
  game.trophies() = 10;
  game.press("Go back");
  ASSERT_TRUE(game.sees(UiCanvas_Home));
  game.press("Play");
  game.look(UiCanvas_GadgetSelect, "select");
  // The recommended gloves now stand before the skateboard, and EQ_20003 is gone because 10
  // trophies are still in the first league.
  EXPECT_THAT(cardsOn(UiCanvas_GadgetSelect), ElementsAre(gloves, skateboard)) << "the second race recommends these";
  EXPECT_TRUE(MenuWorld::isSeen("Recommended"));
  EXPECT_EQ(MenuWorld::filter(), Quennet::Input::ID::None);

  // Locks the gloves again, although the race goes on recommending them. The detour over the home
  // screen then has the cards laid out anew.
  game.own(gloves, 0, 0);
  game.press("Go back");
  ASSERT_TRUE(game.sees(UiCanvas_Home));
  game.press("Play");
  ASSERT_TRUE(game.sees(UiCanvas_GadgetSelect));
  EXPECT_THAT(cardsOn(UiCanvas_GadgetSelect), ElementsAre(skateboard, gloves));
  EXPECT_FALSE(MenuWorld::isSeen("Recommended")) << "he cannot take a locked one";
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(Amounts, AreWrittenInTheSameWayOnEveryScreen) {
  Collector game;
  game.passLessons();
  // All amounts have four digits or more, so that each needs a comma wherever it is shown.
  game.progress().resources->value.Set("LIKE", 1234);
  game.progress().resources->value.Set("GOLD", 12'345);
  game.trophies() = 1000;
  game.own(skateboard, 12, 5000);
  RaceModule::Instance()->likesCurrent = 1234;
  RaceModule::Instance()->SetRaceIndex(RaceModule::Instance()->RacesCount() - 1);
  const std::vector<Reward> gold{{.currency = "Gold", .amount = 1500}};
  const std::vector<Reward> shards{{.rarity = Rarity::Common, .gadget = skateboard, .amount = 1500}};
  const std::pair<GUIPANEL, PanelArgs> screens[] = {{UiCanvas_Home, {}},
      {UiCanvas_VictoryRoad, {}},
      {UiCanvas_Shop, {}},
      {UiCanvas_Gadgets, {}},
      {UiCanvas_GadgetPopup, {{}, {}, std::string("Skateboard"), 12, 2000}},
      {UiCanvas_RaceFinished, {}},
      {UiCanvas_QuitRaceConfirmation, {}},
      {UiCanvas_GetCurrency, {0, gold}},
      {UiCanvas_GetGadget, {0, shards}},
      {UICanvas_GachaSummary, {gold.front(), shards.front()}}};
  int amounts = 0;
  for (const auto& [screen, args] : screens) {
    GUIPanels::instance->ShowGuiPanelAsync(screen, args);
    game.look(screen, "amounts-" + engine::nameOf(screen));
    for (const auto& label : engine::Scenes::findAll<engine::Label>()) {
      // Hidden labels may still hold placeholder text and are left out.
      if (!label->object().activeInHierarchy()) continue;
      // Finds four digits in a row: "1234" and "x1500" fail, "1,234" passes. The excluded
      // characters in front keep colour codes such as #1234ab from counting.
      EXPECT_FALSE(std::regex_search(label->text(), std::regex("(^|[^#0-9a-f])[0-9]{4}")))
          << engine::nameOf(screen) << ", " << Tools::getFullPath(&label->transform()) << ": " << label->text();
      amounts += std::regex_search(label->text(), std::regex("[0-9],[0-9]{3}"));
    }
  }
  // Proves that the screens really showed amounts; on empty screens the check above would pass as
  // well.
  EXPECT_GT(amounts, 30);
}

// --- bags and chests

TEST(RewardChain, CountsUpToWhatIsSavedAndEndsWhateverTheChestHolds) {
  Collector game;
  game.passLessons();
  const std::string bag = "RUN_TRAINING_BAG_COMMON";
  // Exactly one panel may be open, so a reward screen left lying over the home screen is noticed.
  const auto isHomeAgain = [] { return GUIPanels::instance->activePanelCount() == 1 && MenuWorld::isSeen("Tabs"); };

  game.open(UiCanvas_GetChest, {bag, std::vector<Reward>()});
  game.press("Anywhere");
  game.seconds(1);
  EXPECT_TRUE(isHomeAgain()) << "an empty chest";

  // The purse already contains the 105 of the reward, as it does when a chest has been saved
  // before it is shown. The screen therefore has to count from 1,000 up to 1,105 and not beyond.
  game.progress().resources->value.Set("GOLD", 1105);
  game.open(UiCanvas_GetChest, {bag, std::vector<Reward>{{.currency = "Gold", .amount = 105}}});
  game.press("Anywhere");
  // A second tap right behind the first must not skip the screen with the gold.
  game.tap("Anywhere");
  ASSERT_TRUE(game.sees(UiCanvas_GetCurrency));
  std::set<std::string> counted;
  for (int frame = 0; frame < 120; ++frame, game.frames())
    counted.insert(game.text(UiCanvas_GetCurrency, "Content/Purse/Text"));
  // A step is 105 / 10, cut down to 10. That gives the ten values from 1,000 to 1,090, and the
  // last step goes to the exact 1,105 and not to 1,100: eleven in all.
  EXPECT_EQ(counted.size(), 11u);
  EXPECT_THAT(counted, testing::IsSupersetOf({"1,000", "1,010", "1,090", "1,105"}));
  game.press("Anywhere");
  EXPECT_TRUE(isHomeAgain()) << "one reward needs no summary";

  // Of these 43 shards 2 went into reaching level 2. Before the reward of 40 there is 1 left of
  // the 4 needed, afterwards 41, so the text goes from "1/4" to "41/4".
  game.own(skateboard, 2, 43);
  game.open(
      UiCanvas_GetGadget, {0, std::vector<Reward>{{.rarity = Rarity::Common, .gadget = skateboard, .amount = 40}}});
  EXPECT_EQ(game.text(UiCanvas_GetGadget, "Content/Shards/Text"), "1/4");
  EXPECT_FALSE(game.shows(UiCanvas_GetGadget, "Content/Shards/Full"));
  game.seconds(2.4f);
  EXPECT_EQ(game.text(UiCanvas_GetGadget, "Content/Shards/Text"), "41/4");
  EXPECT_TRUE(game.shows(UiCanvas_GetGadget, "Content/Shards/Full"));
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(TrainingBags, TellWhatTheyHoldAndThatTheyMustWait) {
  Collector game;
  PlayerProgress::TimedChestValue& bags = game.progress().timedChest->value;
  bags.Add("CLIMB_TRAINING_BAG_EPIC");
  // The window shows the upper limits of what the bag may hold, hence "x250" and "x3" below.
  const ChestPossibleItems items{.coinMax = 250, .gemMax = 3, .randomStat = {{.draws = 2}}};
  game.open(UICanvas_TimedChestInfo, {0, Rarity::Epic, StatType::climb, items});
  game.look(UICanvas_TimedChestInfo, "bag-info");
  EXPECT_EQ(game.text(UICanvas_TimedChestInfo, "Content/Window/Gold/Text"), "x250");
  EXPECT_EQ(game.text(UICanvas_TimedChestInfo, "Content/Window/Gem/Text"), "x3");
  game.press("Confirm");
  EXPECT_TRUE(bags.GetIsStarted(0));

  // The clock has not moved since the start, so the same slot now leads to the notice and not to
  // the chest.
  game.press("Slot 0");
  game.look(UiCanvas_TrainingBagNotReady, "bag-not-ready");
  const auto picture = [](const engine::Ref<engine::Transform>& part) {
    return part->getComponent<engine::Image>()->sprite();
  };
  // Compares the sprites themselves, so the notice must show the very bag that lies in the slot.
  EXPECT_EQ(picture(game.part(UiCanvas_TrainingBagNotReady, "Content/Window/Bag")),
      picture(engine::Scenes::findByName("Slot 0")->transform().find("Bag")));
  game.press("Confirm");
  EXPECT_TRUE(MenuWorld::isSeen("Tabs"));
  EXPECT_EQ(NavigationBar::type, NavigationBarButtonType::Home);
  EXPECT_THAT(game.errors(), IsEmpty());
}
