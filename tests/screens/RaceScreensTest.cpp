// Each screen by itself, in the real game with its real template.

#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/config/FeatureOnOffAssetBase.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/progress/VictoryRoadTransactor.hpp"
#include "game/meta/rewards/TimedChestConfigAsset.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/race/UiCanvas_RaceFinished.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/race/BillboardSprite.hpp"
#include "game/ui/race/LikeIcon.hpp"
#include "game/ui/race/UiCanvas_ContinueRun.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/ui/race/UiCanvas_MultiplayerLobby.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/tutorials/InvertMasker.hpp"
#include "game/ui/tutorials/TutorialAsset.hpp"
#include "game/ui/tutorials/UICanvas_MenuTutorial.hpp"
#include "game/ui/tutorials/UiCanvas_Guides.hpp"
#include "game/ui/tutorials/UiCanvas_Tutorial.hpp"
#include "game/ui/widgets/FadingGroup.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/PlayedGame.hpp"

#include <gmock/gmock.h>

namespace {

// Plays the real game under gtest: PlayedGame supplies the controls and the clock, and the tests
// set race state by hand, open a screen and read back what it shows. A test starts at home and
// must end with an empty error log, so one that provokes errors on purpose has to call
// forgetErrors() before it returns.
class RaceScreens : public testing::Test, protected PlayedGame {
protected:
  // The fatal assertion keeps a test's body from running when home was not reached, since the
  // bodies assume the menu's objects exist.
  void SetUp() override { ASSERT_TRUE(director.goHome()); }
  void TearDown() override { EXPECT_THAT(errors(), testing::IsEmpty()); }

  // The cast is unchecked, so Screen must be the real class of the panel asked for. Frames run
  // before the return, so callers get a panel that has already been through its first updates.
  template <class Screen = GUIPanelBase> Screen& open(GUIPANEL screen, PanelArgs args = {}) {
    auto& opened = static_cast<Screen&>(*GUIPanels::instance->ShowGUIPanel(screen, std::move(args)));
    frames();
    return opened;
  }
  static RaceModule& race() { return *RaceModule::Instance(); }
  // Puts the race into the state after a finished round without running it. Rounds count from 1
  // here, while roundsPassed holds those before this one: round 3 is stored as 2.
  void endRound(std::int32_t round, std::int32_t place) {
    race().roundsPassed = round - 1;
    race().position = place;
    // Not zero, so that a test which expects the likes to be gone afterwards proves something.
    race().likesCurrent = 64;
    // SetUp leaves the game at home, so the menu's bar and resource display are put away by hand
    // before the result screen opens.
    NavigationBar::SetVisible(false);
    UIController::instance->HideResources();
    open(GUIPANEL::UiCanvas_RaceFinished);
    seconds(1);
  }
  // Searches the scenes by name alone, so a button of the same name on another open screen would
  // count as well.
  static bool offers(std::string_view button) { return static_cast<bool>(engine::Scenes::findByName(button)); }
};

}  // namespace

TEST(RoundResult, NamesEveryPlace) {
  // 11, 12 and 13 are the exceptions: they end in 1, 2 and 3 but take "th", while 22 goes back to
  // the rule of its last digit.
  const std::pair<int, std::string_view> cases[] = {
      {1, "st"}, {2, "nd"}, {3, "rd"}, {4, "th"}, {11, "th"}, {12, "th"}, {13, "th"}, {20, "th"}, {22, "nd"}};
  for (const auto& [place, suffix] : cases)
    EXPECT_EQ(UiCanvas_RaceFinished::GetPlacementOridnal(place), suffix) << place;
}

// The same screen leads on, out or to the prize depending on round and place: sixth is enough in
// round 1, fifth is not in round 2, and in round 3 second place claims while third does not.
TEST_F(RaceScreens, RoundResultOffersOnlyWhatWasEarned) {
  const struct {
    std::int32_t round, place;
    std::vector<std::string> buttons;
  } cases[] = {
      {1, 6, {"Next round", "Give up race"}},
      {2, 5, {"End run", "Qualify anyway"}},
      {3, 3, {"End run", "Double likes"}},
      {3, 2, {"Claim"}},
  };
  SettingsBase::_instance->featuresAssetBase->showAdsEnabled = true;
  for (const auto& [round, place, buttons] : cases) {
    endRound(round, place);
    picture("result-" + std::to_string(round) + "-" + std::to_string(place));
    std::vector<std::string> offered;
    // The vectors are compared with their order, so the names here must stand in the same order as
    // in the cases. A button too many fails just like a missing one.
    for (const char* button : {"Next round", "Give up race", "End run", "Qualify anyway", "Double likes", "Claim"})
      if (offers(button)) offered.emplace_back(button);
    EXPECT_EQ(offered, buttons) << round << ", " << place;
  }
}

