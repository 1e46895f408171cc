/*
 * Checks recorded runs from the recorder to the playback. A run is written by hand with runOf() or
 * taken from a race that was really run. It then goes one of two ways: into the database, from
 * which the next race draws its opponents, or straight to a single controller through play(). In
 * the first way the rows have to be stored before startGhostRace() starts the race; in the second,
 * time passes for the ghost only as far as the test steps it with UpdateManual(). Events carry
 * microseconds, the steps seconds. The course runs along z, with the line at 800 unless a test
 * shortens it.
 */
#include "engine/animation/Animator.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/ghosts/GhostDataReader.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/tables/GhostData.hpp"
#include "tests/opponents/AlteredRuns.hpp"
#include "tests/support/RaceWorld.hpp"

#include <set>

using engine::Vector3;
using Quennet::GhostData::EventType;

namespace {

class Ghosts : public RaceWorld {
protected:
  static GhostDataRecorder& recording() { return *player().ghostDataRecorder; }

  // With the first seed that gives the player such a spot.
  bool startOnSpot(std::int16_t spot) {
    // Each pass starts a whole race, and the one with the right spot is left running for the
    // caller. A start that fails ends the search at once.
    for (std::uint32_t seed = 1; seed < 20 && director.start({.seed = seed}); ++seed)
      if (recording().metaData.spot == spot) return true;
    return false;
  }

  bool startGhostRace() {
    if (!director.goHome()) return false;
    features().spawnOnlyBotsInMultiplayer = false;
    return startOnSpot(3);
  }

  // Rows share arena and qualifier and differ by a rising runId, so one spot may have several
  // runs. The ids are above 0, whereas those of stored bot runs are negative.
  void store(std::int32_t spot, const Bytes& run) {
    using namespace Quennet::Database;
    const GhostData row{.arenaId = 1, .qualifierId = 1, .spot = spot, .runId = ++lastRunId, .rawData = run};
    DatabaseBase::_instance.load()->executeAsync(makeJob<CreateGhostData>(std::make_shared<GhostData>(row)));
  }

  std::int64_t lastRunId = 0;

  // One that the race knows nothing of, and that the test steps itself.
  static GhostPlaybackController& makeGhost() {
    const auto source = ResLoad::LoadBundleAsset<engine::Transform>("Templates/GhostPlaybackController", ".template");
    GhostPlaybackController& ghost = *engine::instantiate(source->object())->getComponent<GhostPlaybackController>();
    ghost.isLocalPlaybackTest = true;
    return ghost;
  }
  static void play(
      GhostPlaybackController& ghost, const Bytes& run, std::int32_t cycle = 0, const Vector3& start = {}) {
    ghost.transform().setPosition(start);
    ghost.Init(std::make_shared<GhostDataReader>(run, false), Character::Mabbet, {}, false, cycle, 0);
  }
};

// endAt() closes the run before it is serialized. The product is computed in 32 bits: 2000 s make
// 2,000,000,000 and still fit, while anything above 2147 s would overflow.
Bytes runOf(const std::function<void(GhostDataRecorder&)>& events, std::int32_t seconds, const Vector3& end) {
  GhostDataRecorder recorder({.characterId = 1}, 0);
  events(recorder);
  recorder.endAt(seconds * 1'000'000, end);
  return recorder.Serialize();
}

// Cuts it, or changes a few bytes or numbers.
void alter(std::vector<std::uint8_t>& run, const GhostDataReader& original, engine::MersenneTwister& chance) {
  // Read as floats these are NaN, both infinities, the largest finite value, another NaN, minus
  // zero, 131072, -131072, the smallest denormal and zero. Read as integers, 0x7FFFFFFF and
  // 0x80000000 are the ends of the signed range.
  constexpr std::uint32_t absurd[] = {
      0x7FC00000, 0x7F800000, 0xFF800000, 0x7F7FFFFF, 0x7FFFFFFF, 0x80000000, 0x48000000, 0xC8000000, 1, 0};
  // One run in forty is cut, possibly to nothing. It returns here because the offsets used below
  // need the full length.
  if (chance.next() % 40 == 0) return run.resize(chance.next() % run.size());
  for (std::uint32_t changes = 1 + chance.next() % 4; changes > 0; --changes) {
    const auto& event = original.events[chance.next() % original.events.size()];
    const std::int32_t size = eventDataLengths(event.eventType);
    if (const std::uint32_t kind = chance.next() % 10; kind == 0) {
      run[chance.next() % run.size()] = static_cast<std::uint8_t>(chance.next());
    } else if (kind < 4) {  // another event of the same length, or another phase
      // The code stands five bytes before the event's data, with the four bytes of its time
      // between. Zero only gets the loop going, which draws from 0 to 39 until a nonzero code has
      // the same data length, so the events behind keep their places. The old code may be drawn
      // again.
      for (std::uint8_t& code = run[event.offset - 5] = 0; code == 0 || eventDataLengths(EventType{code}) != size;)
        code = chance.next() % 40;
      if (size % 4 == 1) run[event.offset] = chance.next() % 12;
    } else {  // its time, or one of its numbers
      // Counts back from the end of the data in steps of four bytes. With 12 bytes of data the
      // result is offset + 8, + 4, + 0 or - 4, the last being the time; an event without data has
      // only its time to change.
      const std::int32_t at = event.offset + size - 4 * (1 + chance.next() % (size / 4 + 1));
      const std::uint32_t value = absurd[chance.next() % std::size(absurd)];
      for (int i = 0; i < 4; ++i) run[at + i] = static_cast<std::uint8_t>(value >> 8 * (3 - i));
    }
  }
  seal(run);
}

}  // namespace

