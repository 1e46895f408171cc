/*
 * Checks how single lane objects behave: their size, movement, loops, reactions to the player,
 * flights and helper components. Most tests lay out a few pieces, build the block, put the player
 * at a chosen z and play for a while before they measure. The player does not run, so a distance
 * holds for as long as the test plays. Where Init() has to see changed fields, the test runs the
 * jobs first, sets the fields and only then activates the block.
 */
#include "engine/animation/Animator.hpp"
#include "engine/animation/AnimatorController.hpp"
#include "engine/physics/Collider.hpp"
#include "game/level/objects/ObjectTrigger.hpp"
#include "game/level/objects/movers/MoveTowardsTarget.hpp"
#include "game/level/objects/movers/RollingBall.hpp"
#include "game/level/objects/movers/Rotator.hpp"
#include "game/level/objects/movers/TempObject.hpp"
#include "game/level/objects/movers/TransformLerp.hpp"
#include "tests/blocks/BlockWorld.hpp"

#include <gmock/gmock.h>

namespace {

using Kind = LaneObjectType;
using LaneObjects = BlockWorld;

// The position is set before the component is added, so the component finds its object in place
// from the start. The scene owns the object, and the reference is good only as long as the object
// lives.
template <class T> T& newObjectWith(const engine::Vector3& position) {
  const auto object = engine::SceneObject::create("Thing");
  object->transform().setPosition(position);
  return *object->addComponent<T>();
}

}  // namespace

TEST_F(LaneObjects, WidthHeightAndGapGiveTheCollider) {
  const BlockRef block = queue(layout({piece(Kind::Obstacle_H2, "wall-1", 0, 6)}));
  runJobs();
  LaneObject& wall = *block->MyLaneObjects[0];
  wall.LaneObjectWidth = 2;
  wall.LaneObjectHeight = LaneObjectHeight::OneLayer;
  wall.HoleSize = HOLESIZE::HalfLayer;
  // Two lanes wide and centred on x = 1.5, the wall stands in lanes 0 and 1. Its front is at z = 6
  // and its length is 6, which puts the middle of its underside at z = 9.
  wall.transform().setLocalPosition({1.5f, 0, 6});
  activate(block);

  EXPECT_TRUE(isNear(wall.ObstacleSize(), {5.4f, 1, 6}));
  // The gap lifts the underside to y = 1. With a height of 1 above it, the middle of the front is
  // at 1.5.
  EXPECT_TRUE(isNear(wall.GetFrontPosition(), {1.5f, 1.5f, 6}));
  EXPECT_TRUE(isNear(wall.GetBottomPosition(), {1.5f, 1, 9}));
  // Lane 1 is in the list already: what a caller has collected must stay, and no lane may come
  // twice.
  std::vector lanes{1};
  wall.GetOccupiedLanes(lanes);
  EXPECT_THAT(lanes, testing::ElementsAre(1, 0));
  EXPECT_THAT(block->updateLaneObjects, testing::IsEmpty());
}

TEST_F(LaneObjects, WhatApproachesArrivesWithThePlayerAlsoWhenItIsTheFasterOne) {
  // Leads are given in seconds of the player's running, so the expected offset is the object's own
  // speed times those seconds: 10 × 2 = 20, and 30 × 2 = 60 for the faster cart.
  const float second = level->MainCharacterController_->GetMovementSpeed();  // the player's way in it
  const struct {
    MovementDirection direction;
    float speed, stopping, lead;
    engine::Vector3 offset;
  } cases[] = {
      {MovementDirection::Towards, 10, 0, 2 * second, {0, 0, 20}},
      {MovementDirection::Towards, 30, 0, 2 * second, {0, 0, 60}},
      {MovementDirection::Towards, 10, 0, -0.2f * second, {}},
      {MovementDirection::Towards, 10, -1, -0.2f * second, {0, 0, -2}},
      {MovementDirection::Right, 10, 0.8f, 2 + 0.5f * second, {-5, 0, 0}},
      {MovementDirection::Down, 10, 0, 0.6f * second, {0, 6, 0}},
  };
  for (const auto& [direction, speed, stopping, lead, offset] : cases) {
    LaneObjectPlacement cart = piece(Kind::Obstacle_H1, "cart", 0, 100);
    cart.MovementDirection = direction;
    cart.MovementSpeed = speed;
    cart.StoppingDistance = stopping;
    const BlockRef block = build(layout({cart}));
    movePlayerTo(100 - 0.52f - lead);
    // Half a second of play must not change the result, since the place follows from the distance
    // to the player and not from the time gone by.
    play(block, 0.5f);
    EXPECT_TRUE(isNear(block->MyLaneObjects[0]->MyColliderHolder->position(), engine::Vector3(0, 0, 100) + offset))
        << engine::nameOf(direction) << " at " << speed;
  }
}