TEST_F(RaceScreens, OnlyABeatenHeroLooksSadAndTheTipCoversNothingOfHim) {
  // The bones are looked up once and kept by reference. Both rounds below are shown with this same
  // model, so its pose can be read again after each endRound().
  const engine::Transform& hips =
      *Gval::playerTransform->getComponent<MainCharacterController>()->MainModel->find("Hips");
  const engine::Transform& head = *hips.find("Chest/Head");
  const auto heightOnScreen = [](const engine::Vector3& place) {
    return MainBase::ActiveCamera->worldToScreen(place).y;
  };
  // The beaten case is last place and the other is first. The mouth is tested in both, so a face
  // that is sad all the time fails too.
  for (const auto& [place, isSad] : {std::pair{8, true}, {1, false}}) {
    endRound(1, place);
    // A mouth whose up axis points down is turned over, which makes the smile a frown.
    EXPECT_EQ(head.find("Mouth")->up().y < 0, isSad) << place;
    if (!isSad) continue;
    // Takes position() as the middle of the rectangle: side 1 gives the upper edge and -1 the
    // lower. At y 500 and height 200 these are 600 and 400. A pivot moved off the centre in the
    // template would make the result wrong.
    const auto edgeOf = [](std::string_view path, float side) {
      const auto rect = part(GUIPANEL::UiCanvas_RaceFinished, path)->getComponent<engine::RectTransform>();
      return rect->position().y + side * rect->height() / 2;
    };
    constexpr float capHeight = 0.6f, soleDepth = 0.08f;  // metres above the neck and below the ankle
    // Screen y grows upwards, so the tip's lower edge has to lie above the top of the cap, and
    // further down the card's upper edge below both soles. Each foot is tested because the pose
    // may set one lower than the other.
    EXPECT_GT(edgeOf("Content/Tip", -1), heightOnScreen(head.position() + engine::Vector3::up * capHeight));
    for (const char* const foot : {"LegL/Knee/Foot", "LegR/Knee/Foot"})
      EXPECT_LT(edgeOf("Content/Bottom/Card", 1),
          heightOnScreen(hips.find(foot)->position() - engine::Vector3::up * soleDepth));
  }
}

// The first question is answered with "Keep running" to show that it can be dismissed and asked
// again before the race is really given up.
TEST_F(RaceScreens, GivingUpBetweenRoundsDropsTheLikes) {
  endRound(1, 1);
  press("Give up race");
  press("Keep running");
  press("Give up race");
  press("Really give up");
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_Home));
  // Gives the closing panels time to go; after that home must be the one panel left, with game
  // time running at normal speed.
  seconds(1);
  EXPECT_EQ(GUIPanels::instance->activePanelCount(), 1);
  EXPECT_EQ(engine::Time::timeScale(), 1);
  EXPECT_EQ(PlayerProgressModule::instance()->resources->value.Likes(), 0);
}