TEST_F(Ghosts, ThePlayersOwnRunIsStoredAndRacedAgainst) {
  struct Moment {
    Vector3 position;
    MOVEMENTSTATE state;
  };
  std::vector<Moment> own;
  ASSERT_TRUE(startOnSpot(2));
  RaceDirector::startAutopilotWithoutBoost(100);
  ASSERT_TRUE(world.until(
      [&] {
        own.push_back({player().Position(), player().MovementState()});
        // From here on he bumps into walls, and climbs them.
        if (player().Position().z > 600) player().getComponent<AutopilotController>()->skill = 0;
        return level().runEndedCalled;
      },
      90));

  ASSERT_TRUE(startGhostRace());
  // He stays at the start, so he cannot finish and end the race while the ghost is still being
  // sampled.
  player().isHaltAllMovement = true;
  world.frames();
  ASSERT_EQ(race().playbackControllers.size(), 1u) << "the other spots have substitutes";
  const GhostPlaybackController& ghost = *race().playbackControllers[0];
  EXPECT_EQ(race().placements[0], &ghost);
  EXPECT_GT(ghost.runId, 0);
  // The one entry stands for the frame that world.frames() has used up, so that an index means the
  // same moment in both lists.
  std::vector<Vector3> replayed(1);
  world.until(
      [&] {
        replayed.push_back(ghost.transform().position());
        return !ghost.isPlaying;
      },
      90);

  EXPECT_NEAR(replayed.size() * GameWorld::frameTime, own.size() * GameWorld::frameTime, 0.2f);
  EXPECT_NEAR(ghost.finalPosZ(), own.back().position.z, 1);
  std::map<MOVEMENTSTATE, int> compared;
  constexpr std::size_t later = 20;  // frames: near the top of a jump, and well up a wall
  // Adding to i, instead of subtracting from the size, keeps the unsigned comparison right for
  // lists shorter than 20 entries.
  for (std::size_t i = 1; i + later < std::min(own.size(), replayed.size()); ++i) {
    const MOVEMENTSTATE state = own[i].state;
    // Only the frame in which a jump or climb begins gets past this. The next frame is compared in
    // all axes, the one 20 frames later in height alone, and only if the state is the same then.
    if (state == own[i - 1].state || (state != MOVEMENTSTATE::Jumping && state != MOVEMENTSTATE::WallClimb)) continue;
    EXPECT_LT(distance(replayed[i + 1], own[i + 1].position), 1.5f) << engine::nameOf(state) << " in frame " << i;
    if (own[i + later].state == state) {
      EXPECT_NEAR(replayed[i + later].y, own[i + later].position.y, 1) << engine::nameOf(state) << " in frame " << i;
    }
    ++compared[state];
  }
  // Without these counts a run with no jump or climb would pass without a single comparison.
  EXPECT_GT(compared[MOVEMENTSTATE::Jumping], 5);
  EXPECT_GT(compared[MOVEMENTSTATE::WallClimb], 0);
}

