/*
 * Keeps the test's own ledger of what the player has and compares it with the running game and
 * with what a new start would load. open() settles after a restart which of two pages the stored
 * preferences agree with. keep() then runs each frame: it copies the newest page, enters what
 * races and adverts have earned, has account() match every change against those dues, and only
 * then makes the copy the newest page. expectNoDebts() finally demands that nothing earned is
 * still outstanding. A broken rule surfaces as a thrown Mishap.
 */
#include "tests/life/Books.hpp"

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/persistence/tables/AccountData.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/Tools.hpp"
#include "tests/life/Diary.hpp"

#include <algorithm>

using enum Item;
using namespace PlayerProgress;

namespace {

constexpr std::int64_t trophiesForAVictory = 10;
constexpr double secondsToSave = 0.2;  // what is younger may go with a kill

// None of these may ever fall. Gold and Bags are absent because upgrades spend the one and opening
// takes away the other.
constexpr Item growing[] = {
    Likes, Trophies, Power, GadgetLevels, Shards, Skins, Lessons, Age, TutorialDone, GuidesSeen, NextGift, Account};

void expect(bool holds, std::string_view otherwise) {
  if (!holds) throw Mishap(std::string(otherwise));
}

// Zero while the shop is closed or no gift is chosen, so a gift taken then could only pass with no
// likes gained.
std::int64_t giftInSight() {
  const std::int32_t index = MainBase::UserDataInstance()->getInt(IntValues::Shop_FreeItemIndex);
  if (index < 0 || !GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_Shop)) return 0;
  return ResLoad::instance->GeneralConfigs->shop.PossibleFreeItems.at(index).itemValues.at(0).Amount;
}

std::string change(Item item, std::int64_t from, std::int64_t to) {
  return engine::nameOf(item) + " from " + std::to_string(from) + " to " + std::to_string(to);
}

// Among the preferences; empty when there are none.
std::string differences(const Possessions& from, const Possessions& to) {
  std::string text;
  // The order of the enum decides what is compared: a new item placed before Age must also be
  // filled in by count().
  for (Item item = Likes; item < Age; item = static_cast<Item>(engine::toInt(item) + 1))
    if (from[item] != to[item]) text += " " + change(item, from[item], to[item]) + ";";
  return text;
}

// The remainder is taken while the hash is still unsigned, so the result lies between 0 and
// 999,999. Only equality of two such numbers means anything.
std::int64_t hashOf(std::string_view text) { return std::hash<std::string_view>{}(text) % 1'000'000; }

// One way of counting for both the loaded and the running records. It only borrows them, so they
// have to outlive the call of count().
struct Records {
  const ResourcesValue& resources;
  const VictoryRoadValue& road;
  const StatsValue& stats;
  const GadgetPlayerProgressionValue& gadgets;
  const SkinValue& skins;
  const TimedChestValue& bags;
  const TutorialValue& lessons;
  const GameSettingValues& name;
  const RaceRecords& races;

  // Items from Age on stay 0 here; held() adds them afterwards.
  Possessions count() const {
    Possessions has;
    has[Likes] = resources.Likes();
    has[Gold] = resources.coins();
    has[Trophies] = road.trophies;
    has[Power] = stats.Power();
    for (const GadgetProgress& gadget : gadgets.own) {
      has[GadgetLevels] += gadget.level;
      has[Shards] += gadget.points;
    }
    for (std::size_t skin = 1; skin < skins.own.size(); ++skin) has[Skins] += skins.own[skin].level;
    for (const TimedChestEntry& slot : bags.entries) {
      has[Bags] += !slot.IsEmpty();
      // Multiplying before adding makes the position of a slot matter, so two bags that trade
      // places count as a change.
      has[BagSlots] = (has[BagSlots] * 31 + hashOf(slot.chest) + hashOf(slot.started)) % 1'000'000;
    }
    for (const TutorialPhase& lesson : lessons.phases) has[Lessons] += engine::toInt(lesson.state);
    has[WornSkin] = engine::toInt(skins.equipped);
    has[WornGadget] = hashOf(gadgets.equipped);
    has[Name] = hashOf(name.DisplayName());
    has[ChosenRace] = races.raceIndex;
    // These three come from static calls and not from the borrowed records, so stored() and held()
    // read them the same way.
    has[UnclaimedLikes] = UnclaimedWinnings::Likes();
    has[UnclaimedPrize] = UnclaimedWinnings::IsPrizeDue();
    has[UnclaimedTrophies] = UnclaimedWinnings::Trophies();
    return has;
  }
};