TEST_F(RaceScreens, PrizeGivesTrophiesAndABagWhileASlotIsFree) {
  // A reference into the player's progress, so the bags added by later openings of the reward
  // screen show up in it.
  const auto& bags = PlayerProgressModule::instance()->timedChest->value;
  engine::Asset<TimedChestConfigAsset> bagTable;
  MetaContent::load(bagTable, "Meta/TimedChestConfigAsset");
  // Changes the loaded table itself. The 7 comes back as "7s" on the prize, which shows that the
  // screen reads its waiting time from here.
  bagTable->values.front() = {Rarity::Common, 0, 7};
  endRound(3, 1);
  open(GUIPANEL::UiCanvas_RaceRewardScreen);
  seconds(1);
  picture("prize");
  EXPECT_EQ(text(GUIPANEL::UiCanvas_RaceRewardScreen, "Content/Window/Prizes/Trophies/Amount"), "+10");
  EXPECT_EQ(text(GUIPANEL::UiCanvas_RaceRewardScreen, "Content/Window/Prizes/Bag/Time"), "7s");
  EXPECT_EQ(bags.GetChest(0), "RUN_TRAINING_BAG_COMMON");
  EXPECT_TRUE(TutorialPlayerProgressModule::Instance()->IsActive(TutorialType::TrainingBag));

  // Each opening of the reward screen hands out another bag. The first went to slot 0, so these
  // three fill slots 1 to 3, and they must be rarer than the common first one.
  for (const std::int32_t slot : {1, 2, 3}) {
    open(GUIPANEL::UiCanvas_RaceRewardScreen);
    EXPECT_GT(bags.GetRarity(slot), Rarity::Common);
  }
  // The fifth opening finds all four slots taken: the bag has to be hidden and the note about it
  // shown instead.
  GUIPanelBase& prize = open(GUIPANEL::UiCanvas_RaceRewardScreen);
  EXPECT_FALSE(shows(GUIPANEL::UiCanvas_RaceRewardScreen, "Content/Window/Prizes/Bag"));
  // Long enough for the note to fade in, as its alpha is compared with exactly 1 below.
  seconds(1.2f);
  picture("prize-without-bag");
  const auto note = part(GUIPANEL::UiCanvas_RaceRewardScreen, "Content/Window/Prizes/No bag");
  EXPECT_EQ(note->getComponent<engine::CanvasGroup>()->alpha(), 1) << "tells why";
  // Closing the prize is what completes the race; showing it, even five times, is not tested as
  // enough.
  prize.closeButton_Clicked();
  EXPECT_TRUE(race().IsRaceCompleted);
  forgetErrors();  // what follows is the victory road's
}

// Nothing is pressed here: the screen has to count up to the full 137 and then go on to
// matchmaking by itself, raising roundsPassed from 1 to 2 and leaving the likes as they were.
TEST_F(RaceScreens, BetweenRoundsMoreLikesThanIconsStillLeadOn) {
  race().roundsPassed = 1;
  race().likesCurrent = 137;
  open(GUIPANEL::UiCanvas_RaceNextScreen);
  seconds(1.3f);
  picture("next-round");
  EXPECT_TRUE(until([] { return text(GUIPANEL::UiCanvas_RaceNextScreen, "Content/Card/Likes/Count") == "137"; }, 5));
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_Matchmaking));
  EXPECT_EQ(race().roundsPassed, 2);
  EXPECT_EQ(race().likesCurrent, 137);
}