TEST_F(LaneObjects, LoopsTurnAtTheirEndsAndSwingsComeBack) {
  LaneObjectPlacement shutter = piece(Kind::Obstacle_H2, "shutter", -1, 6);
  shutter.MovementLoop = MovementLoop::LeftRight;
  shutter.MovementLoopDistance = 3;
  shutter.MovementLoopSpeed = 1;
  LaneObjectPlacement sign = piece(Kind::Obstacle_Invisible, "sign", 1, 6);
  sign.rotationDirection = RotationDirection::PingPong;
  sign.rotationVector = {1, 0, 0};
  // A copy of the sign that differs in maxAngle alone, so any difference in the swing comes from
  // that. The expected 30 is half of its 60.
  LaneObjectPlacement wideSign = sign;
  wideSign.maxAngle = 60;
  const BlockRef block = build(layout({shutter, sign, wideSign}));

  play(block, 1.5f);
  EXPECT_NEAR(block->MyLaneObjects[0]->MyCollider->bounds().center().x, -1.5f, 0.06f);
  EXPECT_NEAR(block->MyLaneObjects[1]->LaneObjectGraphics->eulerAngles().x, 12.5f, 2.5f);
  EXPECT_NEAR(block->MyLaneObjects[2]->LaneObjectGraphics->eulerAngles().x, 30, 6);
  // The end of the run stops the loop: after another 0.2 seconds the shutter has to be where it
  // was.
  level->RunEnding = true;
  play(block, 0.2f);
  EXPECT_NEAR(block->MyLaneObjects[0]->MyCollider->bounds().center().x, -1.5f, 0.06f);
}

TEST_F(LaneObjects, ALoopOnASideRouteGoesOnWhereTheTurnHasTakenIt) {
  LaneObjectPlacement shutter = piece(Kind::Obstacle_H2, "shutter", -1, 6);
  shutter.MovementLoop = MovementLoop::LeftRight;
  shutter.MovementLoopDistance = 3;
  shutter.MovementLoopSpeed = 1;
  // The block waits at x = 40 and is turned into the main route later. Had the loop kept the ends
  // it took there, the shutter would end up near x = 38.5 and not at -1.5.
  const BlockRef block = queue(layout({shutter}), {40, 0, 0});
  runJobs();
  block->AlternativeRoute = true;
  block->object().setActive(true);
  // Done by hand because activate() would call Init(true), which is not what a block on a side
  // route gets here.
  block->MyLaneObjects[0]->Init(false);
  block->MyStatus = ObjectStatus::Active;
  world.frames(2);

  block->transform().setPosition({0, 0, 40});
  block->SetAsDefaultRoute();
  play(block, 0.5f);
  EXPECT_NEAR(block->MyLaneObjects[0]->MyCollider->bounds().center().x, -1.5f, 0.06f);
}