// Loads into a fresh object, so the records of the running game stay untouched.
template <class Record> auto saved() {
  Record record;
  record.Load();
  return record.value;
}

// What a new start would find among the preferences.
Possessions stored() {
  // The loaded values are temporaries that live until the end of this statement, which is why
  // count() is called within it.
  return Records{saved<ResourcesPlayerProgress>(),
      saved<VictoryRoadPlayerProgress>(),
      saved<StatsPlayerProgress>(),
      saved<GadgetPlayerProgression>(),
      saved<SkinsPlayerProgress>(),
      saved<TimedChestPlayerProgress>(),
      saved<TutorialPlayerProgress>(),
      saved<PlayerCustomization>(),
      saved<RaceRecordsPlayerProgress>()}
      .count();
}

// What the running game says that he has.
Possessions held() {
  const PlayerProgressModule& progress = *PlayerProgressModule::instance();
  const Records records{progress.resources->value,
      progress.victoryRoadPlayerProgress->value,
      progress.stats->value,
      GadgetProgressModule::instance()->gadgetProgressions->value,
      progress.skinsProgress->value,
      progress.timedChest->value,
      TutorialPlayerProgressModule::Instance()->tutorialPlayerProgress->value,
      progress.customization->value,
      RaceModule::Instance()->RaceRecordPlayerProgress->value};
  Possessions has = records.count();
  const UserDataBase& save = *MainBase::UserDataInstance();
  has[Age] = save.getInt(IntValues::UserAge);
  has[TutorialDone] = save.getIntFlag(IntValueFlag::TutorialDone);
  has[GuidesSeen] = save.getInt(IntValues::FarthestGuide_Seen);
  has[NextGift] = save.getInt(IntValues::Shop_FreeItemTimer);
  has[Account] = MainBase::account->accountId;
  has[Music] = DataHandler::instance->isMusicEnabled();
  has[Sounds] = DataHandler::instance->isEffectSoundsEnabled();
  has[Notifications] = DataHandler::instance->IsNotificationsEnabled();
  has[Consent] = save.getIntFlag(IntValueFlag::ConsentGiven_PersonalizedAds);
  has[Language] = Loc::instance->loadedLang();
  return has;
}

}  // namespace

void Books::open(const Diary& diary) {
  // The pages and offeredLikes outlast a sitting; these flags do not.
  hasBegun = roundWasOver = advertWasRewarded = giftIsEarned = false;
  if (pages[newest].writtenAt == 0) return;
  // The likes of a gift are stored before its waiting time. After a kill in between, the shop still has the gift.
  std::int64_t& likes = pages[newest].has[Likes];
  // With 100 likes on the page, 20 offered and 120 stored, the page is raised to 120. Otherwise
  // the restart would seem to have changed the likes.
  if (diary.wasKilledWhileSaving && stored()[Likes] == likes + offeredLikes) likes += offeredLikes;
  const std::string lost = differences(pages[newest].has, stored());
  if (lost.empty()) return;
  // The kill may have come before the disk had what the newest page says, so the page before it
  // gets a chance. It has to match completely.
  newest = 1 - newest;
  expect(diary.wasKilledWhileSaving && differences(pages[newest].has, stored()).empty(), "the restart changed" + lost);
}

