// The runner's rules of speed and of changing states, and what no block of ours asks of it.
#include "engine/animation/Animator.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/input/InputActions.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/tables/GadgetConfigAsset.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/runner/drone/RotoNPC.hpp"
#include "game/runner/skills/GadgetData.hpp"
#include "game/runner/skills/LikesSystem.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "tests/runner/Course.hpp"
#include "tests/support/CountedAllocations.hpp"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

namespace {

using enum SWIPETYPE;
using State = MOVEMENTSTATE;

// Makes a question that can be handed to play or until, which ask it after each frame. The state
// is captured by value, since the parameter is gone by then; isIn(state)() asks at once.
auto isIn(State state) {
  return [state] { return Course::runner().IsIn(state); };
}

}  // namespace

// --- speed

TEST(RunnerSpeed, APadFadesOutAndTheNextOneBeginsAnew) {
  Course course;
  BasicRunnerController& runner = course.runner();
  course.lay({">"});
  const Multiplayer& rules = *ResLoad::instance->multiplayer;
  const float usual = runner.CurrentMovementSpeed();
  // Waits until the pad has just taken hold, so that the fading is timed from its beginning.
  ASSERT_TRUE(course.until([&] { return runner.LaneSpeedUpModifier != 1; }, 2));
  EXPECT_NEAR(runner.CurrentMovementSpeed(), usual * (1 + rules.SpeedUpMultiplierAdd), 0.3f);
  course.seconds(rules.SpeedChangerDuration / 2);
  // The extra speed fades evenly: if a pad adds 0.5, the factor is 1.5 at first and 1.25 after
  // half the time.
  EXPECT_NEAR(runner.CurrentMovementSpeed(), usual * (1 + rules.SpeedUpMultiplierAdd / 2), 0.3f);
  // Half of the first pad's push is still there. It must be dropped and not added in, so the speed
  // below is that of the brake alone.
  runner.OnSpeedTrigger(GLOBALTYPE::SlowDownTrigger);
  EXPECT_NEAR(runner.CurrentMovementSpeed(), usual * (1 + rules.SpeedDownMultiplierAdd), 0.3f);
  course.seconds(rules.SpeedChangerDuration + 0.1f);
  // Compared exactly, because a modifier that only came close to 1 would leave the hero a little
  // off his speed for good.
  EXPECT_EQ(runner.CurrentMovementSpeed(), usual);
  EXPECT_EQ(runner.GetAnimator()->speed(), 1);
}

TEST(RunnerSpeed, AGadgetsBoostLeavesNoBrakeBehind) {
  Course course;
  course.lay({"//##"});
  // Read before the boost is set. The speed must come back to exactly this value after a ramp and
  // roofs have been crossed with the boost on.
  const float usual = course.runner().CurrentMovementSpeed();
  course.runner().SetGadgetBoostModifier(1.2f);
  course.play(50);
  course.runner().SetGadgetBoostModifier(1);
  EXPECT_EQ(course.runner().CurrentMovementSpeed(), usual);
}

TEST(RunnerSpeed, HoldingBoostsUntilTheBreathIsGoneAndThenItRunsOn) {
  Course course(PLAYMODE::multiplayer);
  BasicRunnerController& runner = course.runner();
  course.lay({"."});
  const GeneralConfigsAsset::BoosterInfo& booster = ResLoad::instance->GeneralConfigs->boosterInfo;
  const float usual = runner.CurrentMovementSpeed();
  course.hold();
  // The boost needs a moment to build up, so the speed is read after 1.2 s of holding.
  course.seconds(1.2f);
  EXPECT_NEAR(runner.CurrentMovementSpeed(), usual * (1 + booster.speedBoostMultiplier), 0.5f);

  ASSERT_TRUE(course.until([&] { return course.level().playerSkills->isOutOfStamina; }, 3));
  course.release();
  // Out of breath, the hero stands still for at least a second. Some 2.3 s after the release he
  // must be running at his usual speed again.
  const float z = course.place().z;
  course.seconds(1);
  EXPECT_NEAR(course.place().z, z, 0.1f);
  course.seconds(1.3f);
  EXPECT_EQ(runner.CurrentMovementSpeed(), usual);
}