TEST_F(RaceScreens, DisplayShowsWhatItIsTold) {
  constexpr GUIPANEL screen = GUIPANEL::UiCanvas_GamePlay;
  ASSERT_TRUE(director.start({}));
  seconds(1);
  UiCanvas_GamePlay& display = *LevelController::instance->gameplayCanvas;
  // Number and suffix are separate labels in the template, so they are joined before the
  // comparison.
  const auto place = [] {
    return text(screen, "Content/Race/Place/Number") + text(screen, "Content/Race/Place/Suffix");
  };
  // The argument is the number of runners ahead, so the place shown is one higher: 10 ahead gives
  // 11th, none gives 1st.
  for (const auto& [ahead, shown] : {std::pair{10, "11th"}, {0, "1st"}, {2, "3rd"}}) {
    display.UpdateRacePosText(ahead);
    EXPECT_EQ(place(), shown);
  }
  // The count is held between 0 and 6: 9 arrivals show as 6, and -1 shows as 0.
  for (const auto& [arrived, shown] : {std::pair{9, "6"}, {-1, "0"}}) {
    display.UpdateQualifyText(arrived);
    EXPECT_EQ(text(screen, "Content/Race/Qualified/Count"), shown);
  }

  const engine::Vector3 player = RaceDirector::player()->Position();
  const engine::Ref<MainCharacterController> bot = RaceRankingHandling::instance->characterControllers.back();
  // The bot stands 2 to the left and 13.75 ahead. Measured along the track or in a straight line
  // (about 13.9), the distance rounds to 14, and the negative x must light the left arrow alone.
  bot->transform().setPosition(player + engine::Vector3(-2, 0, 13.75f));
  display.TrackAheadOpponents(bot->transform());
  EXPECT_EQ(text(screen, "Content/Race/Ahead/Pill/Distance"), "14m");
  EXPECT_TRUE(shows(screen, "Content/Race/Ahead/Pill/Left"));
  EXPECT_FALSE(shows(screen, "Content/Race/Ahead/Pill/Right") || shows(screen, "Content/Race/Ahead/Pill/Up"));
  display.RefreshBehindOpponentTracker({bot});
  // The marker follows the sideways distance: x -2 from the player becomes -20 on the display,
  // while its height stays at 0.
  const engine::Transform& marker = *part(screen, "Content/Race/Behind")->child(1);
  EXPECT_NEAR(marker.localPosition().x, -20, 0.01f);
  EXPECT_NEAR(marker.position().y, 0, 0.01f);

  display.ActivateGadgetBar("EQ_20004");
  display.UpdateGadgetBar(0.6f, true, true);
  // The second power-up adds nothing: the count available stays at 1.
  display.AddPowerUp();
  display.AddPowerUp();
  EXPECT_EQ(RuntimeStatisticsBase::Get(RUNTIMESTAT::TurboAvailable), 1);
  display.SetRotoInstruction(true);
  seconds(0.5f);
  picture("display-all");

  // German writes the ordinal as a point, so one runner ahead reads "2.". English has to be set
  // again afterwards because the medal below is expected to say "th".
  Loc::instance->setActiveLang("German");
  display.UpdateRacePosText(1);
  EXPECT_EQ(place(), "2.");
  Loc::instance->setActiveLang("English");

  // With game time stopped the result must still come up and the race display still go, so neither
  // may depend on scaled time.
  engine::Time::setTimeScale(0);
  display.HideGameplayUI();
  // 75.5 seconds are 1 minute, 15 seconds and 50 hundredths, shown as "01:15:50".
  display.ShowResults(11, false, 75.5f);
  seconds(1);
  EXPECT_EQ(text(screen, "Content/RaceResultView/Medal/Place"), "11<size=50%>th");
  EXPECT_EQ(text(screen, "Content/RaceResultView/Time"), "01:15:50");
  for (const char* gone : {"Content/Race", "Content/Boost", "Content/Drone hint"}) EXPECT_FALSE(shows(screen, gone));
}

// The bots are ahead by less than a frame's step.
TEST_F(RaceScreens, APhotoFinishShowsThePlaceThatCounts) {
  for (const float lead : {0.1f, 0.3f}) {
    ASSERT_TRUE(director.start({}));
    RaceDirector::startAutopilot();
    // The condition does work as well: until() calls it again and again, and each call sets the
    // bots' speed and place anew until the run has ended.
    const auto keepTogether = [&] {
      const engine::Vector3 player = RaceDirector::player()->Position();
      for (const auto bot : RaceRankingHandling::instance->characterControllers) {
        // The list of runners holds the player too, who must not be slowed or moved.
        if (bot->BasicRunner->IsPlayerController) continue;
        // Up to 10 before the finish the bots run at half speed. From there on they get full speed
        // and are set just ahead of the player, so they all reach the line almost together.
        bot->BasicRunner->GeneralSpeedModifier = player.z > RaceRankingHandling::instance->finishLineZ - 10 ? 1 : 0.5f;
        if (bot->BasicRunner->GeneralSpeedModifier == 1)
          bot->transform().setPosition(player + engine::Vector3::forward * lead);
      }
      return LevelController::instance->runEndedCalled;
    };
    ASSERT_TRUE(until(keepTogether, 120));
    seconds(1);
    // The place on the medal must be the one the race has stored. The "<" that opens the size tag
    // ends the number, so place 1 is not confused with 11.
    EXPECT_THAT(text(GUIPANEL::UiCanvas_GamePlay, "Content/RaceResultView/Medal/Place"),
        testing::StartsWith(std::to_string(race().position) + "<"))
        << lead;
    // Takes this race on to its result screen before the next lead starts another one.
    ASSERT_TRUE(director.reachResult());
  }
}