void Books::keep(Diary& diary) {
  const bool isFirst = !hasBegun;
  // Until the main menu is reached nothing is compared or written, and the first page of the
  // sitting waits.
  if (isFirst && !(Main::instance && Main::instance->gameState() == GAMESTATE::MainMenu)) return;
  hasBegun = true;

  Page page = pages[newest];
  const Possessions now = held();
  if (page.writtenAt == 0) page.has = now;
  // Needs the old writtenAt, which tells how fresh a change was at the last page, so it comes
  // before the next line.
  if (isFirst) expectSaveDataKept(page, now, diary);
  page.writtenAt = diary.secondsPlayed;
  // Dues are entered before account() looks at the gains, as both may fall into one frame. The
  // race comes before the advert, which may double its likes.
  noteRaceEnd(page, diary);
  noteAdvert(page, diary);
  if (now.amounts != page.has.amounts) account(page, now, diary);
  // Set after account(), which thereby judges a gift by what the shop offered one frame earlier.
  offeredLikes = giftInSight();
  // The newest page stays whole while the other is overwritten, and the switch comes last. A
  // Mishap thrown above leaves both pages as they were.
  pages[1 - newest] = page;
  newest = 1 - newest;
  diary.wasKilled = diary.wasKilledWhileSaving = false;
}

void Books::expectSaveDataKept(Page& page, const Possessions& now, const Diary& diary) {
  for (Item item = Age; item < COUNT; item = static_cast<Item>(engine::toInt(item) + 1)) {
    // A page written at 100.0 excuses the loss of a change made at 99.9, but not of one made at
    // 99.5.
    const bool grows = std::ranges::count(growing, item) > 0;
    // The likes of a gift are on the disk at once, so its timer has to be.
    const bool wasFresh = page.writtenAt - page.changedAt[engine::toInt(item)] < secondsToSave && item != NextGift;
    // A save that got through before its page was written can only be ahead: for a growing item 6
    // instead of 5 passes, 4 does not.
    const bool diskWasAhead = diary.wasKilledWhileSaving && (!grows || now[item] > page.has[item]);
    expect(now[item] == page.has[item] || (diary.wasKilled && wasFresh) || diskWasAhead || item == Account,
        "the restart changed " + change(item, page.has[item], now[item]));
    // An older Account keeps the page's value, so that account() sees the difference and still
    // rejects a fall.
    if (item != Account || wasFresh) page.has[item] = now[item];
  }
}

// A race that is over at the finish line is earned there. One that he leaves, or that is cut off, brings nothing.
void Books::noteRaceEnd(Page& page, Diary& diary) {
  const engine::Ref<LevelController> level = LevelController::instance;
  const bool isOver = level && level->multiplayerController && level->runEndedCalled &&
                      level->runEndedResult != Analytics::GAME_RESULT::give_up;
  // True only in the first frame of an ended round; the exchange also rearms this once the round
  // is gone.
  if (std::exchange(roundWasOver, isOver) || !isOver) return;
  diary.note(Experience::Round);
  const RaceModule& race = *RaceModule::Instance();
  // A qualified player earns nothing until the last round; one who fails to qualify is paid at
  // once.
  if (race.IsQualify() && race.roundsPassed < RaceModule::RoundCount - 1) return;
  expect(page.likesDue == 0, "another race is over before the likes of the last were paid");
  page.likesDue = race.likesCurrent;
  diary.note(race.IsQualify() ? Experience::Victory : Experience::Defeat);
  if (!race.IsQualify()) return;
  const std::int64_t endOfRoad = PlayerProgressModule::instance()->VictoryRoadAsset()->rewards.back().unlock;
  // This is a total, not a gain. If the road ended at 500, a victory at 495 would lead to 500, not
  // 505.
  page.trophiesWon = std::min(page.trophiesWon + trophiesForAVictory, endOfRoad);
  // page.has is still that of the last frame, so a bag handed over in this one does not fill the
  // slot it needs.
  page.isBagDue = page.has[Bags] < TimedChestValue::MAX;
}