TEST_F(Ghosts, CountAsAheadWhenTheyCrossedTheLineFirst) {
  ASSERT_TRUE(director.goHome());
  const auto waits = [](GhostDataRecorder& r) { r.SyncPosition_Pos3(30'000'000, 0, 0, 0); };
  const engine::Vector3 atTheLine(0, 0, 799.5f);
  // The player takes longer than 25 s and less than 70 s, so just these two finish before him and
  // he comes third. The other three stand at the start until 30 s.
  store(2, runOf([](GhostDataRecorder&) {}, 20, atTheLine));
  store(1, runOf([](GhostDataRecorder&) {}, 25, atTheLine));
  for (const std::int32_t spot : {0, 4, 4}) store(spot, runOf(waits, 70, atTheLine));
  ASSERT_TRUE(startGhostRace());
  RaceDirector::startAutopilot();
  ASSERT_TRUE(world.until([] { return level().runEndedCalled; }));
  EXPECT_EQ(RaceModule::Instance()->position, 3);
  EXPECT_EQ(level().raceRanking->GetPlayerRanking(), 3) << "as the finish view shows it";

  // Ghosts that have finished are in this list too, without the Dead flag. The two finishers
  // entered it last, in order of arrival, so the last but one is the 20 s run.
  const GhostPlaybackController& winner = *race().playbackControllersDead.at(race().playbackControllersDead.size() - 2);
  EXPECT_FALSE(winner.CheckMovementStateFlag(GhostPlaybackController::Dead));
  EXPECT_NEAR(winner.transform().position().z, 808, 5) << "it has run out";
  const GhostPlaybackController& late = *race().playbackControllers.at(0);
  const float z = late.position.z;
  world.seconds(1);
  EXPECT_GT(late.position.z, z + 10) << "the others run on";
}

// One run was recorded on this course, the other on a longer one.
TEST_F(Ghosts, ArriveAtTheLineOfAShorterCourse) {
  ASSERT_TRUE(director.goHome());
  ResLoad::instance->races->Locations[0].races[0].blockCountPerRound = 7;
  // This is 608. The second run was made for the line at 800; at an even pace it passes 608 after
  // about 19 s, so it too has to count as arrived before the player.
  constexpr float lineZ = 800 - 2 * 96;
  store(2, runOf([](GhostDataRecorder&) {}, 15, {0, 0, lineZ - 0.5f}));
  store(1, runOf([](GhostDataRecorder&) {}, 25, {0, 0, 799.5f}));
  ASSERT_TRUE(startGhostRace());
  RaceDirector::startAutopilot();
  ASSERT_TRUE(world.until([] { return level().runEndedCalled; }));
  EXPECT_NEAR(player().Position().z, lineZ, 2);
  EXPECT_EQ(RaceModule::Instance()->position, 3);
}

// The player's own runs begin on one of four spots, those of bots on one of eight.
TEST_F(Ghosts, AllOpponentsAreDifferentRunsWhileThereAreEnough) {
  ASSERT_TRUE(director.goHome());
  const Bytes run = runOf([](GhostDataRecorder&) {}, 60, {0, 0, 799.5f});
  for (const std::int32_t spot : {0, 0, 0, 3, 3, 7}) store(spot, run);
  features().spawnOnlyBotsInMultiplayer = false;
  // Six runs are stored, so round 1 can fill six of its seven places from them, and the later
  // rounds all of theirs.
  for (const auto& [round, opponents, recorded] : {std::tuple{1, 7, 6}, {2, 5, 5}, {3, 3, 3}}) {
    ASSERT_TRUE(director.start({.round = round}));
    EXPECT_EQ(std::ssize(race().characterSceneObjects), opponents) << "in round " << round;
    std::set<std::int64_t> runs;
    for (const auto& opponent : race().characterSceneObjects) {
      const GhostPlaybackController& ghost = *opponent->getComponent<GhostPlaybackController>();
      // An opponent without a stored run has id 0 and is left out. The set drops repeated ids, so
      // a run used twice would make the count too small.
      if (ghost.runId == 0) continue;
      runs.insert(ghost.runId);
      EXPECT_FALSE(LevelController::IsLaneOutOfBounds(LevelController::GetClosestLane(ghost.position.x)));
    }
    EXPECT_EQ(std::ssize(runs), recorded) << "in round " << round;
  }
}