TEST(RunnerSpeed, ABoostIntoAWallKnocksDownUnlessItJumps) {
  Course course(PLAYMODE::multiplayer);
  course.lay({"....#"});
  course.hold();
  // Dead must be the first and only state to follow, without a climb before it.
  EXPECT_EQ(course.play(30, {}, isIn(State::Dead)).states, "Dead");
  course.release();
  const engine::Vector3 lying = course.place();
  // A request that has to be ignored while the hero lies there. If it were obeyed, the run below
  // would stop on its first frame, and its length would be near 0 instead of 2.5 s.
  course.runner().ChangeMovementState(State::Sliding);
  const Course::Run down = course.play(30, {}, [&] {
    if (!course.runner().IsIn(State::Dead)) return true;
    EXPECT_NEAR(course.place().z, lying.z, 0.1f);
    return false;
  });
  EXPECT_NEAR(down.seconds, 2.5f, 0.05f);

  course.lay({".#"});
  course.play(3, {{0, Up}}, isIn(State::Jumping));
  // Set by hand once the jump has begun, so the boost is there without a finger that holds. The
  // same kind of wall must now lead to a climb and not to a knockdown.
  course.runner().SpeedBoostModifier = 1.5f;
  EXPECT_THAT(course.play(8).states, testing::StartsWith("WallClimb"));
  EXPECT_THAT(course.errors(), testing::IsEmpty());
}

TEST(RunnerSpeed, AKnockdownInTheAirIsAFall) {
  Course course;
  course.lay({".x"});
  course.play(8, {{2, Up}}, isIn(State::Dead));
  // These two make sure that the case has come about at all: knocked down, and more than a metre
  // above the ground.
  ASSERT_TRUE(isIn(State::Dead)());
  ASSERT_GT(course.place().y, 1);
  // On every frame the hero must sink, but by less than half a metre. He may neither hang in the
  // air nor be put on the ground at once.
  for (float y = course.place().y; y > 0; y = course.place().y) {
    course.frames();
    ASSERT_LT(course.place().y, y);
    ASSERT_GT(course.place().y, y - 0.5f);
  }
}

TEST(RunnerSpeed, TheKnockdownThatEndsABoostShakesTheCamera) {
  Course course(PLAYMODE::multiplayer);
  course.lay({"....#"});
  course.hold();
  ASSERT_EQ(course.play(30, {}, isIn(State::Dead)).states, "Dead");
  course.frames(3);
  // The hero runs in the middle lane, where x is 0, so a camera that is off that line is being
  // shaken.
  EXPECT_GT(std::abs(SmartFollower::instance->transform().position().x), 0.001f);
}

// --- transitions

TEST(RunnerTransitions, AWaitingJumpGoesFirstButKeepsNoWallAway) {
  Course course;
  BasicRunnerController& runner = course.runner();
  course.lay({"."});
  // Set by hand, as if a swipe up were still waiting. The change to Sliding that is asked for next
  // has to give way to it.
  runner.JumpRequestPending = true;
  runner.ChangeMovementState(State::Sliding);
  EXPECT_EQ(runner.MovementState(), State::Jumping);

  course.lay({"#", ".", "."});
  // The wall stands in the left lane. The jump is swiped while the lane change is still under way
  // and has to wait for it, but the wall is reached first and must win.
  EXPECT_THAT(course.play(3, {{-4, Left}, {-3.5f, Up}}).states, testing::StartsWith("WallClimb"));
  EXPECT_THAT(course.errors(), testing::IsEmpty());

  course.lay({"."});
  // Nothing has knocked the hero down here, so the change is refused: he goes on running, and the
  // refusal is logged.
  runner.ChangeMovementState(State::Dead);
  EXPECT_EQ(runner.MovementState(), State::Running);
  EXPECT_TRUE(course.logged("Tried to change movement state Running to Dead but failed. "));
}

TEST(RunnerTransitions, ARollThatIsCutShortLeavesTheBodyStanding) {
  Course course;
  BasicRunnerController& runner = course.runner();
  course.lay({"."});
  course.play(20, {{0, Up}, {4, Down}}, isIn(State::Rolling));
  // A slide is asked for in the midst of the roll, and then a drop ends it early. The standing
  // collider must be back although the roll never came to its own end; otherwise the hero would
  // stay low.
  runner.Slide(1000);
  runner.ChangeMovementState(State::Dropping);
  EXPECT_EQ(runner.MovementState(), State::Dropping);
  EXPECT_TRUE(runner.ActiveCollider == runner.StandCollider);
}

