/*
 * Steps a SmartFollower by hand behind a bare transform that plays the runner. Requests for
 * presets and signals go through its static functions, and the results are read from the place and
 * field of view of its camera. A test first calls create with its presets, then moves the target
 * or puts up walls, and counts frames. With the target at the origin the camera rests at 0, 5, -8.
 */
#include "engine/physics/Collider.hpp"
#include "game/framework/core/EventChannel.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/ProgramFolder.hpp"
#include "tests/support/TestErrors.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;
using Preset = FollowerSettingType;
using SignalType = FollowerSignal::SignalType;

namespace {

// Frames of a tenth of a second, in each of which the camera gets all the way.
class Follower : public testing::Test {
protected:
  // A blend value of 10 times a frame of 0.1 seconds is 1, a whole blend, so tests can expect
  // final places after a single frame.
  static FollowerSetting preset(Preset type, float exitTime = 0, Preset next = Preset::None) {
    return {.type = type,
        .offset = {0, 4, -8},
        .blendValue = 10,
        .cameraFOV = 70,
        .exitTime = exitTime,
        .transitionTo = next};
  }
  static ApplicationSettings withLayers() {
    ApplicationSettings settings;
    settings.contentFolder = contentFolder();
    return settings;
  }
  void create(std::vector<FollowerSetting> presets) {
    // No level runs here, so the frame time and lane width that the follower reads are set by
    // hand.
    MainBase::deltaTime = TestWorld::frameTime;
    LevelController::LaneWidth = 3;
    const auto object = SceneObject::create("Camera");
    // The follower wakes when its object is activated, and by then it needs its presets, signals,
    // camera and target.
    object->setActive(false);
    follower = object->addComponent<SmartFollower>();
    follower->settings = std::move(presets);
    // The boost curve climbs from 0 to 10, which widens the view from 70 to 80 degrees. The shake
    // has a constant strength of 1.
    follower->signals = {{.type = SignalType::Boost, .signalData = {0.5f, true, {}, {}, Curve::linear(0, 0, 1, 10)}},
        {.type = SignalType::ShakeMinor, .signalData = {0.5f, false, Curve::constant(1), {}, {}}}};
    follower->myCamera = object->addComponent<VirtualCamera>();
    follower->targetTransform = target;
    object->setActive(true);
  }
  static Ref<SceneObject> wall(const Vector3& center, const Vector3& size) {
    const auto object = SceneObject::create("Wall");
    object->setLayer(Gval::layer_Obstacle);
    object->transform().setPosition(center);
    object->addComponent<BoxCollider>()->setSize(size);
    return object;
  }
  float viewAfter(int frames) {
    world.frames(frames);
    return follower->myCamera->fieldOfView();
  }

  // Members are built in this order: the world has to exist before the target is created in it.
  TestWorld world{withLayers()};
  TestErrors errors;
  Ref<Transform> target = SceneObject::create("Runner")->transform();
  Ref<SmartFollower> follower;
};

}  // namespace

TEST_F(Follower, APresetStaysForItsExitTimeAndTheLastRequestFollows) {
  create({preset(Preset::Default), preset(Preset::Stumble, 0.45f), preset(Preset::Slide), preset(Preset::Roto)});
  SmartFollower::SetSetting(Preset::Slide, false);
  EXPECT_EQ(follower->CurrentSettingType(), Preset::Default) << "a bot moves no camera";
  SmartFollower::SetSetting(Preset::Stumble, true);
  SmartFollower::SetSetting(Preset::Slide, true);
  SmartFollower::SetSetting(Preset::Roto, true);
  // Four frames are 0.4 seconds, short of the exit time of 0.45, and the fifth passes it. Of the
  // two requests made meanwhile, Slide is overwritten by Roto.
  world.frames(4);
  EXPECT_EQ(follower->CurrentSettingType(), Preset::Stumble);
  world.frames();
  EXPECT_EQ(follower->CurrentSettingType(), Preset::Roto);
  SmartFollower::SetSetting(Preset::Zipline, true);
  EXPECT_EQ(follower->CurrentSettingType(), Preset::Default) << "it has no preset of its own";
}

TEST_F(Follower, ChainsOnePresetButNotTwo) {
  // Roto leads to Slide, which itself leads on to Default. Such a stack is reported, and Roto
  // stays. Slide alone has one step and takes it at once, as its exit time is 0.
  create({preset(Preset::Default), preset(Preset::Slide, 0, Preset::Default), preset(Preset::Roto, 0, Preset::Slide)});
  SmartFollower::SetSetting(Preset::Roto, true);
  EXPECT_EQ(follower->CurrentSettingType(), Preset::Roto);
  EXPECT_EQ(errors.take(), "Stacked transitions in follower settings: Slide -> Default\n");
  SmartFollower::SetSetting(Preset::Slide, true);
  EXPECT_EQ(follower->CurrentSettingType(), Preset::Default);
}