// How far `y` lies outside of all heights that the runner had within a tenth of a second before or after.
float heightError(const std::vector<Vector3>& own, std::size_t frame, float frameTime, float y) {
  // At 15 frames per second 1.5 + 1 is cut to 2 frames. Both ends of the window are clamped to the
  // list, and taking min() before the subtraction keeps the unsigned index from wrapping below 0.
  const auto reach = static_cast<std::size_t>(0.1f / frameTime + 1);
  const auto first = own.begin() + (frame - std::min(frame, reach));
  const auto last = own.begin() + std::min(frame + reach + 1, own.size());
  const auto [lowest, highest] = std::ranges::minmax_element(first, last, {}, &Vector3::y);
  return std::max({lowest->y - y, y - highest->y, 0.0f});
}

// By the autopilot and by a player who swipes at random, on all sites. GHOST_SEEDS=50 makes it a sweep.
TEST_F(Ghosts, FollowAWildRunToItsEnd) {
  constexpr float frameTimes[] = {1 / 15.0f, 1 / 30.0f, 1 / 60.0f, 1 / 120.0f};
  for (int seed = 1; seed <= countFrom("GHOST_SEEDS", 9); ++seed)
    for (const bool autopilot : {true, false}) {
      const float frameTime = frameTimes[seed % 4];
      SCOPED_TRACE(testing::Message() << (autopilot ? "autopilot" : "random") << ", seed " << seed);
      // The previous pass may have left another frame length, so the race is started with the
      // usual one and then run with that of the seed: 1/30 s for seed 1, 1/15 s for seed 4.
      world.application.setFixedFrameTime(GameWorld::frameTime);
      ASSERT_TRUE(director.start({.race = 1 + seed % 8, .round = 3, .seed = static_cast<std::uint32_t>(seed)}));
      world.application.setFixedFrameTime(frameTime);
      const auto recorder = player().ghostDataRecorder;
      engine::MersenneTwister chance(seed);
      if (autopilot) RaceDirector::startAutopilot();
      std::vector<Vector3> own;
      std::vector<bool> climbs;
      ASSERT_TRUE(world.until(
          [&] {
            if (!autopilot) RaceDirector::swipeAtRandom(chance);
            own.push_back(player().Position());
            climbs.push_back(player().IsIn(MOVEMENTSTATE::WallClimb));
            return level().runEndedCalled;
          },
          240));

      GhostPlaybackController& ghost = makeGhost();
      play(ghost, recorder->Serialize(), 0, own.front());
      float metresOff = 0, metresBehind = 0, worstHeight = 0, secondsAstray = 0, longestAstray = 0;
      std::size_t frame = 1;
      for (; ghost.isPlaying && frame < own.size(); ++frame) {
        ghost.UpdateManual(frameTime, 0);
        const Vector3 at = ghost.transform().position();
        metresOff += (at - own[frame]).xy().length();
        metresBehind += std::abs(at.z - own[frame].z);
        const bool isInAnotherLane = std::abs(at.x - own[frame].x) > LevelController::LaneWidth / 2;
        // Back to 0 as soon as the lane is right again, so the limit holds for one unbroken
        // stretch and not for the sum.
        secondsAstray = isInAnotherLane ? secondsAstray + frameTime : 0;
        longestAstray = std::max(longestAstray, secondsAstray);
        if (!climbs[frame]) worstHeight = std::max(worstHeight, heightError(own, frame, frameTime, at.y));
      }
      // The ghost may stop at most four samples before the runner's last. A ghost that stopped at
      // once could otherwise pass the averages below.
      EXPECT_GT(frame + 5, own.size());
      EXPECT_LT(metresOff / frame, 0.8f);
      EXPECT_LT(metresBehind / frame, 1.5f);
      EXPECT_LT(worstHeight, 2.5f);    // a roof is 4 m high
      EXPECT_LT(longestAstray, 0.4f);  // in another lane than the runner was
    }
}