TEST_F(LaneObjects, AHurdleUnfoldsWhenThePlayerComesAndAtOnceIfBuiltTooNear) {
  LaneObjectPlacement near = piece(Kind::Obstacle_H1, "popup", 0, 30), far = piece(Kind::Obstacle_H1, "popup", 0, 90);
  near.ReactToPlayedDist = far.ReactToPlayedDist = 40;
  const BlockRef block = build(layout({near, far}));
  const auto stands = [&](int which) { return block->MyLaneObjects[which]->LaneObjectGraphics->up().y > 0.99f; };
  // Nothing has updated the block yet, so the near hurdle owes its standing to the way it was
  // started.
  EXPECT_TRUE(stands(0));
  // The far hurdle is at 90 and reacts at 40: from 49 it is 41 away and stays folded, from 51 it
  // is 39 away and unfolds.
  movePlayerTo(49);
  play(block, 1);
  EXPECT_FALSE(stands(1));
  movePlayerTo(51);
  play(block, 0.6f);
  EXPECT_TRUE(stands(1));
}

TEST_F(LaneObjects, AChainOfReactionsGoesOnOnlyWhenThePlayerIsNearer) {
  const auto steam = ResLoad::EffectTemplates::Obstacle_Steam;
  level->CreateEffectPool(steam, 1, level->transform(), 1);
  ASSERT_TRUE(world.until([this] { return level->MyJobQueue.Update(1), level->MyJobQueue.AllDone(); }));
  const ObjectPool& puffs = *level->EffectPools[engine::toInt(steam)];
  // Without transitions its triggers stay set.
  const auto controller = engine::createAsset<engine::AnimatorController>();
  controller->parameters = {{"Play"}, {"Play_2"}, {"Play2"}};
  controller->layers = {{.states = {{.name = "Rest"}}}};

  const struct {
    EffectType chain;
    std::string first, rest;
  } cases[] = {{EffectType::ParticleEffectAndAnimation, "steam ", "Play_2 "},
      {EffectType::AnimationAndParticleEffect, "Play ", "steam "},
      {EffectType::AnimationParticleAnimation, "Play ", "steam Play_2 "},
      {EffectType::AnimationAndInteractAnimation, "Play ", "Play2 "}};
  for (const auto& [chain, first, rest] : cases) {
    SCOPED_TRACE(engine::nameOf(chain));
    // Back to the start before the next block is built, or the new object would begin with the
    // player already near.
    movePlayerTo(0);
    const BlockRef block = queue(layout({piece(Kind::Obstacle_H1, "popup", 0, 100)}));
    runJobs();
    LaneObject& object = *block->MyLaneObjects[0];
    object.EffectAnimator->setController(controller);
    object.ObstacleEffectType = chain;
    object.ParticleEffect = steam;
    object.ReactToPlayerDist = 40;
    object.DistanceBetweenEffects = 20;
    object.InteractDistance = 25;
    activate(block);
    const auto seenFrom = [&](float distance) {
      movePlayerTo(100 - distance);
      std::string seen;
      // Each distance is held for 240 frames, so a stage that went by time and not by nearness
      // would show up too early.
      for (int frame = 0; frame < 240; ++frame) {
        // A puff is noticed by the growth of the list of living ones. It is noted before the
        // triggers, so steam comes first in the text even when both fall in one frame.
        const std::size_t before = puffs.AliveObjects.size();
        play(block, GameWorld::frameTime);
        if (puffs.AliveObjects.size() > before) seen += "steam ";
        for (const engine::AnimatorParameter& trigger : controller->parameters)
          if (object.EffectAnimator->getBool(trigger.name)) seen += trigger.name + " ";
        // Cleared after every frame, so that one firing is noted once.
        object.EffectAnimator->resetTriggers();
      }
      return seen;
    };
    // 41 is just outside the reaction distance of 40. At 21 the first stage is due, but the next
    // needs another 20, which means 20 or nearer. At 4 the rest must follow, without the first
    // stage again.
    EXPECT_EQ(seenFrom(41), "");
    EXPECT_EQ(seenFrom(21), first);
    EXPECT_EQ(seenFrom(4), rest);
  }
}

