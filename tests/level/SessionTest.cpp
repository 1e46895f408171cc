// A run from its start to its end, and what the level does for the runners meanwhile.

#include "engine/audio/AudioClip.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/base/LowerCase.hpp"
#include "engine/content/Preferences.hpp"
#include "engine/graphics/ParticleSystem.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/level/session/CreateGhostController.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/ghosts/GhostDataReader.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/tables/GhostData.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/skills/EmojiTypeFlags.hpp"
#include "game/runner/skills/StatSystem.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "tests/support/RunWorld.hpp"

#include <gmock/gmock.h>

#include <set>

namespace {

namespace Db = Quennet::Database;
using testing::IsEmpty;
using Effect = ResLoad::EffectTemplates;

// Drives the real game through RunWorld: the director brings it to a run or back to the menu, and
// until lets frames pass while a condition is awaited. A test can start several runs in the same
// world, so settings and messages carry over from one to the next.
class RunTest : public testing::Test, protected GameState {
protected:
  static RuntimeStatistics& record() { return *Main::instance->RuntimeStatisticsValues; }
  static bool isBlack() { return LoadingScreenBase::_instance->LoadingScreenVisible(); }

  // Reads the stored runs back through the database's own job. It is executed asynchronously, so
  // frames have to pass until it is done, and its rows are taken only then.
  std::vector<std::shared_ptr<Db::GhostData>> storedRuns() {
    const auto dump = Db::makeJob<Db::DumpGhostDatas>();
    Database::instance->executeAsync(dump);
    EXPECT_TRUE(world.until([&] { return dump->isDone(); }));
    return dump->ghostDatas;
  }

  RunWorld world;
};

}  // namespace

// --- the start