TEST_F(RaceScreens, ContinueOfferLapsesOrCountsDown) {
  constexpr GUIPANEL screen = GUIPANEL::UiCanvas_ContinueRun;
  const auto continues = [] { return RuntimeStatisticsBase::Get(RUNTIMESTAT::KeepRunningUsed); };
  ASSERT_TRUE(director.startFreeRun(1));
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_GamePlay));
  seconds(1);

  open(screen);
  seconds(2);
  picture("continue");
  // The offer must outlast ten seconds beneath the pause menu, yet be gone half a second after the
  // menu closes, with game time back at 1.
  GUIPanelBase& pause = open(GUIPANEL::UiCanvas_PauseMenu);
  seconds(10);
  EXPECT_TRUE(isOpen(screen));
  pause.Close();
  seconds(0.5f);
  EXPECT_FALSE(isOpen(screen));
  EXPECT_EQ(engine::Time::timeScale(), 1);

  // Left alone, the offer lapses within 5.2 seconds. Neither this lapse nor the one after the
  // pause may count as a continue.
  open(screen);
  seconds(5.2f);
  EXPECT_FALSE(isOpen(screen));
  EXPECT_EQ(continues(), 0);

  UiCanvas_ContinueRun& offer = open<UiCanvas_ContinueRun>(screen);
  // The ad's reward arrives first and the offer's timer runs out right after it. The late timer
  // must not take back the continue that was just earned, nor count it twice.
  offer.AdWatched(AdPlacement::continue_run);
  offer.TimerWaited();
  // The countdown goes from 3 in steps of a second: it shows 2 after 1.5 seconds and is over after
  // 3.2.
  seconds(1.5f);
  EXPECT_EQ(text(screen, "Content/Countdown"), "2");
  seconds(1.7f);
  EXPECT_FALSE(isOpen(screen));
  EXPECT_EQ(continues(), 1);
}

TEST_F(RaceScreens, ContinueOffersFreeRevivesFirstOrAPriceThatRises) {
  constexpr GUIPANEL screen = GUIPANEL::UiCanvas_ContinueRun;
  const auto continues = [] { return RuntimeStatisticsBase::Get(RUNTIMESTAT::KeepRunningUsed); };
  ASSERT_TRUE(director.startFreeRun(1));
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_GamePlay));
  // One free revive: the first offer uses it up, so the second may no longer show "Revive".
  MainBase::UserDataInstance()->setInt(IntValues::FreeRevivesCount, 1);
  open(screen);
  press("Revive");
  press("Skip");
  EXPECT_EQ(continues(), 1);
  seconds(0.5f);
  open(screen);
  EXPECT_FALSE(offers("Revive"));
  press("Decline");

  MainBase::UserDataInstance()->setIntFlag(IntValueFlag::No_Ads_Bought, true);
  // The price is picked by the continues already used. The revive was one, so the first paid offer
  // takes the second entry, 0, shown as "Free". The next takes 800, and the one after it, past the
  // end of the list, stays at 800.
  ResLoad::instance->GeneralConfigs->ContinueRunCostsWithoutAds = {100, 0, 800};
  for (const std::string price : {"Free", "800", "800"}) {
    seconds(0.5f);
    open(screen);
    seconds(0.5f);
    picture("continue-for-" + price);
    EXPECT_EQ(text(screen, "Content/Window/Pay/Text"), price);
    EXPECT_EQ(offers("Coin"), price != "Free");
    EXPECT_FALSE(offers("Video") || offers("Go on"));
    press("Pay");
  }
  // The revive and three paid continues; the declined offer does not count.
  EXPECT_EQ(continues(), 4);
}

TEST_F(RaceScreens, AnAutomaticContinueLeavesTheRunGoingAndItsDisplayPressable) {
  ASSERT_TRUE(director.startFreeRun(1));
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_GamePlay));
  seconds(1);
  // Stops the hero by hand, then resumes him without the offer screen. He must gain another 10 of
  // track, and it counts as a continue used.
  hero().SetState(MainCharacterController::CharacterState::Paused);
  hero().AutoResumeRun();
  const float stoppedAt = position().z;
  EXPECT_TRUE(runTo(stoppedAt + 10, 6));
  EXPECT_EQ(RuntimeStatisticsBase::Get(RUNTIMESTAT::KeepRunningUsed), 1);
  // The display has to be the one panel open, since a leftover one could catch the press on the
  // pause button that follows.
  EXPECT_EQ(GUIPanels::instance->ActivePanelsDebug(), "UiCanvas_GamePlay");
  press(UIController::instance->PauseButton->name());
  EXPECT_TRUE(sees(GUIPANEL::UiCanvas_PauseMenu, 1));
}

