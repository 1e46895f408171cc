/*
 * Checks the home screen in a MenuWorld: the tally of likes, the unlocking of races, training
 * bags, lessons, tokens, skins and tabs. The tests mostly set progress directly in the modules,
 * reopen the home screen so that it takes this up, and let time pass. They then compare the texts
 * shown and the input filter, which tells the one button a lesson allows or None when input is
 * free. Lessons have to wait for tallies and celebrations, so many checks are about order and
 * timing.
 */
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/rewards/StatsTokenConfigAsset.hpp"
#include "game/meta/rewards/TimedChestConfigAsset.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/home/UiContent_Stats.hpp"
#include "game/meta/screens/home/UiContent_TimedChest.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/characters/Character.hpp"
#include "tests/support/CountedAllocations.hpp"
#include "tests/support/MenuWorld.hpp"

using Quennet::Input::ID;

namespace {

// Sets what the home screen reads after a race. The likes are not in the bank yet; that happens
// when the screen is opened again.
void comeHomeWithLikes(MenuWorld& world, std::int32_t likes) {
  RaceModule::Instance()->likesCurrent = likes;
  RaceModule::Instance()->IsRaceCompleted = true;
  world.reopenHome();
}

// Reads the label and not the stored number, so it lags behind while likes are still flying.
std::string likesInTopBar() { return MenuWorld::text("TopBar", "Counters/Area/Likes/Text"); }

engine::Asset<TimedChestConfigAsset> bagTable() {
  engine::Asset<TimedChestConfigAsset> table;
  MetaContent::load(table, "Meta/TimedChestConfigAsset");
  return table;
}

// The lesson needs both parts, a bag to point at and its state set to active.
void giveFirstBag() {
  PlayerProgressModule::instance()->timedChest->value.Add("RUN_TRAINING_BAG_COMMON");
  TutorialPlayerProgressModule::Instance()->SetState(TutorialType::TrainingBag, TutorialState::Active);
}

bool isFingerSeenWithin(MenuWorld& world, float seconds) {
  return world.until([] { return MenuWorld::isSeen("Finger"); }, seconds);
}

// Also true while the panel is still loading, so the effect of a tap can be checked without
// waiting.
bool opens(GUIPANEL screen) { return GUIPanels::instance->isPanelActiveOrLoading(screen); }

}  // namespace

