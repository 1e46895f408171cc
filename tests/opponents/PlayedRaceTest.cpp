/*
 * Plays whole races and checks what holds over their length: that swipes and holds are enough to
 * qualify in all three rounds, and that most frames allocate no memory. For the first,
 * playByTouches() looks ahead with ray casts on each turn and makes one input or lets one frame
 * pass. For the second, the autopilot runs while a global count of allocations is compared around
 * each step.
 */
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/bots/BotBehaviorAsset.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/CountedAllocations.hpp"
#include "tests/support/RunWorld.hpp"

#include <gmock/gmock.h>

namespace {

using enum MOVEMENTSTATE;

// What lies within so many metres in a lane: at the height of the waist, else on the ground.
engine::Ref<engine::Collider> inTheWay(float metres, int side = 0) {
  // The waist comes first, so an obstacle there is reported even if a trigger on the ground is
  // nearer.
  for (const float height : {1.0f, 0.1f}) {
    const engine::Vector3 eye = RunWorld::position() + engine::Vector3(side * LevelController::LaneWidth, height, 0);
    const engine::RayHit hit = engine::Physics::rayCast(
        eye, engine::Vector3::forward, metres, Gval::LayerMask_Obstacle | Gval::LayerMask_Trigger);
    if (hit) return hit.collider;
  }
  return {};
}

// As the colours of the kit tell it.
SWIPETYPE swipeCalledFor() {
  const BasicRunnerController& runner = RunWorld::runner();
  const bool mayGoLeft = !LevelController::IsLaneOutOfBounds(runner.CurrentLane - 1) && !inTheWay(10, -1);
  const SWIPETYPE aside = mayGoLeft ? SWIPETYPE::Left : SWIPETYPE::Right;
  if (runner.IsIn(Lifting)) return SWIPETYPE::Down;
  if (runner.IsIn(WallClimb) && runner.ClimbingBlocked) return aside;
  // Nothing is looked for in the air or during a lane change, so one obstacle does not call for a
  // second swipe while the first still takes effect.
  const auto seen = runner.IsIn(Running) && !runner.LaneChangeInProgress ? inTheWay(6) : nullptr;
  if (!seen) return SWIPETYPE::None;
  if (const auto trigger = seen->getComponent<LevelTrigger>()) {
    const bool isBad = trigger->GlobalType == GLOBALTYPE::Hole || trigger->GlobalType == GLOBALTYPE::SlowDownTrigger;
    return isBad ? SWIPETYPE::Up : SWIPETYPE::None;
  }
  // What is no trigger must belong to a LaneObject, as the result is dereferenced unchecked.
  const LaneObject& piece = *seen->getComponentInParents<LaneObject>();
  const bool isBlue =
      piece.ObjectType == LaneObjectType::Obstacle_H1g || piece.ObjectType == LaneObjectType::Obstacle_H2g;
  return piece.isHitKnockdown ? aside : isBlue ? SWIPETYPE::Down : SWIPETYPE::Up;
}

void playByTouches(RunWorld& world) {
  // Starting a boost asks for more than keeping it: at a stamina of 0.3 a held boost goes on, but
  // a new one does not begin. It is let go when 10 m are no longer free, before the swipes react
  // at 6 m.
  const auto mayBoost = [](float freeMetres, float stamina) {
    return RunWorld::runner().IsIn(Running) && !inTheWay(freeMetres) &&
           RunWorld::level().gameplayCanvas->staminaTarget > stamina;
  };
  bool holds = false;
  for (int turn = 0; turn < 6000 && !world.level().runEndedCalled; ++turn) {
    if (const bool wanted = holds ? mayBoost(10, 0.25f) : mayBoost(25, 0.35f); wanted != holds)
      (holds = wanted) ? world.hold() : world.release();
    else if (const SWIPETYPE swipe = holds ? SWIPETYPE::None : swipeCalledFor(); swipe != SWIPETYPE::None)
      world.swipe(swipe);
    else
      world.frames();
  }
  // The same world runs the next round, which must not begin with a finger still down.
  if (holds) world.release();
}

void slowBotsDown() {
  // Changes the loaded asset itself, so it has to come before the race starts. Equal bounds leave
  // no random spread.
  for (auto& level : ResLoad::instance->BotBehaviors->botBehaviors)
    level.Behavior.MinSpeedModifier = level.Behavior.MaxSpeedModifier = 0.85f;
}

}  // namespace

TEST(PlayedRace, IsWonByTouchesAlone) {
  RunWorld world;
  ASSERT_TRUE(world.director.goHome());
  slowBotsDown();  // or a new figure of the content could decide a close final
  for (const std::int32_t round : {1, 2, 3}) {
    ASSERT_TRUE(world.startRace({.round = round}));
    playByTouches(world);
    ASSERT_TRUE(world.level().runEndedCalled);
    EXPECT_TRUE(RaceModule::Instance()->IsQualify()) << "round " << round;
    for (const RUNTIMESTAT deed : {RUNTIMESTAT::CountJump, RUNTIMESTAT::Boosts})
      EXPECT_GT(RuntimeStatisticsBase::Get(deed), 0) << engine::nameOf(deed);
    ASSERT_TRUE(world.director.reachResult());
  }
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}

// A new block does, and whatever happens to a runner for the first time.
TEST(PlayedRace, ASteadyFrameWithEightRunnersAndTheDisplayAllocatesNothing) {
#ifdef __SANITIZE_ADDRESS__
  GTEST_SKIP() << "the engine recycles no memory under the sanitizers";
#endif
  RunWorld world;
  int frames = 0, allocating = 0, longestQuiet = 0;
  for (const std::int32_t round : {1, 2}) {
    ASSERT_TRUE(world.startRace({.round = round}));
    RaceDirector::startAutopilot();
    // The first half of the course is not counted, which leaves time for things that happen once.
    ASSERT_TRUE(world.runTo(400));
    // `frames` is not reset, so the limit of 6000 is for both rounds together; a quiet stretch
    // starts anew in each.
    for (int quietFrames = 0; world.position().z < 790 && frames < 6000; ++frames) {
      const int before = allocations;
      world.application.step();
      allocating += allocations != before;
      quietFrames = allocations == before ? quietFrames + 1 : 0;
      longestQuiet = std::max(longestQuiet, quietFrames);
    }
    ASSERT_TRUE(world.director.reachResult());
  }
  EXPECT_LT(allocating, frames / 5);
  EXPECT_GT(longestQuiet, 60) << "not even once a second";
}