TEST_F(RaceScreens, GameOverLeadsToAnotherFreeRunAndHome) {
  ASSERT_TRUE(director.startFreeRun(1));
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_GamePlay));
  // Refers to the level of the first run. It turns empty once that level is destroyed, so waiting
  // for this keeps the old run's display from passing for the new one.
  const engine::Ref<LevelController> first = LevelController::instance;
  open(GUIPANEL::UiCanvas_GameOver);
  seconds(2);
  picture("game-over");
  press("Restart");
  ASSERT_TRUE(until([&] { return !first; }));
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_GamePlay));
  seconds(1);
  open(GUIPANEL::UiCanvas_GameOver);
  pressBack();
  EXPECT_TRUE(sees(GUIPANEL::UiCanvas_Home));
}

TEST_F(RaceScreens, PodiumPlacesThePlayerAndLeadsToTheReward) {
  constexpr GUIPANEL screen = GUIPANEL::UiCanvas_MultiplayerPodiumScreen;
  ASSERT_TRUE(director.start({}));
  // Fifth has no step on the podium and gets a line of its own; second stands on it, so that line
  // must vanish and the sign of step 2 must read "You".
  Main::instance->RuntimeStatisticsValues->multiplayerPlacements = {5};
  open(screen);
  EXPECT_EQ(text(screen, "Content/Bottom/Own place"), "5. You");
  Main::instance->RuntimeStatisticsValues->multiplayerPlacements = {2};
  open(screen);
  seconds(5.2f);
  picture("podium");
  EXPECT_FALSE(shows(screen, "Content/Bottom/Own place"));
  EXPECT_EQ(engine::Scenes::findByName("Sign 2")->getComponent<engine::Label>()->text(), "You");

  // Set before "Go on", because the reward screen is what moves the race's likes into the player's
  // resources.
  race().likesCurrent = 23;
  press("Go on");
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_MultiplayerRewardScreen));
  EXPECT_EQ(PlayerProgressModule::instance()->resources->value.Likes(), 23);
  seconds(1);
  picture("likes-reward");
  press("Run again");
  EXPECT_TRUE(sees(GUIPANEL::UiCanvas_Home));
}

TEST_F(RaceScreens, LobbyCountsUpToAllRunnersAndNoFurther) {
  using Status = UiCanvas_MultiplayerLobby::LoadingStatus;
  constexpr GUIPANEL screen = GUIPANEL::UiCanvas_MultiplayerLobby;
  // Opened with 3, the lobby has to reach "4/4" after four status reports: the total is one more
  // than the argument, and the count ends there.
  auto& lobby = open<UiCanvas_MultiplayerLobby>(screen, UiCanvas_MultiplayerLobby::GetArgs(3));
  for (const Status status : {Status::Started, Status::PlayersLoaded, Status::SiteLoaded, Status::BlocksLoaded})
    lobby.UpdateLoadingStatus(status);
  seconds(0.5f);
  picture("old-lobby");
  EXPECT_EQ(text(screen, "Content/Count"), "4/4");
}

TEST_F(RaceScreens, GuidesPlayInTheirOrderAndGoHomeBeforeTheyBore) {
  const auto isFoggy = [] { return engine::Graphics::isGlobalKeywordEnabled("IMAGE_BASED_FOG_ON"); };
  // The fog keyword is global and outlives a screen, so its state is noted first and must be the
  // same once the guides are over.
  const bool wasFoggy = isFoggy();
  open(GUIPANEL::UiCanvas_Guides);
  for (const GUIDE guide : {GUIDE::Guide_A_Basics, GUIDE::Guide_B_Advanced}) {
    ASSERT_TRUE(until([&] { return GuideHolder::guide == guide; }, 5));
    int shots = 0;
    // Ends when the guide changes or the screen closes. The limit of 60 lies above the 50 allowed
    // below, so a guide that hangs fails the check instead of looping on; 50 shots of half a
    // second make 25 seconds.
    for (; isOpen(GUIPANEL::UiCanvas_Guides) && GuideHolder::guide == guide && shots < 60; ++shots) {
      picture(engine::nameOf(guide) + "-" + std::to_string(shots));
      seconds(0.5f);
    }
    EXPECT_LE(shots, 50) << "of half a second, " << engine::nameOf(guide);
  }
  EXPECT_TRUE(isOpen(GUIPANEL::UiCanvas_Home));
  EXPECT_EQ(isFoggy(), wasFoggy);
  seconds(1);
  picture("home-after-guides");
}