// Older runs have no event for the roof behind a ramp.
TEST_F(Ghosts, RunOnFromARampsTopUnlessTheyDrop) {
  ASSERT_TRUE(director.start({}));
  GhostPlaybackController& ghost = makeGhost();
  for (const bool drops : {false, true}) {
    const auto climbs = [drops](GhostDataRecorder& r) {
      r.RunningStateEvent(0, 0);
      r.BeginRamp_RampData(0, {{}, 0.3f});
      if (drops) r.Drop_PosY(1'000'000, 4);
      r.BeginRamp_RampData(1'000'000, {{0, 4, 12}, -1});
    };
    play(ghost, runOf(climbs, 5, {0, 0, 100}));
    // One step of two seconds takes in all the events, the last of which are at 1 s. Without a
    // drop the ghost is still at the 4 m of the ramp's top; with one it has reached the ground.
    ghost.UpdateManual(2, 0);
    EXPECT_EQ(ghost.position.y, drops ? 0 : 4);
  }
}

TEST_F(Ghosts, FollowTheArcOfAJumpInFramesOfAnyLength) {
  ASSERT_TRUE(director.start({}));
  GhostPlaybackController& ghost = makeGhost();
  const Bytes run = runOf(
      [](GhostDataRecorder& r) {
        // Playback begins with this event: the jump recorded at 5.5 s comes 0.5 s after Init(),
        // and the five seconds before are not waited for.
        r.RunningStateEvent(5'000'000, 0);
        r.JumpStateEvent_Pos(5'500'000, 0, 0, 0, 10);
        r.MoveRight_PosX(5'500'000, 0);
      },
      7,
      {3, 0, 40});
  const BasicRunnerSettings& settings = *player().Settings;
  const float duration = settings.JumpDistance / player().BaseMovementSpeed();
  for (const float frame : {0.005f, 0.125f}) {
    play(ghost, run);
    for (float seconds = frame; seconds < 0.5f + duration; seconds += frame) {
      ghost.UpdateManual(frame, 0);
      // The part of the jump gone by, held at 0 until take-off. The parabola is 0 at both ends and
      // reaches the full JumpHeight at a share of 0.5.
      const float share = std::max(seconds - 0.5f, 0.0f) / duration;
      ASSERT_NEAR(ghost.transform().position().y, settings.JumpHeight * 4 * share * (1 - share), 0.3f) << seconds;
    }
    EXPECT_EQ(ghost.transform().position().x, 3);
  }

  // From the running event to the end the run lasts 7 - 5 = 2 s. In cycle 1 it ends ten seconds
  // later, at 12 s, which lies between the two steps.
  play(ghost, run, 1);
  ghost.UpdateManual(11.9f, 0);
  EXPECT_TRUE(ghost.isPlaying) << "a cycle later";
  ghost.UpdateManual(0.2f, 0);
  EXPECT_FALSE(ghost.isPlaying);
}

TEST_F(Ghosts, KeepThePaceOfABoostAndLieWhereTheRunnerLay) {
  ASSERT_TRUE(director.start({}));
  GhostPlaybackController& ghost = makeGhost();
  const auto events = [](GhostDataRecorder& r) {
    r.RunningStateEvent(0, 0);
    r.Land_PosY(0, 0);
    // This makes 30 m/s for two seconds, then one second lying at 60, then 20 m/s up to the end.
    r.SyncPosition_Pos3(2'000'000, 0, 0, 60);
    r.SyncPosition_Pos3(3'000'000, 0, 0, 60);
  };
  play(ghost, runOf(events, 5, {0, 0, 100}));
  const std::tuple<float, const char*> moments[] = {{15, "Run"}, {45, "Run"}, {60, "KnockedDown"}, {70, "Run"}};
  int frame = 0;
  for (const auto& [z, pose] : moments) {
    // Stops at frames 30, 90, 150 and 210, that is at 0.5, 1.5, 2.5 and 3.5 s. The expected places
    // follow from the events: 15, 45, 60 and 60 + 0.5 * 20 = 70.
    do {
      ghost.UpdateManual(GameWorld::frameTime, 0);
      world.frames();
    } while (++frame % 60 != 30);
    EXPECT_NEAR(ghost.position.z, z, 1);
    EXPECT_TRUE(ghost.MyAnimator->currentState().isName(pose)) << z;
  }
}