TEST_F(LaneObjects, InARaceTheRunClockGivesThePhaseHoweverLongTheBlockWaited) {
  Main::instance->RuntimeStatisticsValues->SetPlayMode(Enums::PLAYMODE::multiplayer);
  LaneObjectPlacement flag = piece(Kind::Obstacle_Invisible, "flag", 0, 0), fast = flag;
  fast.AnimSpeed = 2;
  const BlockRef block = queue(layout({flag, fast}));
  runJobs();
  // The clock is set between the jobs and the start, so the phase must be taken when the object
  // starts and not when it is made.
  level->runDurationMicros = 25'300'000;
  activate(block);
  const auto phase = [&](int which) {
    // A step of no length brings the state up to date without moving the animation on.
    block->MyLaneObjects[which]->EffectAnimator->step(0);
    return block->MyLaneObjects[which]->EffectAnimator->currentState().normalizedTime;
  };
  EXPECT_NEAR(phase(0), 0.53f, 0.001f);
  // At double speed the phase is twice 0.53, which is 1.06. Without the full turn 0.06 is left.
  EXPECT_NEAR(phase(1), 0.06f, 0.001f);
}

TEST_F(LaneObjects, ARampThatComesTowardsTheRunnerIsSteeperAndAsHigh) {
  // The ramp starts at z = 10, is 4 high and 12 long: its slope measures hypot(4, 12) = 12.65 and
  // its middle is at 16. A third of the length leaves 4 by 4, so the angle becomes 45 degrees and
  // the middle moves to 10 + 2 = 12. The height stays.
  engine::Vector3 position(0, 2, 16), angles(71.565f, 0, 0), size(2.7f, 12.65f, 1);
  LaneObject::GetScaledRampRotation(1 / 3.0f, position, {0, 0, 10}, angles, size);
  EXPECT_TRUE(isNear(position, {0, 2, 12}));
  EXPECT_TRUE(isNear(angles, {45, 0, 0}));
  EXPECT_TRUE(isNear(size, {2.7f, std::hypot(4.0f, 4.0f), 1}));
}

TEST_F(LaneObjects, WhatFliesOffEndsFarBehindThePlayerAndBelongsToItsBlockAgain) {
  const BlockRef block = build(layout({piece(Kind::Obstacle_H1, "hurdle", 0, 6)}));
  LaneObject& hurdle = *block->MyLaneObjects[0];
  hurdle.FlyOff(false);
  // A second call during the flight must not enter the hurdle again: the list still has one entry
  // below.
  hurdle.FlyOff(false);
  world.seconds(1);
  EXPECT_GT(hurdle.transform().position().y, 20);
  EXPECT_FALSE(hurdle.MyCollider->isHittable());
  EXPECT_EQ(level->laneObjectsFlyingOff.size(), 1u);

  world.seconds(1.1f);
  EXPECT_EQ(hurdle.transform().position().z, -100);
  EXPECT_TRUE(hurdle.MyCollider->isHittable());
  EXPECT_EQ(hurdle.MyBlock, block);
  EXPECT_THAT(level->laneObjectsFlyingOff, testing::IsEmpty());
}

TEST_F(LaneObjects, EveryFlightEndsOnItsTargetAndLetsGo) {
  const BlockRef block = build(layout({piece(Kind::Obstacle_H1, "hurdle", 0, 20)}));
  LaneObject& thrown = *block->MyLaneObjects[0];
  const engine::Vector3 target(3, 0, 0);
  // The second flight follows a transform and not a point, so the runner stands on the target to
  // give all three the same end.
  runner->transform().setPosition(target);
  const std::function<void(MoveTowardsTarget&)> flights[] = {
      [&](auto& mover) { mover.PerformMoveTowardsInParabola(target, 20, 4, thrown); },
      [&](auto& mover) { mover.PerformMoveTowardsTarget(runner->transform(), 20); },
      [&](auto& mover) { mover.PerformMoveTowardsTarget(target, 10, 1); },
  };
  for (const auto& fly : flights) {
    thrown.transform().setPosition({0, 0, 20});
    // The mover is stored in the object before the flight begins. When the flight is over that
    // pointer is empty again, and this is what the wait below looks for.
    fly(*(thrown.moveTowardsTarget = std::make_shared<MoveTowardsTarget>(thrown.transform())));
    world.seconds(0.3f);
    EXPECT_GT(thrown.transform().position().y, 1);
    EXPECT_FALSE(thrown.MyCollider->isHittable());
    EXPECT_TRUE(world.until([&] { return !thrown.moveTowardsTarget; }, 3));
    // Compared exactly and not with isNear(): the last step has to land on the target, not just
    // close to it.
    EXPECT_EQ(thrown.transform().position(), target);
    EXPECT_TRUE(thrown.MyCollider->isHittable());
  }

  thrown.transform().setPosition({0, 0, 20});
  flights[0](*(thrown.moveTowardsTarget = std::make_shared<MoveTowardsTarget>(thrown.transform())));
  // The block goes while its hurdle is in the air. The frames that follow must not report an error
  // from a flight without an object.
  engine::destroyNow(block->object());
  world.frames(3);
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}