TEST_F(RaceScreens, AGuideWithoutATemplateDoesNotHoldUpTheRace) {
  open(GUIPANEL::UiCanvas_Guides, UiCanvas_Guides::GetArgs(true, GUIDE{3}));
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_Home));
  // Errors are expected from a guide that cannot be shown. They are dropped here so that TearDown
  // judges only the way into the race.
  forgetErrors();
  press("Play");
  EXPECT_TRUE(sees(GUIPANEL::UiCanvas_Matchmaking, 2));
}

TEST_F(RaceScreens, ACardHoldsTheRunUntilItIsClosed) {
  ASSERT_TRUE(director.startFreeRun(1));
  ASSERT_TRUE(sees(GUIPANEL::UiCanvas_GamePlay));
  open(GUIPANEL::UiCanvas_Tutorial, UiCanvas_Tutorial::GetArgs(UiCanvas_Tutorial::TutorialType::Stunt));
  seconds(1);
  picture("card");
  // The card stops game time, yet the press and the waiting after it still work. Closing it must
  // bring time back to 1 and remove the tutorial system.
  EXPECT_EQ(engine::Time::timeScale(), 0);
  press("Understood");
  seconds(1);
  EXPECT_EQ(engine::Time::timeScale(), 1);
  EXPECT_FALSE(TutorialSystem::instance);
}

TEST_F(RaceScreens, MenuTutorialLetsOnlyItsButtonBePressed) {
  constexpr IntValueFlag seen = IntValueFlag::CharacterUpgradeTutorialSeen;
  for (const bool cutout : {false, true}) {
    seconds(1);
    // Looked up anew in each pass, as the first pass leaves home and opens it again. The flag is
    // cleared for the same reason: finishing the tutorial sets it.
    const engine::Ref<engine::Transform> gear = engine::Scenes::findByName("Gear")->transform();
    MainBase::UserDataInstance()->setIntFlag(seen, false);
    open(GUIPANEL::UICanvas_MenuTutorial,
        UICanvas_MenuTutorial::GetArgs(seen, {{gear}, {gear->child(0)}}, 1, cutout, false));
    // This press has to be swallowed: the tutorial must still be open after it. The tap on the
    // gear goes by position, so it has to get through the overlay like a finger's.
    press("Play");
    picture(cutout ? "menu-tutorial-cutout" : "menu-tutorial");
    ASSERT_TRUE(isOpen(GUIPANEL::UICanvas_MenuTutorial));
    tap(gear->position().xy());
    EXPECT_EQ(GUIPanels::instance->ActivePanelsDebug(), "UiCanvas_Settings");
    EXPECT_TRUE(MainBase::UserDataInstance()->getIntFlag(seen));
    open(GUIPANEL::UiCanvas_Home);
  }
}