TEST(Home, BanksTheLikesOfARaceOnceAndOpensTheNextRace) {
  MenuWorld world;
  RaceModule& race = *RaceModule::Instance();
  const std::int32_t needed = race.GetRace(1).likesRequirement;
  // One like short of the next race, so this tally must end without unlocking anything. The single
  // like of the second visit then reaches the goal exactly.
  comeHomeWithLikes(world, needed - 1);
  EXPECT_EQ(likesInTopBar(), "0") << "they are still flying";
  EXPECT_EQ(MenuWorld::filter(), ID::None);
  world.seconds(5);
  EXPECT_EQ(likesInTopBar(), std::to_string(needed - 1));
  EXPECT_EQ(race.RaceIndex(), 0);

  comeHomeWithLikes(world, 1);
  EXPECT_EQ(MenuWorld::text("To unlock", "Needs"), std::to_string(needed)) << "the goal before the next one";
  world.tap("Gear");
  EXPECT_FALSE(opens(GUIPANEL::UiCanvas_Settings)) << "not while a race unlocks";
  world.seconds(1.5f);
  EXPECT_EQ(race.RaceIndex(), 1);
  EXPECT_TRUE(MenuWorld::isSeen("New race"));
  EXPECT_TRUE(MenuWorld::isSeen("Play"));
  EXPECT_EQ(MenuWorld::filter(), ID::None);

  // Opened once more without a finished race. The total must stay the same, or the likes would
  // have been banked twice.
  world.reopenHome();
  EXPECT_EQ(likesInTopBar(), std::to_string(needed));
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

// The likes are enough for every race, so the last one is reached and no further goal is shown.
// The filter is LAST during the tally and must then become the lesson's own, not None.
TEST(Home, EndsATallyOfMoreLikesThanItHasIconsAndGivesTheLessonItsFilterBack) {
  MenuWorld world;
  giveFirstBag();
  comeHomeWithLikes(world, 12345);
  EXPECT_EQ(MenuWorld::filter(), ID::LAST);
  world.seconds(5);
  EXPECT_EQ(MenuWorld::filter(), ID::Button_TimedChestClicked);
  EXPECT_EQ(likesInTopBar(), "12,345");
  EXPECT_EQ(RaceModule::Instance()->RaceIndex(), RaceModule::Instance()->RacesCount() - 1);
  EXPECT_FALSE(MenuWorld::isSeen("To unlock"));
}

TEST(Home, CelebratesANewRaceBeforeTheNextLesson) {
  MenuWorld world;
  giveFirstBag();
  comeHomeWithLikes(world, RaceModule::Instance()->GetRace(1).likesRequirement);
  ASSERT_TRUE(world.until([] { return MenuWorld::isSeen("New race"); }, 5));
  // The finger has to stay away for 2.5 seconds after the new race appears and to come within the
  // next 1.5, so between 2.5 and 4 seconds.
  EXPECT_FALSE(isFingerSeenWithin(world, 2.5f));
  EXPECT_TRUE(isFingerSeenWithin(world, 1.5f));
}

TEST(Home, TeachesTheFirstBagWhateverTheClockDoes) {
  MenuWorld world;
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  giveFirstBag();
  // A second bag, in slot 1, gives the user something wrong to tap during the lesson.
  progress.timedChest->value.Add("CLIMB_TRAINING_BAG_LEGENDARY");
  world.reopenHome();
  EXPECT_TRUE(MenuWorld::isSeen("Finger"));
  world.tap("Slot 1");
  EXPECT_FALSE(progress.timedChest->value.GetIsStarted(1)) << "the lesson's bag would have to wait for it";

  world.tap("Slot 0");
  const std::int32_t wait = bagTable()->Get(Rarity::Common).waitInSeconds;
  EXPECT_EQ(MenuWorld::text("Slot 0", "Time"), UiContent_TimedChestSlot::RemainingText(wait));
  EXPECT_FALSE(MenuWorld::isSeen("Finger"));
  world.tap("Slot 1");
  EXPECT_FALSE(opens(GUIPANEL::UiCanvas_TrainingBagNotReady)) << "nothing could close it";

  // The clock goes back a day and then forward by the waiting time only, so it ends far before the
  // moment the bag was due. The bag must be ready all the same.
  MenuWorld::pass(-86400);
  // The game has to see the clock go back. Without this frame both changes would merge into one
  // jump.
  world.frames();
  MenuWorld::pass(wait);
  world.frames();
  EXPECT_TRUE(MenuWorld::isSeen("Finger"));
  world.tap("Slot 0");
  EXPECT_TRUE(progress.timedChest->value.GetEmpty(0));
  EXPECT_EQ(MenuWorld::filter(), ID::None);
  EXPECT_TRUE(PlayerGadgetHelper::IsCanUpgradeEquipped()) << "the next lesson needs that";
  EXPECT_EQ(GadgetProgressModule::instance()->EquippedOrFirstOwn(), GadgetConfigValue::SKATEBOARD_ID);

  // With no likes earned this race is locked, so the lesson must not limit input to a button that
  // is not there. Going back to the first race brings the button and the filter.
  RaceModule::Instance()->SetRaceIndex(1);
  world.reopenHome();
  EXPECT_EQ(MenuWorld::filter(), ID::None) << "a locked race has no button for the gadget lesson";
  world.tap("Previous");
  EXPECT_EQ(MenuWorld::filter(), ID::Button_GoToRace);
}

TEST(Home, ShowsItsBagsWithoutTakingMemory) {
  MenuWorld world;
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  // Replaces the table with fixed waiting times, the last number of each entry, so that the texts
  // below are known.
  bagTable()->values = {{Rarity::Rare, 70, 120}, {Rarity::Epic, 25, 600}, {Rarity::Legendary, 5, 3600}};
  progress.timedChest->value.Add("CLIMB_TRAINING_BAG_LEGENDARY");
  progress.timedChest->value.Add("WALLRUN_TRAINING_BAG_EPIC");
  progress.StartTimeChest(1);
  // Draws the texts once beforehand, so that only the repeated update is counted and not the first
  // filling.
  world.frames();
  const int before = allocations;
  UiContent_TimedChest::instance->onFrame();
  EXPECT_EQ(allocations - before, 0);
  // The bag in slot 0 has not been started and shows its whole wait of 3600 seconds as "1h"; the
  // one in slot 1 has just been started and counts down from 600 seconds.
  EXPECT_EQ(MenuWorld::text("Slot 0", "Time") + ", " + MenuWorld::text("Slot 1", "Time"), "1h, 10m 00s");

  // Collecting empties slot 0, and the next bag takes its place. The text must follow the new bag:
  // 120 seconds, shown as "120s".
  progress.Collect(0);
  progress.timedChest->value.Add("RUN_TRAINING_BAG_RARE");
  world.frames();
  EXPECT_EQ(MenuWorld::text("Slot 0", "Time"), "120s");
}

TEST(Home, BeginsTheGadgetLessonOnlyWhenItCanBeFollowed) {
  MenuWorld world;
  GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  const std::string gloves = "EQ_20002";
  TutorialPlayerProgressModule::Instance()->SetState(TutorialType::UpgradeGadget, TutorialState::Active);
  gadgets.AddLevel(gloves, 3);
  // One point is not enough for the next level and the second one below is, so the lesson may only
  // begin after that.
  gadgets.AddPoints(gloves, 1);
  world.reopenHome();
  EXPECT_EQ(MenuWorld::filter(), ID::None) << "a shard is missing";

  // Sends the openings one after the other with no frame between them, then waits. A home screen
  // that is replaced at once must not leave its lesson's filter on the screen that follows.
  const auto tapTabs = [&](std::initializer_list<GUIPANEL> tabs) {
    for (const GUIPANEL tab : tabs)
      EventHandlerBase::_instance->DefaultBehaviour(ID::Event_OpenPanel, engine::nameOf(tab));
    world.seconds(1);
  };
  gadgets.AddPoints(gloves, 1);
  tapTabs({GUIPANEL::UiCanvas_Home, GUIPANEL::UiCanvas_Events});
  ASSERT_TRUE(opens(GUIPANEL::UiCanvas_Events));
  EXPECT_EQ(MenuWorld::filter(), ID::None) << "the events have no race button";
  tapTabs({GUIPANEL::UiCanvas_Home});
  EXPECT_EQ(MenuWorld::filter(), ID::Button_GoToRace);
}

TEST(Home, TeachesGadgetsAfterTheTokensOrWhereTheNextScreenBegins) {
  MenuWorld world;
  TutorialPlayerProgressModule::Instance()->SetState(TutorialType::UpgradeGadget, TutorialState::Active);
  GadgetProgressModule::instance()->AddLevel("EQ_20002", 3);
  GadgetProgressModule::instance()->AddPoints("EQ_20002", 2);
  const Reward token{.stat = StatType::run, .rarity = Rarity::Common};
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UICanvas_GachaSummary, {token});
  world.seconds(1);
  // The tap is split into its two halves with half a second after each, so that a finger appearing
  // too early would be caught in both.
  for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
    world.application.plantTouch({phase, {270, 480}});
    EXPECT_FALSE(isFingerSeenWithin(world, 0.5f));
  }
  // The filter already names the race button although the finger has not been seen yet. Tapping
  // Play at this point must carry the lesson on to the gadget screen.
  EXPECT_EQ(MenuWorld::filter(), ID::Button_GoToRace);
  world.tap("Play");
  ASSERT_TRUE(opens(GUIPANEL::UiCanvas_GadgetSelect));
  world.seconds(1);
  EXPECT_TRUE(MenuWorld::isSeen("Finger"));
}

