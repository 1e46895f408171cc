/*
 * Plays rewarded videos and interstitials in the served game and checks the reward, the logged
 * events and the return of time, music and input. Some tests use the adverts that appear as a card
 * in the scene; others declare a ScriptedMediation before the game and call the service's
 * listeners themselves. A lost result with ten likes is the usual starting point, and the same
 * checks follow a video that brought nothing. The last two tests call back from other threads, so
 * the frames run afterwards belong to what is tested.
 */
#include "engine/audio/AudioSource.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/services/ads/AdEventListenerBase.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/services/ads/RewardedVideoAd.hpp"
#include "game/services/ads/module/AdsModule.hpp"
#include "tests/services/ServedGame.hpp"

#include <thread>

namespace {

using engine::Time;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

bool seesCard() { return static_cast<bool>(engine::Scenes::findByName("Close advert")); }
bool hearsMusic() { return AudioSystem::instance->MusicSource()->isPlaying(); }
RaceModule& race() { return *RaceModule::Instance(); }

// The result of a round in which the player came last, with ten likes.
void lose(ServedGame& game, std::int32_t round) {
  game.settle();
  // For round 3 this leaves two rounds passed, so the result on show belongs to the third.
  race().SetRoundsPassed(round - 1);
  race().SetPosition(8);
  race().SetLikesCurrent(10);
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_RaceFinished);
  // Drops what has been logged so far, so that a test compares only the events after this point.
  game.newEvents();
}

// Fits only after lose(): the ten likes and the single open panel are the state set up there.
// Three frames pass first, so that an ending handled a little later has taken effect before the
// checks.
void expectNoRewardAndNoPause(ServedGame& game) {
  game.frames(3);
  EXPECT_TRUE(game.isOpen(GUIPANEL::UiCanvas_RaceFinished));
  EXPECT_EQ(GUIPanels::instance->activePanelCount(), 1);
  EXPECT_EQ(race().likesCurrent, 10);
  EXPECT_EQ(race().TotalAdsWatch(), 0);
  EXPECT_EQ(Time::timeScale(), 1);
  EXPECT_TRUE(hearsMusic());
  EXPECT_FALSE(EventHandlerBase::_instance->IsInputBlocked());
}