TEST_F(Ghosts, StopAtWhatCannotBePlayed) {
  ASSERT_TRUE(director.start({}));
  GhostPlaybackController& ghost = makeGhost();
  const std::pair<const char*, std::function<void(GhostDataRecorder&)>> cases[] = {
      {"", [](GhostDataRecorder& r) { r.SyncPosition_Pos3(0, NAN, 0, 0); }},
      {"",
          [](GhostDataRecorder& r) {
            r.BeginRamp_RampData(0, {{}, INFINITY});
          }},
      {"Ghost MoveLeft target lane out of bounds. Cycle 0 spot 0 currentLane -3",
          [](GhostDataRecorder& r) {
            // The first three lead from lane 0 to lane -3; the fourth would leave the track and
            // stops the ghost.
            for (int i = 0; i < 4; ++i) r.MoveLeft(0);
          }},
      {"GhostPlaybackController endless loop",
          [](GhostDataRecorder& r) {
            // All are due at time 0, so a single UpdateManual() meets the whole lot.
            for (int i = 0; i < 1001; ++i) r.Slide(0);
          }},
  };
  for (const auto& [error, events] : cases) {
    play(ghost, runOf(events, 10, {}));
    ghost.UpdateManual(0.1f, 0);
    EXPECT_FALSE(ghost.isPlaying) << error;
    // A comparison with NaN is false, so this also fails when a NaN gets into the position.
    EXPECT_LT(ghost.transform().position().length(), 10) << error;
    EXPECT_EQ(world.logged(error), *error != 0) << error;
    world.forgetErrors();
  }
}

TEST_F(Ghosts, AlteredRunsNeverBreakThePlayback) {
  constexpr float seconds = 12;
  ASSERT_TRUE(director.start({}));
  RaceDirector::startAutopilotWithoutBoost(60);
  world.seconds(seconds);
  player().isHaltAllMovement = true;
  recording().endAt(level().runDurationMicros, player().Position());
  const Bytes real = recording().Serialize();
  const GhostDataReader original(real, false);

  GhostPlaybackController& ghost = makeGhost();
  engine::MersenneTwister chance(1);
  int played = 0;
  for (int i = 0; i < 10'000; ++i) {
    // alter() works in place; with a fresh copy for each pass the damage does not add up.
    const Bytes run = copyBytes(*real);
    alter(*run, original, chance);
    play(ghost, run);
    played += ghost.isPlaying;
    ghost.ReadFinalPosZ();
    ghost.UpdateManual(seconds + 1, 0);
    // The sum lets one check cover both values, since a NaN or an infinity in either makes it not
    // finite.
    ASSERT_TRUE(std::isfinite(ghost.transform().position().length() + ghost.finalPosZ())) << i;
    if (i % 500 == 0) world.frames();
  }
  // If Init() refused most of them, the loop would hardly test the playback itself.
  EXPECT_GT(played, 5000);
  world.forgetErrors();
}

TEST_F(Ghosts, ARaceAgainstDamagedAndAbsurdRunsEnds) {
  ASSERT_TRUE(director.goHome());
  const auto nothing = [](GhostDataRecorder&) {};
  store(2, makeBytes({2, 0, 0}));
  store(1, runOf([](GhostDataRecorder& r) { r.metaData.characterId = 255; }, 2, {0, 0, 40}));
  store(0,
      runOf(
          [](GhostDataRecorder& r) {
            r.metaData.customizationSlotChoices.fill(-99), r.metaData.customizationSlotColors.fill(99);
          },
          2,
          {0, 0, 40}));
  // This run ends far beyond the line, and that of spot 6 is at z 900 from the first moment: these
  // are the two ahead of the player. Those that end at z 40 stay behind him.
  store(4, runOf(nothing, 2, {9e5f, -9e5f, 9e5f}));
  store(5, runOf(nothing, 2, {0, NAN, NAN}));
  store(6, runOf([](GhostDataRecorder& r) { r.SyncPosition_Pos3(0, 0, 0, 900); }, 2000, {}));
  ASSERT_TRUE(startGhostRace());
  RaceDirector::startAutopilot();
  ASSERT_TRUE(world.until([] { return level().runEndedCalled; }));
  EXPECT_EQ(race().CurrentPlacement(), 3) << "two have got beyond the line";
  EXPECT_TRUE(director.reachResult());
  EXPECT_FALSE(world.logged("Missing"));
  world.forgetErrors();
}