TEST(Home, CountsTokensAsTheyArrive) {
  MenuWorld world;
  const Reward token{.stat = StatType::climb, .rarity = Rarity::Rare};
  const std::int32_t points = PlayerProgressModule::instance()->statsTokenConfigAsset->Get(token.rarity).amount;
  // Two tokens each get an icon, while eleven are more than there are icons for.
  for (const std::size_t tokens : {2u, 11u}) {
    const std::string before = MenuWorld::text("Stats", "climb/Points");
    PlayerProgressModule::instance()->AddStat(StatType::climb, points * static_cast<int>(tokens));
    UiContent_Stats::Animate(std::vector(tokens, token));
    world.seconds(0.5f);
    // With two tokens the number must still be the old one after half a second, as it waits for
    // the icons. With eleven it must have changed already.
    EXPECT_EQ(MenuWorld::text("Stats", "climb/Points") == before, tokens == 2) << "those without an icon count at once";
    world.seconds(4);
  }
  // Both rounds together bring 2 + 11 = 13 tokens on top of a starting value of 1. The power
  // starts at 3 and grows by the same amount.
  EXPECT_EQ(MenuWorld::text("Stats", "climb/Points"), std::to_string(1 + 13 * points));
  EXPECT_EQ(MenuWorld::text("Stats", "Power"), std::to_string(3 + 13 * points));
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Home, WearsOnlySkinsThatAreOwned) {
  MenuWorld world;
  PlayerProgress::SkinValue& skins = PlayerProgressModule::instance()->skinsProgress->value;
  skins.Give(SkinID::Mabbet_Colour03_);
  // Only the first argument names a skin that is owned. A negative number, one far too large and a
  // text that is no number must leave the choice as it is.
  for (const char* const arg : {"3", "-1", "2000000000", "x"})
    EventHandlerBase::_instance->DefaultBehaviour(ID::Button_SelectSkin, arg);
  EXPECT_EQ(DataHandler::instance->SelectedCharacter(), Character::Mabbet_Colour03_);
  EXPECT_FALSE(skins.IsAnyNewAlerts());
  world.seconds(0.5f);
  EXPECT_EQ(world.errors(), std::vector<std::string>());

  // A skin that exists but is not owned leads to the screen on how to get it, and what is worn
  // stays.
  EventHandlerBase::_instance->DefaultBehaviour(ID::Button_SelectSkin, "4");
  EXPECT_TRUE(opens(GUIPANEL::UiCanvas_SkinObtainBy));
  EXPECT_EQ(skins.equipped, SkinID::Mabbet_Colour03_);
}

TEST(Home, ShowsTheTabsAndLeavesTheQuitDialogForATapBesideIt) {
  MenuWorld world;
  EXPECT_TRUE(MenuWorld::isSeen("Tabs"));
  // The id tells this very panel from a new one of the same kind, which would look alike on the
  // screen.
  const std::int32_t home = GUIPanels::instance->GetLatestPanel()->id;
  world.tap("Home");
  world.seconds(0.6f);
  EXPECT_EQ(GUIPanels::instance->GetLatestPanel()->id, home) << "it was closed and opened again";
  world.pressBackKey();
  world.seconds(0.6f);
  ASSERT_TRUE(opens(GUIPANEL::UiCanvas_QuitMenu));
  world.tap(engine::Vector2{270, 800});
  world.seconds(0.6f);
  EXPECT_FALSE(opens(GUIPANEL::UiCanvas_QuitMenu));

  world.tap("Gear");
  world.seconds(0.2f);
  EXPECT_FALSE(MenuWorld::isSeen("Tabs"));
  // The tabs would come back with the home screen; the lock has to keep them hidden there too.
  NavigationBar::SetLocked(true);
  world.reopenHome();
  EXPECT_FALSE(MenuWorld::isSeen("Tabs"));
}