TEST(Videos, WatchedToTheEndQualifyForTheNextRound) {
  ServedGame game;
  ASSERT_TRUE(game.startRace());
  RaceDirector::startAutopilot();
  ASSERT_TRUE(game.until([] { return RunWorld::level().runEndedCalled; }, 120));
  race().SetPosition(8);
  ASSERT_TRUE(game.director.reachResult());
  game.newEvents();
  game.press("Qualify anyway");
  game.seconds(2);
  game.picture("advert");
  ASSERT_TRUE(seesCard());
  EXPECT_EQ(Time::timeScale(), 0);
  EXPECT_TRUE(Main::instance->ignoresApplicationPause());
  game.tap("End run");  // lies under the card

  ASSERT_TRUE(game.seesGo());
  EXPECT_EQ(race().roundsPassed, 1);
  EXPECT_TRUE(race().gameRaceRecords[0].adswatched);
  EXPECT_EQ(Time::timeScale(), 1);
  // The start and the end are each logged under two names, DefaultRewardedVideo for the
  // mediation's placement and qualify for the game's own.
  EXPECT_THAT(game.newEvents(),
      ElementsAre(R"(ADS_BUTTON_TAP {"placement": "qualify", "type": "video"})",
          R"(ADS_AD_STARTED {"placement": "DefaultRewardedVideo", "type": "rewarded"})",
          R"(ADS_AD_STARTED {"placement": "qualify", "type": "video"})",
          R"(ADS_AD_WATCHED {"precision": "exact", "revenue": "0", "placement": "DefaultRewardedVideo", )"
          R"("type": "rewarded"})",
          R"(ADS_AD_WATCHED {"placement": "qualify", "type": "video"})"));
  // The two properties are joined as text, so "11" means one and one, not eleven.
  EXPECT_EQ(game.userProperty("ads_ended_rewarded") + game.userProperty("total_ads_watched"), "11");
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(Videos, ClosedEarlyGiveNothingAndMayBeWatchedAgain) {
  ServedGame game;
  lose(game, 3);
  // Three videos are started shortly after one another below, which a delay between adverts would
  // prevent.
  SettingsBase::_instance->generalAssetsSettings->delayBetweenAds = 0;
  game.seconds(1.5f);
  game.picture("final-lost");
  for (const bool byKey : {false, true}) {
    game.press("Double likes");
    game.seconds(4);
    ASSERT_TRUE(seesCard());
    EXPECT_FALSE(hearsMusic());
    // The first pass taps the card and the second uses the back key; both ways out must leave the
    // likes alone.
    byKey ? game.pressBackKey() : game.tap("Close advert");
    expectNoRewardAndNoPause(game);
    EXPECT_FALSE(seesCard());
  }

  game.press("Double likes");
  ASSERT_TRUE(game.sees(GUIPANEL::UiCanvas_Home, 6));
  game.seconds(8);
  // The ten likes are doubled once. The two videos closed early add neither likes nor to
  // total_adswatched.
  EXPECT_EQ(RaceUnlocker::Likes(), 20);
  EXPECT_THAT(game.newEvents().back(), HasSubstr(R"("total_likes": 20, "total_adswatched": 1)"));
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(Videos, ThatCannotBeShownLeaveTheGameAsItWas) {
  // Declared before the game, so it is destroyed after it and its listeners stay valid while the
  // game shuts down.
  ScriptedMediation service;
  ServedGame game;
  lose(game, 3);
  SettingsBase::_instance->generalAssetsSettings->delayBetweenAds = 0;
  for (const bool capped : {true, false}) {
    // The first pass has a video that is ready but capped, the second has none ready and no cap.
    // Only the capped one logs an error, hence the single entry expected below.
    service.ready = service.capped = capped;
    game.press("Double likes");
    expectNoRewardAndNoPause(game);
    EXPECT_FALSE(Main::instance->ignoresApplicationPause());
  }
  EXPECT_THAT(service.shown, IsEmpty());
  EXPECT_THAT(game.errors(), ElementsAre(HasSubstr("Can't show placement DefaultRewardedVideo because is capped")));

  service.ready = true;
  game.press("Double likes");
  // A second video is refused while the first is still open, and "another" never appears among the
  // shown placements.
  EXPECT_FALSE(AdsModule::ShowRewardedVideo("another"));
  game.newEvents();
  service.listeners.rewardedVideo->showFailed({509, "No fill"});
  expectNoRewardAndNoPause(game);
  EXPECT_FALSE(Main::instance->ignoresApplicationPause());
  EXPECT_THAT(game.newEvents(),
      ElementsAre(
          R"(ADS_AD_FAILED {"placement": "DefaultRewardedVideo", "type": "rewarded", "reason": "509 : No fill"})",
          R"(ADS_AD_FAILED {"placement": "doubleReward", "type": "video", "reason": "No fill"})"));
  // After the failure a video can be shown again. A placement of blanks reaches the service as an
  // empty name.
  EXPECT_TRUE(AdsModule::ShowRewardedVideo("  "));
  EXPECT_THAT(service.shown, ElementsAre("DefaultRewardedVideo", ""));
}

TEST(Interstitials, AreLoadedOnceAndCountAsAdverts) {
  ServedGame game;
  game.settle();
  EXPECT_FALSE(AdsModule::ShowInterstitial("break"));
  AdEventListenerBase::Instance()->LoadInterstitialAd();
  game.newEvents();
  ASSERT_TRUE(AdsModule::ShowInterstitial("break"));
  ASSERT_TRUE(game.until([] { return !seesCard(); }, 6));
  EXPECT_THAT(game.newEvents(),
      ElementsAre(R"(ADS_AD_STARTED {"placement": "break", "type": "insterstitial"})", StartsWith("ADS_AD_WATCHED")));
  EXPECT_EQ(game.userProperty("ads_ended_interstitial"), "1");
  // Loading again after the first interstitial was shown makes no second one available.
  AdEventListenerBase::Instance()->LoadInterstitialAd();
  EXPECT_FALSE(AdsModule::IsInterstitialAvailable());
}

TEST(ThreadsOfAdverts, EndComesBeforeOneRewardWhateverTheOrder) {
  SilentAttribution& attribution = SilentAttribution::install();
  ScriptedMediation service;
  ServedGame game;
  game.settle();
  // An empty result answers the attribution. What this sets off gets half a second to arrive
  // before the list is cleared.
  attribution.configuration.attributionChanged({});
  game.seconds(0.5f);
  attribution.events.clear();
  std::string heard;
  // Both listeners append to one string, so it shows the order as well as the number of calls:
  // "end reward" allows one end followed by one reward.
  AdsModule::RewardedVideo.OnAdEndSuccess.listen(Main::instance, [&] { heard += "end "; });
  AdsModule::RewardedVideo.OnAdRewarded.listen(Main::instance, [&](const auto& placement) { heard += placement.name; });

  AdMediation::RewardedVideoListener& video = *service.listeners.rewardedVideo;
  for (int advert = 1; advert <= 20; ++advert) {
    Main::instance->WatchAd(AdPlacement::multiply_coins_multiplayer, AdType::video, "", false);
    std::function<void()> first = [&] { video.closed(); };
    std::function<void()> second = [&] {
      service.listeners.impressions->impressionDataReady(ImpressionData{"rewarded_video", "", "", "", 0.0125, 2});
      video.rewarded({"reward", "", 1});
    };
    // Four cases repeat: advert 1 sends the reward first and waits for that thread, 2 closes first
    // with both threads overlapping, 3 sends the reward first and overlaps, 4 closes first and
    // waits.
    if (advert % 2) std::swap(first, second);
    {
      std::jthread one(first);
      if (advert % 4 < 2) one.join();
      // Joined at the closing brace, so both callbacks have returned before the two frames that
      // follow.
      const std::jthread other(second);
      // The impression is certain to be in time only when no frame passes meanwhile.
      if (advert > 5) game.frames(2);
    }
    game.frames(2);
    ASSERT_EQ(std::exchange(heard, ""), "end reward") << advert;
    ASSERT_EQ(Time::timeScale(), 1);
    if (advert == 5) {
      // Advert 5 still runs without frames between its callbacks, so its revenue must come before
      // the watched event and the milestone for five.
      EXPECT_THAT(Texts(attribution.events.end() - 3, attribution.events.end()),
          ElementsAre("0.0125USD", "ADS_AD_WATCHED", "ADS_5_WATCHED"));
    }
  }
  EXPECT_EQ(race().RaceRecordPlayerProgress->value.adsWatchCount, 20);
  EXPECT_EQ(attribution.events.back(), "ADS_20_WATCHED");
  EXPECT_EQ(game.userProperty("ads_lifetime_revenue"), "2");
}

TEST(ThreadsOfAdverts, TheGamesHandlersAlsoTakeTheRewardFirst) {
  ScriptedMediation service;
  ServedGame game;
  lose(game, 3);
  game.press("Double likes");
  std::jthread([] {
    RewardedVideoAd::RewardedEvent();
    RewardedVideoAd::EndedEvent();
  }).join();
  // The callbacks came from another thread and no frame has run since, so the likes are still the
  // old ones; the reward is applied while the next two seconds pass.
  EXPECT_EQ(race().likesCurrent, 10);
  game.seconds(2);
  EXPECT_EQ(RaceUnlocker::Likes(), 20);
  EXPECT_EQ(Time::timeScale(), 1);
  EXPECT_THAT(game.errors(), IsEmpty());

  // A reward for an advert without a placement must leave a line in the log.
  Main::instance->currentAdToWatch->adPlacement = AdPlacement::None;
  RewardedVideoAd::RewardedEvent();
  EXPECT_TRUE(game.logged("Unknow AdType 0"));
}

}  // namespace