TEST_F(LaneObjects, ARollingBallWaitsAtTheStartOfItsWay) {
  // The end piece gets a frame alone, so it has to cope with a start piece that turns up later.
  RollingBall& end = newObjectWith<RollingBall>({6, 0, 10});
  world.frames();
  RollingBall& start = newObjectWith<RollingBall>({-6, 0, 10});
  start.isStartPiece = true;
  start.lineOrigin = {0, 1, 0};
  world.frames(10);

  const auto ball = end.getComponentInChildren<RollingBallObject>(true);
  ASSERT_TRUE(ball);
  EXPECT_FALSE(ball->object().activeSelf());
  // The ball belongs to the end piece but waits at the start: (-6, 0, 10) plus the line's origin
  // (0, 1, 0).
  EXPECT_TRUE(isNear(ball->transform().position(), {-6, 1, 10}));
  EXPECT_TRUE(isNear(start.GetPositionRelative({0, 0, 50}), {-6, 1, 10})) << "a way across has no point for a z";
}

TEST_F(LaneObjects, ATriggerFiresOnceUntilItIsEnabledAgain) {
  TransformLerp& door = newObjectWith<TransformLerp>({});
  door.EndPosition = {0, 5, 0};
  // Far off in x and y on purpose, since only the distance in z may count. From 5.1 it is 4.9,
  // just under the limit of 5.
  ObjectTrigger& trigger = newObjectWith<ObjectTrigger>({30, 30, 10});
  trigger.events = {{.condition = ObjectTrigger::EventCondition::PlayerDistanceZSmallerThan,
      .eventParams = 5,
      .onTrigger = {{door.object(), "DoProgress", 2}},
      .delay = 0.1f,
      .removeEventOnTrigger = true}};
  const auto opens = [&] {
    // Closes the door first, so that an open door can only come from a new firing. The 0.2 seconds
    // leave room for the delay of 0.1. Asked for a progress of 2, the door still stops at exactly
    // 5.
    door.DoProgress(0);
    world.seconds(0.2f);
    return door.transform().position().y == 5;
  };
  EXPECT_FALSE(opens());
  movePlayerTo(5.1f);
  EXPECT_TRUE(opens());
  EXPECT_FALSE(opens());
  trigger.setEnabled(false);
  // Enabling the trigger again brings back the event that was removed when it fired.
  trigger.setEnabled(true);
  EXPECT_TRUE(opens());
}

TEST_F(LaneObjects, ASpinnerTurnsUntilThePlayerHasPassedIt) {
  // Held as a Ref and not as a plain reference, because the test ends by asking whether the object
  // still exists.
  const engine::Ref<Rotator> spinner = newObjectWith<Rotator>({0, 0, 10});
  spinner->Axis = {0, 1, 0};
  spinner->object().addComponent<TempObject>();
  world.seconds(0.5f);
  EXPECT_TRUE(isNear(spinner->transform().forward(), {1, 0, 0}));
  movePlayerTo(10.1f);
  world.frames(2);
  EXPECT_FALSE(spinner);
}