TEST(RunnerTransitions, AStumbleTakesAwayControlAndSpeedForAWhile) {
  Course course;
  BasicRunnerController& runner = course.runner();
  course.lay({"."});
  const float usual = runner.CurrentMovementSpeed();
  course.play(30, {{0, Up}, {7, Up}}, isIn(State::Dropping));
  // Requested during the fall after a double jump; the stumble itself may take up to a second to
  // begin.
  runner.StumbleRequestPending = true;
  ASSERT_TRUE(course.until(isIn(State::Stumble), 1));
  // A swipe up that must have no effect: 0.9 s later the hero still stumbles, at less than 2 m/s.
  // After another 0.65 s he runs again at about his usual speed.
  course.swipe(Up);
  course.seconds(0.9f);
  EXPECT_EQ(runner.MovementState(), State::Stumble);
  EXPECT_LT(runner.CurrentMovementSpeed(), 2);
  course.seconds(0.65f);
  EXPECT_EQ(runner.MovementState(), State::Running);
  EXPECT_NEAR(runner.CurrentMovementSpeed(), usual, 1);
}

TEST(RunnerTransitions, AGlideBeginsOnlyPastTheTopOfAJump) {
  Course course;
  BasicRunnerController& runner = course.runner();
  course.lay({"."});
  course.play(4, {{0, Up}});
  // Lets holds through, so that the refusal in the next line is due to the jump, which is still
  // rising at 4 m. At 10 m it is past its top, and the same call begins the glide.
  InputActions::instance->ProcessHolds = true;
  EXPECT_FALSE(runner.Hold());
  course.play(10);
  EXPECT_TRUE(runner.Hold());
  EXPECT_EQ(runner.MovementState(), State::Dropping);
  runner.Release();
  EXPECT_FALSE(runner.GlideInProgress);
}

// The fall is tried over flat ground and on the way from a tower to lower roofs. The first swipe
// of the second case waits until the hero is 9.9 m up, which is on the tower.
TEST(RunnerTransitions, ASwipeInTheFallAfterADoubleJumpJumpsAsHighAsAnyOther) {
  const std::pair<std::vector<std::string>, std::vector<Course::Swipe>> falls[] = {
      {{"."}, {{0, Up}, {7, Up}}}, {{"T....#####"}, {{3, Up, 9.9f}, {10, Up}}}};
  Course course;
  for (const auto& [picture, doubleJump] : falls) {
    SCOPED_TRACE(picture.front());
    course.lay(picture);
    // The index keeps a fall that comes before the second jump from ending the run too early.
    course.play(60, doubleJump, [&] { return isIn(State::Dropping)() && course.runner().CurrentJumpIndex == 1; });
    // The place of this swipe is where the hero is now, so it comes at once, while he falls.
    course.play(60, {{course.place().z, Up}}, isIn(State::Jumping));
    const float takeOff = course.place().y;
    const Course::Run jump = course.play(90, {}, [] { return !isIn(State::Jumping)(); });
    // Both heights are counted from the ground of the picture, so their difference is the height
    // of this jump alone, wherever it began.
    EXPECT_NEAR(jump.highest - takeOff, course.runner().Settings->JumpHeight, 0.1f);
  }
}

TEST(RunnerTransitions, AReturnNeverSwingsFurtherOut) {
  Course course;
  course.lay({"."});
  // Beyond 1.5 m the hero is nearer to the right lane than to the middle one, and he still moves
  // outwards when he is called back.
  course.play(5, {{0, Right}}, [&] { return course.place().x > 1.7f; });
  course.runner().MoveLeft(1000);
  // x is the place before the frame. It may stay or shrink from one frame to the next, and the
  // thousandth allows for rounding.
  for (float x = course.place().x; course.runner().LaneChangeInProgress; x = course.place().x) {
    course.frames();
    ASSERT_LE(course.place().x, x + 0.001f);
  }
  EXPECT_EQ(course.place().x, 0);
}

TEST(RunnerTransitions, HastySwipesLeadToTheirLaneWithoutALeap) {
  const std::vector<std::vector<SWIPETYPE>> sways = {
      {Right, Right, Left, Left}, {Right, Right, Left, Left, Left}, {Left, Right, Right, Left, Right}};
  Course course(PLAYMODE::multiplayer);  // a free run has only three lanes
  // Every sway is tried with swipes from 1 to 4.5 m apart, so that a new one arrives at many
  // different stages of the lane change before it.
  for (const float rate : {15, 60, 144})
    for (const std::vector<SWIPETYPE>& sway : sways)
      for (float apart = 1; apart < 5; apart += 0.5f) {
        SCOPED_TRACE(testing::Message() << &sway - sways.data() << ", " << apart << " m apart, rate " << rate);
        course.setFrameRate(rate);
        course.lay({"."});
        std::vector<Course::Swipe> swipes;
        float x = 0;
        for (const SWIPETYPE way : sway) {
          swipes.push_back({apart * static_cast<float>(swipes.size()), way});
          // The lanes simply add up, however hasty the swipes are. Right, Right, Left, Left, Left
          // with lanes of 3 m must end at -3.
          x += way == Right ? LevelController::LaneWidth : -LevelController::LaneWidth;
        }
        // Just above the 48 m/s of a hasty change by two lanes. A hero who was put into his lane
        // within one frame would be far faster.
        EXPECT_LT(course.play(40, swipes).fastestAside, 50);
        EXPECT_EQ(course.place().x, x);
      }
}