TEST_F(Follower, SurvivesWithoutADefaultAndLeavesNoListenerBehind) {
  create({});
  EXPECT_EQ(errors.take(), "Tried to set null follower setting.\n");
  // A swap without any preset must neither fail nor report a second error.
  SmartFollower::LaneSwap(1);
  world.frames();
  EXPECT_EQ(errors.take(), "");
  destroyNow(follower->object());
  // A listener left in the static event would be called on a follower that is gone.
  EXPECT_TRUE(EventChannel::GetEvent(GlobalEvent::RoundStart).empty());
}

TEST_F(Follower, ABoostHoldsItsViewRunsBackAndTurnsAgainFromWhereItIs) {
  create({preset(Preset::Default)});
  SmartFollower::SetSignal(SignalType::Boost, true);
  // The view climbs 2 degrees a frame and falls 4. From 80 one frame back gives 76, and a new
  // boost goes up from there to 78 instead of starting at 70.
  EXPECT_FLOAT_EQ(viewAfter(20), 80);
  SmartFollower::ResetSignal();
  EXPECT_NEAR(viewAfter(1), 76, 0.01f);
  SmartFollower::SetSignal(SignalType::Boost, true);
  EXPECT_NEAR(viewAfter(1), 78, 0.01f);
  SmartFollower::ResetSignal();
  EXPECT_FLOAT_EQ(viewAfter(5), 70);

  SmartFollower::SetSignal(SignalType::ShakeMinor, true);
  world.frames(2);
  // After 0.2 seconds the camera is a metre off its place. After 0.7 the half second of the shake
  // is over.
  EXPECT_NEAR(distance(follower->transform().position(), {0, 5, -8}), 1, 0.01f);
  world.frames(5);
  EXPECT_EQ(follower->transform().position(), Vector3(0, 5, -8)) << "a shake leaves nothing behind";
}

TEST_F(Follower, ComesAfterTheHeightOfTheRunnerSmoothly) {
  create({preset(Preset::Default)});
  world.frames();
  target->setPosition({0, 2, 0});
  // Of the 2 metres, 1 is left after the first frame, then 0.25, then 0.0625. The height follows
  // smoothly although the blend is a whole one.
  for (const float height : {1.0f, 1.75f, 1.9375f}) {
    world.frames();
    EXPECT_FLOAT_EQ(follower->transform().position().y - 5, height);
  }
}

TEST_F(Follower, RisesOverWallsAndDucksUnderRoofsBehindTheRunner) {
  create({preset(Preset::Default)});
  // A long react time keeps the camera from coming in front of the wall, so that just its height
  // changes.
  follower->cameraClipReactTime = 10;
  // The tower reaches up to 6 and the camera must look over it. The later roof spans 4 to 6, which
  // leaves the way below.
  const auto tower = wall({0, 3, -4}, {3, 6, 2});
  world.frames(2);
  EXPECT_GT(follower->transform().position().y, 6.5f);
  tower->setActive(false);
  wall({0, 5, -4}, {3, 2, 2});
  world.frames(2);
  EXPECT_LT(follower->transform().position().y, 3.5f);
  EXPECT_EQ(follower->transform().position().z, -8);
}

TEST_F(Follower, ComesInFrontOfAWallThatHidesTheRunnerForLong) {
  create({preset(Preset::Default)});
  follower->cameraClipReactTime = 0.45f;
  const auto gate = wall({0, 2, -4}, {3, 4, 0.5f});
  // The view is hidden for 0.4 seconds, less than the react time of 0.45. Two frames later the
  // camera stands in front of the gate, whose near side is at -3.75.
  world.frames(4);
  EXPECT_EQ(follower->transform().position().z, -8);
  world.frames(2);
  EXPECT_GT(follower->transform().position().z, -3.5f);
  gate->setActive(false);
  world.frames(2);
  EXPECT_EQ(follower->transform().position().z, -8);
}

TEST_F(Follower, StaysInItsLaneWhileTheNewOneIsBlockedBehindTheRunner) {
  create({preset(Preset::Default), preset(Preset::SwapLane, 0.25f), preset(Preset::Slide)});
  // It fills the right lane from z -6 to -2. With the runner at 2 the camera would have to go to
  // -6, at its edge; with the runner at 9 it goes to 1, well past it.
  wall({3, 5, -4}, {2.7f, 10, 4});
  SmartFollower::SetSetting(Preset::Slide, true);
  SmartFollower::LaneSwap(1);
  // The second swap comes while SwapLane is active. The follower must still return to Slide and
  // not take SwapLane for the preset to go back to.
  SmartFollower::LaneSwap(1);
  target->setPosition({3, 0, 2});
  world.frames(4);
  EXPECT_EQ(follower->transform().position().x, 0);
  EXPECT_EQ(follower->CurrentSettingType(), Preset::Slide) << "also after two swaps";
  target->setPosition({3, 0, 9});
  world.frames(2);
  EXPECT_FLOAT_EQ(follower->transform().position().x, 3);
}