TEST_F(RaceScreens, AMenuTutorialStartsOnlyWhereItBelongsAndUntilItIsSeen) {
  constexpr IntValueFlag seen = IntValueFlag::CharacterUpgradeTutorialSeen;
  constexpr GUIPANEL home = GUIPANEL::UiCanvas_Home;
  const auto asset = ResLoad::LoadBundleAsset<TutorialAsset>("XFiles/TutorialAsset", ResLoad::AssetExtension);
  // Makes this tutorial the asset's only one and clears the log first, so that logged() afterwards
  // sees just the messages of this attempt.
  const auto starts = [&](const TutorialAsset::MenuTutorial& tutorial) {
    asset->menuTutorials = {tutorial};
    forgetErrors();
    TutorialSystem::GetOrCreateInstance()->TryShowMenuTutorial(seen);
    return GUIPanels::instance->isPanelActiveOrLoading(GUIPANEL::UICanvas_MenuTutorial);
  };
  // Each entry breaks one rule: none saved under this flag, two panels wanted where one is open,
  // an unknown method, one with parameters, and one that returns the wrong type.
  const std::pair<TutorialAsset::MenuTutorial, std::string> refused[] = {
      {{}, "Tutorial not found with saveValue: CharacterUpgradeTutorialSeen"},
      {{seen, home, "MultiplayerTutorialTargets", 2}, "Unallowed count of panels"},
      {{seen, home, "Targets", 1}, "Needed method for tutorial not found: Targets"},
      {{seen, home, "MoveIndex", 1}, "takes parameters"},
      {{seen, home, "DoVictoryRoad", 1}, "Invalid return type"},
  };
  for (const auto& [tutorial, error] : refused) {
    EXPECT_FALSE(starts(tutorial)) << error;
    EXPECT_TRUE(logged(error)) << error;
  }
  EXPECT_FALSE(starts({seen, GUIPANEL::UiCanvas_Shop, "MultiplayerTutorialTargets", -1}));

  const TutorialAsset::MenuTutorial proper{seen, home, "MultiplayerTutorialTargets", 1};
  EXPECT_TRUE(starts(proper));
  ASSERT_TRUE(sees(GUIPANEL::UICanvas_MenuTutorial));
  // Home, the tutorial and this panel make 3. Allowed are 2: the 1 of the entry and the tutorial
  // itself.
  open(GUIPANEL::UiCanvas_RateMe).Close();
  EXPECT_TRUE(logged("Active panels count: 3. Allowed count: 2"));
  MainBase::UserDataInstance()->setIntFlag(seen, true);
  // Once seen, even the proper tutorial stays away. starts() also clears the panel count message,
  // which would otherwise fail TearDown.
  EXPECT_FALSE(starts(proper));
}

TEST_F(RaceScreens, SpotlightGlidesOntoItsTarget) {
  seconds(1);
  const auto target = engine::Scenes::findByName("Play")->getComponent<engine::RectTransform>();
  const auto cutout = InvertMasker::Instance->transform().find("Cut-out")->getComponent<engine::RectTransform>();
  InvertMasker::Instance->SetTarget(target);
  seconds(0.25f);
  // Halfway through, the cut-out must still be far larger than the button, so it cannot simply
  // jump there. At rest it is 20 wider than its target.
  EXPECT_GT(cutout->height(), target->height() + 100);
  seconds(0.3f);
  picture("spotlight");
  EXPECT_NEAR(cutout->width(), target->width() + 20, 0.01f);
  EXPECT_NEAR(cutout->position().y, target->position().y, 0.01f);
  InvertMasker::Instance->ClearTarget();
  frames();
  EXPECT_FALSE(cutout->object().activeSelf());
}

TEST_F(RaceScreens, BillboardBeginsAtTheFrameOfItsPlaceAlsoBehindTheStart) {
  // Hides the picture() helper within this test.
  const auto picture = engine::SceneObject::create("Billboard");
  picture->transform().setPosition({0, 0, -2});
  const auto renderer = picture->addComponent<engine::MeshRenderer>();
  renderer->setSharedMaterial(engine::Material::create("Unlit"));
  BillboardSprite& sheet = *picture->addComponent<BillboardSprite>();
  sheet.AnimationImages = 8;
  sheet.TilingX = 4;
  sheet.TilingY = 2;
  // This is the time of one frame, not of the whole sheet. The samples at 0.75 and 2.25 seconds
  // fall in the middle of steps one and four, away from a change. Three steps on from column 1,
  // the offset wraps from (0.25, 0.5) to (0, 0).
  sheet.AnimDuration = 0.5f;
  const auto frame = [&] { return renderer->material()->textureOffset(engine::Material::mainTexture); };
  seconds(0.75f);
  EXPECT_EQ(frame(), engine::Vector2(0.25f, 0.5f));
  seconds(1.5f);
  EXPECT_EQ(frame(), engine::Vector2(0, 0));
}

TEST_F(RaceScreens, LikeIconSetsOffSlowlyAndStaysAtItsGoal) {
  const auto icon = engine::SceneObject::create("Like")->addComponent<LikeIcon>();
  icon->Animate({}, {80, 0, 0}, 1);
  seconds(0.5f);
  // Half the time gives 80 × 0.5³ = 10, where an even pace would give 40. Half a second past the
  // end it must rest at exactly 80.
  EXPECT_NEAR(icon->transform().localPosition().x, 10, 0.1f);
  seconds(1);
  EXPECT_EQ(icon->transform().localPosition().x, 80);
}