TEST_F(Ghosts, TheRunsOfBotsAreStoredWhenAsked) {
  using namespace Quennet::Database;
  ASSERT_TRUE(director.goHome());
  features().saveBotGhostDatas = true;
  features().saveOwnGhostDatas = false;
  ASSERT_TRUE(director.start({.round = 3}));
  RaceDirector::startAutopilot();
  ASSERT_TRUE(world.until(
      [] {
        const auto isDone = [](const auto& driver) { return driver->basicRunner->goalReached; };
        // His arrival ends the race and would cut short the runs of bots still on their way. He
        // therefore waits beyond z 790, and as this is evaluated again and again, he goes on once
        // the last of them is in.
        player().isHaltAllMovement =
            player().Position().z > 790 && !std::ranges::all_of(race().autopilotControllers, isDone);
        return level().runEndedCalled;
      },
      90));

  const auto dump = makeJob<DumpGhostDatas>();
  DatabaseBase::_instance.load()->executeAsync(dump);
  ASSERT_TRUE(world.until([&] { return dump->isDone(); }));
  ASSERT_EQ(dump->ghostDatas.size(), 3u);
  for (const auto& row : dump->ghostDatas) {
    const GhostDataReader reader(row->rawData, false);
    EXPECT_TRUE(reader.IsValid() && row->runId < 0);
    EXPECT_EQ(reader.metaData.playerId, reader.metaData.BotPlayerId);
  }
}

TEST_F(Ghosts, AreSeenOnlyNearThePlayer) {
  ASSERT_TRUE(director.goHome());
  store(2,
      runOf(
          [](GhostDataRecorder& r) {
            // After 1.2 s the ghost is back at z 10 and then falls behind by 40 m in 1.8 s, about
            // 22 m/s. So it is near and still ahead at 1.5 s, behind the player at 2.5 s, and at
            // 3.5 s its run is over.
            r.SyncPosition_Pos3(1'000'000, 0, 0, 500);
            r.SyncPosition_Pos3(1'200'000, 0, 0, 10);
          },
          3,
          {0, 0, -30}));
  ASSERT_TRUE(startGhostRace());
  player().isHaltAllMovement = true;
  world.frames(2);
  const GhostPlaybackController& ghost = *race().playbackControllers.at(0);
  world.seconds(1.5f);
  EXPECT_TRUE(ghost.hidden) << "for a second after it was far ahead";
  EXPECT_EQ(race().CurrentPlacement(), 2);
  world.seconds(1);
  EXPECT_FALSE(ghost.hidden);
  world.seconds(1);
  EXPECT_FALSE(ghost.Visuals->object().activeSelf()) << "fallen and passed";
  EXPECT_EQ(race().opponentsAlive, 0);
  EXPECT_EQ(race().CurrentPlacement(), 1);
}

TEST_F(Ghosts, MadeUpRunsAreValidAndPlay) {
  ASSERT_TRUE(director.start({}));
  std::vector<EventType> events;
  // CreateRandom() also reports the types it chose in `events`; the reader has to find the same
  // ones in the same order.
  const GhostDataReader reader(GhostDataRecorder::CreateRandom(300, 300, events, 5, 0).Serialize(), false);
  ASSERT_EQ(reader.events.size(), 300u);
  for (std::size_t i = 0; i < events.size(); ++i) ASSERT_EQ(reader.events[i].eventType, events[i]);
  EXPECT_TRUE(std::ranges::is_sorted(reader.events, {}, &GhostDataReader::PackedEvent::timestampMicros));

  const auto ghost = level().SpawnGhostPlaybackControllers(1, false).at(0)->getComponent<GhostPlaybackController>();
  ghost->UpdateManual(4, 0);
  EXPECT_GT(ghost->MyDataReader->CurrentIndex, 0);
  EXPECT_TRUE(level().SpawnGhostPlaybackControllers(1, true).at(0)->getComponent<GhostPlaybackController>()->isPlaying);
  world.forgetErrors();  // they are made for eleven lanes
}