// --- what only the player may cause

TEST(RunnerOfABot, EarnsThePlayerNothingAndLeavesTheGroundAlone) {
  Course course(PLAYMODE::multiplayer);
  BasicRunnerController& runner = course.runner();
  // Turns the trigger of a speed pad into one that changes the layer, and runs the hero over it.
  // The pieces are laid anew each time, so both calls start alike.
  const auto crossLayerChanger = [&] {
    course.lay({">"});
    const engine::Ref<engine::SceneObject> pieces = engine::Scenes::findByName("Course");
    pieces->getComponentInChildren<LevelTrigger>()->GlobalType = GLOBALTYPE::RunLayerChanger;
    pieces->getComponentInChildren<LaneObject>()->ReactToPlayerDist = 1;
    course.play(8);
  };

  course.lay({"b"});
  // From here on the hero counts as a bot, although the test still steers him.
  runner.IsPlayerController = false;
  course.play(-4);
  runner.Slide(1000);
  LikesSystem::Instance->ActionTriggered(LikesAsset::ActionType::None, true);
  // Read after the call above, so that the comparison covers just the slide under the bar.
  const auto likes = RaceModule::Instance()->likesCurrent;
  course.play(4);
  EXPECT_EQ(RaceModule::Instance()->likesCurrent, likes);
  crossLayerChanger();
  EXPECT_EQ(course.level().CurrentGroundY, 0);

  runner.IsPlayerController = true;
  crossLayerChanger();
  // The same trigger as before, now crossed by the player: the ground rises by one layer, and the
  // hero has to stand on it.
  EXPECT_EQ(course.level().CurrentGroundY, LevelController::LayerHeight);
  EXPECT_EQ(course.place().y, LevelController::LayerHeight);
}

// --- the rope

TEST(Rope, HumsAfterAGadgetHasAndLeavesNoHandleBehind) {
  Course course(PLAYMODE::multiplayer);
  GadgetItem skateboard;
  skateboard.loopSFX = AudioEffectLoopingClips::SFX_Gadget_Skateboard;
  GadgetConfigValue endless;
  // The gadget works while the hero runs, so its looping sound belongs to the way up to the rope.
  endless.triggerAction = TriggerAction::RUN;
  course.hero().SetGadget(&skateboard, {}, endless);
  const engine::Ref<engine::Transform> handle = course.hero().ziplineHanger;

  course.lay({"//#Z.....z"});
  course.play(40);
  ASSERT_EQ(course.runner().MovementState(), State::Zipline);
  // The source of the looping sound must still be there on the rope, after the gadget has had its
  // turn.
  EXPECT_TRUE(AudioSystem::instance->getComponent<engine::AudioSource>());

  course.play(60, {}, isIn(State::Dropping));
  // Shows that the handle outlives the ride. When the reference is empty after going home, it is
  // therefore the way home that has removed it.
  ASSERT_TRUE(handle);
  ASSERT_TRUE(course.director.goHome());
  EXPECT_FALSE(handle);
}

// --- the drone

TEST(RescueDrone, RisesAtOnceFromWhereverTheRunnerFell) {
  Course course;
  // Jumps from 16 to 8.25 m before the hole, which begins at 18 m, in steps of 0.25 m. Each falls
  // in at another point.
  for (float takeOff = -16; takeOff < -8; takeOff += 0.25f) {
    course.lay({"..._"});
    course.play(30, {{18 + takeOff, Up}}, isIn(State::Lifting));
    // Some jumps may end without a rescue, and these have nothing to show. For the others the spot
    // must be known on the first frame of the lift.
    if (course.runner().IsIn(State::Lifting)) {
      EXPECT_TRUE(course.runner().RotoNPC->safeSpotFound) << takeOff;
    }
  }
}