TEST_F(RunTest, BothStartsShowAStandingTrackAndAHeroWhoObeys) {
  for (const Site site : {Site::Brinmoville_Streets, Site::Brinmoville_Rooftops}) {
    ASSERT_TRUE(world.startFreeRun(1, site));
    EXPECT_EQ(level().runDurationMicros, 0);
    // The hero starts near 0, so there has to be a block behind him, too.
    EXPECT_TRUE(level().GetBlockFromPositionZ(-4, false)) << "the camera looks at the ground behind the hero";
    world.seconds(1);
    // The clock counts microseconds. The tolerance of 20,000 is a little more than one frame at 60
    // frames a second.
    EXPECT_NEAR(level().runDurationMicros, 1'000'000, 20'000);
    EXPECT_FALSE(isBlack());
    EXPECT_GT(world.position().z, 15);
    world.swipe(SWIPETYPE::Left);
    world.seconds(0.5f);
    // One swipe to the left from the middle lane ends exactly one lane width away, on the negative
    // side.
    EXPECT_FLOAT_EQ(world.position().x, -LevelController::LaneWidth);
  }
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(RunTest, TheHeroHasTheStatsThatThePlayerGainedInTheMenu) {
  const RaceDirector::Round rounds[] = {{.stats = 40}, {.round = 2, .stats = 50}, {.gadget = "EQ_20001", .stats = 60}};
  for (const RaceDirector::Round& round : rounds) {
    ASSERT_TRUE(world.startRace(round));
    // Each of the three stats has the round's value, so 40 gives a total of 120. The rounds differ
    // in number and gadget to show that neither changes this.
    EXPECT_EQ(world.hero().StatSystem->TotalStat(), 3 * *round.stats);
  }
}

TEST_F(RunTest, NoRunStartsWhenTheMenuIsCalledOnTheWayIn) {
  for (const PLAYMODE mode : {PLAYMODE::free_run, PLAYMODE::multiplayer}) {
    ASSERT_TRUE(world.director.goHome());
    record().SetPlayMode(mode);
    Main::instance->loadLevel();
    // Three frames let the loading of the level get under way, so the menu is called into the
    // middle of it.
    world.frames(3);
    Main::instance->loadMenu("", GAMESTATE::MainMenu);
    ASSERT_TRUE(world.until([] {
      // Checked each time the condition is asked, because a run that starts briefly and is left
      // again would not show at the end.
      EXPECT_FALSE(GameWorld::isState(GAMESTATE::Game));
      return GameWorld::inMenu();
    }));
    // Left behind by a start that was broken off, a stopped clock or an open matchmaking panel
    // would spoil the menu.
    EXPECT_EQ(engine::Time::timeScale(), 1);
    EXPECT_FALSE(GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_Matchmaking));
  }
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(RunTest, AnOpponentWhoseRunCannotBePlayedIsSubstituted) {
  ASSERT_TRUE(world.startRace());
  const auto runOf = [](std::uint8_t character) {
    return GhostDataRecorder::CreateDummyKnockoutData({.characterId = character}, 0, 1, {});
  };
  const Character own = world.hero().currentCharacter;
  // Only the first stream can be shown as it is. The ids 0 and 200 and a stream of forty sevens
  // fall back to the player's own character, so the race still has its opponent.
  const struct {
    Bytes stream;
    Character shown;
  } cases[] = {{runOf(engine::toInt(Character::Mabbet_Colour03_)), Character::Mabbet_Colour03_},
      {runOf(0), own},
      {runOf(200), own},
      {std::make_shared<std::vector<std::uint8_t>>(40, 7), own}};
  for (const auto& c : cases) {
    // This job is not executed. It gets its data and its Done by hand, so the controller job finds
    // a finished read with just the stream of this row.
    const auto read = Db::makeJob<Db::ReadGhostData>(1);
    read->ghostData = std::make_shared<Db::GhostData>(Db::GhostData{.rawData = c.stream});
    read->done = Db::JobDoneBase::Done;
    const auto job = std::make_shared<CreateGhostController>(
        1, 0, read, ResLoad::LoadBundleAssetAsync<engine::Transform>("Templates/GhostPlaybackController", ".template"));
    // The level's queue works while frames pass, so the instance may be used only after IsDone.
    level().MyJobQueue.AddToQueue(job);
    ASSERT_TRUE(world.until([&] { return job->IsDone(); }));
    EXPECT_EQ(job->instance->getComponent<GhostPlaybackController>()->currentCharacter, c.shown);
  }
}

// --- the end

TEST_F(RunTest, AFreeRunEndsOnceAndWithoutComplaint) {
  ASSERT_TRUE(world.startFreeRun());
  level().RunEnded(Analytics::GAME_RESULT::death);
  // Looked at before the second call, so that the first end is shown to be silent by itself.
  EXPECT_THAT(world.errors(), IsEmpty());
  // The second end is refused, and the message names the result that stands before the one that
  // came too late.
  level().RunEnded(Analytics::GAME_RESULT::give_up);
  EXPECT_TRUE(world.logged("RunEnded already called with result death current result give_up"));
}

TEST_F(RunTest, GivingUpIsNotedAsTheLastPlace) {
  ASSERT_TRUE(world.startRace());
  EXPECT_EQ(engine::Preferences::getInt("Attempt_0_1"), 1);
  // Counted before the run ends. Last place is one more than the number of opponents, since the
  // player has to be counted, too.
  const std::size_t opponents = level().multiplayerController->characterSceneObjects.size();
  level().RunEnded(Analytics::GAME_RESULT::give_up);
  EXPECT_EQ(record().multiplayerResults.at(0), RuntimeStatistics::MultiplayerResult::quit);
  EXPECT_THAT(record().multiplayerPlacements, testing::ElementsAre(opponents + 1));
}

TEST_F(RunTest, BehindTheLineAllComeToRestAndTheRunIsStored) {
  ASSERT_TRUE(world.startRace());
  // Set before the goal is reached, because the run is stored at its end.
  Settings::instance->features()->saveOwnGhostDatas = true;
  RaceDirector::startAutopilot();
  ASSERT_TRUE(world.until([] { return level().RunGoalReached; }, 90));
  const float line = world.position().z;
  // The goal counts about 22 units after the start of the finish block.
  EXPECT_NEAR(level().finishBlockPosition.z, line - 22, 3);
  world.seconds(5);
  // The hero runs on behind the line, but after five seconds he is less than 40 units past it.
  EXPECT_THAT(world.position().z - line, testing::AllOf(testing::Gt(0), testing::Lt(40)));
  EXPECT_TRUE(std::ranges::any_of(level().multiplayerController->autopilotControllers,
      [](engine::Ref<AutopilotController> bot) { return bot->Finished; }));
  ASSERT_TRUE(world.director.reachResult());
  EXPECT_GT(RaceModule::Instance()->gameRaceRecords[0].run_duration, 25);

  const auto stored = storedRuns();
  ASSERT_EQ(stored.size(), 1u);
  const GhostDataReader run(stored[0]->rawData, false);
  EXPECT_TRUE(run.IsValid());
  // The player's runs have positive ids; those of bots are negative, as the test of the bots
  // checks.
  EXPECT_GT(run.metaData.runId, 0);
  EXPECT_NEAR(run.metaData.runLength, line, 15);
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(RunTest, TheLineIsCelebratedAndPaidForAsThePlaceDeserves) {
  // Likes are owed after a defeat, and also after a win in round 3. The prize is owed only for
  // that win. A win in round 1 owes nothing, as the next round follows.
  const struct {
    std::int32_t round;
    bool wins, owesLikes, owesPrize;
  } cases[] = {{1, true, false, false}, {1, false, true, false}, {3, true, true, true}, {3, false, true, false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << "round " << c.round << " wins " << c.wins);
    ASSERT_TRUE(world.startRace({.round = c.round}));
    ASSERT_TRUE(world.runTo(1));
    RaceModule::Instance()->SetLikesCurrent(17);
    // Nobody ahead means a win, seven ahead a defeat. It is set just before GameOver, so that the
    // course of the race has no say in it.
    level().multiplayerController->aheadPlayer = c.wins ? 0 : 7;
    world.runner().GameOver();

    EXPECT_EQ(UnclaimedWinnings::Likes(), c.owesLikes ? 17 : 0) << "a kill from now on loses nothing";
    EXPECT_EQ(UnclaimedWinnings::IsPrizeDue(), c.owesPrize);
    // The bool stands for a number here: one living effect after a win, none after a defeat.
    EXPECT_EQ(level().EffectPools[engine::toInt(Effect::Effect_Multiplayer_Qualified)]->AliveObjects.size(), c.wins);
    world.seconds(3);
    // Both sides are truth values, so the line also fails when the winner's music plays after a
    // defeat.
    EXPECT_EQ(engine::lowerCase(AudioSystem::instance->MusicSource()->clip()->name()) == "win_loop", c.wins);
    // Brings this race to its result before the next row starts another one.
    ASSERT_TRUE(world.director.reachResult());
  }
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(RunTest, BotsThatHaveArrivedSeedThePoolWhenThatIsSwitchedOn) {
  ASSERT_TRUE(world.director.goHome());
  Settings::instance->features()->saveBotGhostDatas = true;
  ASSERT_TRUE(world.startRace());
  RaceDirector::startAutopilot();
  ASSERT_TRUE(world.runTo(760));
  // The player is stopped before the line, so bots can arrive while his own run stays unfinished.
  // The run then ends by giving up, and only the runs of those who arrived are stored.
  world.runner().isHaltAllMovement = true;
  ASSERT_TRUE(world.until([] { return level().raceRanking->GetGoalReachedPlayers().size() >= 2; }));
  // Taken right before the end without a frame in between, so no further bot can arrive after the
  // count.
  const std::size_t arrived = level().raceRanking->GetGoalReachedPlayers().size();
  level().RunEnded(Analytics::GAME_RESULT::give_up);

  const auto stored = storedRuns();
  EXPECT_EQ(stored.size(), arrived);
  for (const auto& row : stored) {
    EXPECT_LT(row->runId, 0);
    EXPECT_TRUE(GhostDataReader(row->rawData, false).IsValid());
  }
}

// --- flights

TEST_F(RunTest, AHitThrowsARunnerAsItsKindSays) {
  ASSERT_TRUE(world.startFreeRun());
  // The hero stands still, so the ground under the thrown bodies stays where it is.
  world.runner().isHaltAllMovement = true;
  const BasicRunnerSettings& s = ResLoad::instance->GeneralConfigs->BasicRunnerSettings;
  // The distances come from the settings, so a change of tuning does not break the test. A
  // squished player stays at 1.9, where he was hit, while another runner ends on the ground at 0.
  const struct {
    CollisionAnimType type;
    bool isPlayer;
    float y, z;
  } cases[] = {{CollisionAnimType::Squish_Down, true, 1.9f, 0},
      {CollisionAnimType::Squish_Down, false, 0, -s.colFront2DistanceZ},
      {CollisionAnimType::Col_Front1, true, 0, -s.colFront1DistanceZ},
      {CollisionAnimType::Col_Boost_Basic, true, 2, -s.colBoostBasicDistanceZ}};
  for (const auto& c : cases) {
    const engine::Ref<engine::Transform> body = &engine::SceneObject::create("Body")->transform();
    body->setPosition({0, 1.9f, 0});
    level().FlyCharacter(body, c.isPlayer, c.type, false);
    world.seconds(3);
    EXPECT_NEAR(body->position().y, c.y, 0.01f) << engine::nameOf(c.type);
    EXPECT_NEAR(body->position().z, c.z, 0.01f) << engine::nameOf(c.type);
  }
}

// --- effects and sounds

TEST_F(RunTest, EffectsGoBackToTheirPoolWhenTheirTimeOrTargetIsGone) {
  ASSERT_TRUE(world.startFreeRun());
  world.runner().isHaltAllMovement = true;
  world.seconds(1);
  const ObjectPool& pool = *level().EffectPools[engine::toInt(Effect::Effect_Multiplayer_Qualified)];
  const auto play = [](engine::Ref<engine::Transform> target, float seconds, bool poolOnly) {
    return level().PlayEffect(Effect::Effect_Multiplayer_Qualified, {}, target, {}, seconds, false, false, poolOnly);
  };
  // The pool holds a single effect, and the steps below rely on that: one more at the same time is
  // one too many.
  ASSERT_EQ(pool.CountAvailable(), 1);

  const engine::Ref<EffectPlayer> timed = play({}, 0.5f, true);
  EXPECT_GT(timed->ParticleSystems.at(0)->particleCount(), 0);
  // The only effect is in use, and poolOnly forbids a new one, so nothing is played.
  EXPECT_FALSE(play({}, 0, true));
  world.seconds(0.6f);
  EXPECT_EQ(pool.CountAvailable(), 1);
  // The effect has gone back by itself after 0.5 seconds. Stopping it through the old reference
  // must not put it into the pool twice.
  timed->Stop();
  world.frames();
  EXPECT_EQ(pool.CountAvailable(), 1) << "a second stop does nothing";

  const engine::Ref<engine::SceneObject> target = engine::SceneObject::create("Target");
  const engine::Ref<EffectPlayer> following = play(&target->transform(), 10, false);
  // The pool is empty again, but without poolOnly an extra effect is made. When the target goes,
  // the first returns to the pool and this one is destroyed, so the pool stays at one.
  const engine::Ref<EffectPlayer> extra = play(&target->transform(), 10, false);
  target->transform().setPosition({1, 2, 3});
  world.frames();
  EXPECT_EQ(following->transform().position(), engine::Vector3(1, 2, 3));
  engine::destroyNow(target);
  world.frames(2);
  EXPECT_EQ(pool.CountAvailable(), 1);
  EXPECT_FALSE(extra);

  EXPECT_FALSE(level().PlayEffect(Effect::Effect_Rocket_Fire, {}));
  EXPECT_THAT(world.errors(), testing::ElementsAre("No object pool for effect Effect_Rocket_Fire"));
}

TEST_F(RunTest, EmojisComeOneAfterTheOtherAndOnlyOfTheKindsAskedFor) {
  ASSERT_TRUE(world.startFreeRun());
  const auto count = [](int kind) { return level().emojiParticles.at(kind)->particleCount(); };
  // The flags 2 and 16 are bits 1 and 4, and these bit numbers are the kinds that count looks up.
  // Which of the two comes is left open, so the test adds them up.
  level().PlayEmoji(static_cast<EmojiTypeFlags>(2 | 16), 3, "Well done");
  EXPECT_EQ(count(1) + count(4), 1);
  // The first emoji comes at once and the other two an interval apart each, so two intervals and a
  // little more are enough for all three.
  world.seconds(2 * ResLoad::instance->GeneralConfigs->particleInfo.likesIntervalMin + 0.1f);
  EXPECT_EQ(count(1) + count(4), 3);
}

TEST(LevelController, NoSoundOfAFamilyComesTwiceInARow) {
  using enum AudioEffectClips;
  constexpr AudioEffectClips family[] = {SFX_Window_01, SFX_Window_02, SFX_Window_03};
  AudioEffectClips previous{};
  std::set<AudioEffectClips> heard;
  for (int i = 0; i < 50; ++i) {
    // The call overwrites previous with its choice, so the old value has to be kept for the
    // comparison.
    const AudioEffectClips before = previous;
    EXPECT_NE(LevelController::NextClipRandomize(family, previous), before);
    heard.insert(previous);
  }
  // A set is sorted, so this holds only while the family is listed in the order of the enum.
  EXPECT_THAT(heard, testing::ElementsAreArray(family));
}