void Books::noteAdvert(Page& page, Diary& diary) {
  const std::shared_ptr<AdToWatch> advert = Main::instance->currentAdToWatch;
  const bool isRewarded = advert && advert->giveReward;
  // An advert counts once, in the frame in which its reward appears.
  if (std::exchange(advertWasRewarded, isRewarded) || !isRewarded) return;
  diary.note(Experience::WatchedAdvert);
  if (advert->adPlacement == AdPlacement::doubleReward) page.likesDue *= 2;
  if (advert->adPlacement == AdPlacement::qualify) page.likesDue = 0;  // the race goes on
  // Any other rewarded advert clears a gift that has not been taken.
  giftIsEarned = advert->adPlacement == AdPlacement::free_shop_item;
}

void Books::account(Page& page, const Possessions& now, Diary& diary) {
  // From here on the page holds the new amounts, and every gain is measured against the frame
  // before.
  const Possessions before = std::exchange(page.has, now);
  const auto gain = [&](Item item) { return now[item] - before[item]; };
  const auto expectOf = [&](Item item, bool holds, std::string_view why) {
    expect(holds, change(item, before[item], now[item]) + ": " + std::string(why));
  };
  // These times let expectSaveDataKept() tell after a kill which changes were too young to be on
  // the disk.
  for (std::size_t item = 0; item < now.amounts.size(); ++item)
    if (now.amounts[item] != before.amounts[item]) page.changedAt[item] = diary.secondsPlayed;
  const std::string unsaved = differences(stored(), now);
  expect(unsaved.empty(), "changed and not saved:" + unsaved);
  for (const Item item : growing) expectOf(item, gain(item) >= 0, "lost");

  // A timer that starts from 0 is merely being set for the first time and is no gift.
  if (gain(NextGift) > 0 && before[NextGift] > 0) {
    // The exchange stands first so that the advert's claim is used up even if the waiting time is
    // over as well.
    const bool isDue = std::exchange(giftIsEarned, false) || before[NextGift] <= Tools::getSecondsSinceEpochNow();
    expectOf(Likes, isDue && gain(Likes) == offeredLikes, "no proper gift");
    diary.note(Experience::Gift);
  } else if (gain(Likes) > 0) {
    // Paid in one sum or not at all: 30 likes doubled by an advert must arrive as 60.
    expectOf(Likes, gain(Likes) == page.likesDue, std::to_string(page.likesDue) + " were due");
    page.likesDue = 0;
  }
  expectOf(Trophies, gain(Trophies) == 0 || now[Trophies] == page.trophiesWon, "not what he has won");
  // The claim is used up only when exactly one bag arrives, so a second bag needs another victory.
  expectOf(Bags, gain(Bags) <= 0 || (gain(Bags) == 1 && std::exchange(page.isBagDue, false)), "no prize was due");

  const bool opensBag = gain(Bags)<0, advances = gain(Trophies)> 0, upgrades = gain(Gold) < 0;
  for (const Item item : {Gold, Power, Shards, Skins})
    expectOf(item, gain(item) <= 0 || opensBag || advances, "from nowhere");
  // The flag counts as 0 or 1: spending gold must bring exactly one level, and without spending
  // there must be none.
  expectOf(GadgetLevels, opensBag || advances || gain(GadgetLevels) == upgrades, "not what he has paid for");
  expectOf(Bags, !opensBag || (gain(Bags) == -1 && gain(Gold) > 0 && gain(Power) > 0), "gone without its contents");
  if (opensBag) diary.note(Experience::Bag);
  if (upgrades) diary.note(Experience::Upgrade);
  if (gain(WornSkin) != 0) diary.note(Experience::Skin);
  if (gain(Language) != 0) diary.note(Experience::Language);
}

// Only reads the newest page, so it can be called repeatedly without settling anything.
void Books::expectNoDebts() const {
  const Page& page = pages[newest];
  expect(page.likesDue == 0, std::to_string(page.likesDue) + " likes were never paid");
  expect(page.has[Trophies] == page.trophiesWon, "trophies were never paid");
  expect(!page.isBagDue, "a bag was never given");
  expect(!giftIsEarned, "an advert brought no gift");
}