TEST(RescueDrone, TellsInEveryKindOfRunHowToLetGo) {
  // Each mode gets a process of its own, so that the second starts from nothing that the first has
  // left in memory.
  for (const PLAYMODE mode : {PLAYMODE::free_run, PLAYMODE::multiplayer})
    GameWorld::inAnotherProcess([mode] {
      Course course(mode);
      course.lay({"_"});
      course.play(60, {}, isIn(State::Lifting));
      course.seconds(2);
      EXPECT_TRUE(GameWorld::isSeen("Drone hint")) << engine::nameOf(mode);
      course.swipe(SWIPETYPE::Down);
      EXPECT_FALSE(GameWorld::isSeen("Drone hint")) << engine::nameOf(mode);
    });
}

TEST(RescueDrone, FindsAHoleUnderTheOpenSkyOrGivesUpAndHidesAfterwards) {
  Course course;
  BasicRunnerController& runner = course.runner();
  // Sends the drone off without a fall. The hero stands two cells, or 12 m, before the picture, so
  // the search begins at its first cell. Returns where the hero is once a spot is found.
  const auto risesAt = [&](const std::vector<std::string>& picture) {
    course.lay(picture);
    runner.SetRotoActive(course.position() + engine::Vector3::forward * 12);
    EXPECT_TRUE(course.until([&] { return runner.RotoNPC->safeSpotFound; }, 5));
    return course.place();
  };
  // The hole is the third cell of the right lane, from 12 to 18 m, and the rise begins 1.5 m into
  // it. In the next picture the hole is the eighth cell, so 42 + 1.5 = 43.5 m.
  const engine::Vector3 nearby = risesAt({".", ".", ".._"});
  EXPECT_EQ(nearby.x, 3);
  EXPECT_NEAR(nearby.z, 13.5f, 0.1f);
  EXPECT_NEAR(risesAt({"......._", ".", "."}).z, 43.5f, 0.1f);
  // With no hole anywhere the drone gives up, and the hero rises where the search began.
  EXPECT_NEAR(risesAt({"."}).z, 0, 0.1f);

  course.play(60, {{5, Down, 7}});
  EXPECT_FALSE(runner.RotoNPC->object().activeSelf());
}

TEST(RescueDrone, SearchesNoLongerWhereFramesAreLong) {
  Course course;
  for (const float rate : {60.0f, 30.0f, 10.0f}) {
    course.setFrameRate(rate);
    course.lay({"......._", ".", "."});
    const double start = engine::Time::time();
    course.runner().SetRotoActive(course.position() + engine::Vector3::forward * 12);
    ASSERT_TRUE(course.until([&] { return course.runner().RotoNPC->safeSpotFound; }, 20));
    // In game time, with a margin of one frame at the lowest rate. A search that took one step per
    // frame would last six times as long at 10 frames a second as at 60.
    EXPECT_NEAR(engine::Time::time() - start, 1.87, 0.1) << rate;
    EXPECT_NEAR(course.place().z, 43.5f, 0.1f) << rate;
  }
}

TEST(RescueDrone, ClearsATowerAlikeAtAnyFrameRateAndStaysInThePicture) {
  Course course;
  for (const float rate : {60.0f, 30.0f, 15.0f}) {
    course.setFrameRate(rate);
    course.lay({"_..T"});
    float topmost = 0;  // 1 is the picture's edge
    const Course::Run ride = course.play(28, {}, [&] {
      // About the top of the head, as the position itself is at the feet. The highest point that
      // it reaches in the picture during the whole ride is kept.
      const engine::Vector3 head = course.position() + engine::Vector3::up * 1.7f;
      topmost = std::max(topmost, CameraController::instance->mainCamera->worldToViewport(head).y);
      return false;
    });
    EXPECT_NEAR(ride.highest, 15.5f, 2) << rate;  // by where in its scan the way comes clear
    EXPECT_LT(topmost, 0.85f) << rate;
  }
}

// --- cost

TEST(RunnerFrame, AllocatesNothing) {
  Course course(PLAYMODE::multiplayer);
  BasicRunnerController& runner = course.runner();
  runner.ghostDataRecorder = nullptr;  // whose buffer grows with the run
  course.lay({"//####"});
  int made = 0;
  course.play(34, {}, [&] {
    // The frame's own update has already run. onFrame is called once more by hand, so that just
    // its allocations are counted and not those of play or the rest of the game.
    const int before = allocations;
    runner.onFrame();
    made += allocations - before;
    return false;
  });
  EXPECT_EQ(made, 0);
}
