/*
 * Runs flights, transitions and slow motion in a simulated world, and checks the measuring and
 * searching helpers beside them. Time advances in fixed frames, so positions can be worked out
 * beforehand. A flight started while time runs takes its first step inside the call and one more
 * with each frame, so n frames make n + 1 steps. Motions also react to shared state such as the
 * time scale and a loading menu.
 */
#include "game/util/gameplay/GameUtil.hpp"
#include "tests/support/ProgramFolder.hpp"

#include "engine/base/Curve.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/SpriteRenderer.hpp"
#include "engine/physics/Collider.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/DeviceInput.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/StandIns.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

namespace {

// The returned handle can be dropped at once: the scene owns the object, so a transform reference
// stays valid until the object is destroyed.
Ref<SceneObject> objectAt(const Vector3& position) {
  const auto object = SceneObject::create("object");
  object->transform().setPosition(position);
  return object;
}

// A level of three lanes, each two metres wide, with frames of a thirtieth of a second.
struct GameUtilTest : testing::Test {
  GameUtilTest() {
    const auto level = SceneObject::create("Level")->addComponent<IdleLevel>();
    level->setEnabled(false);
    LevelController::LaneWidth = 2;
    world.frames();
  }

  static constexpr float frameTime = 1.0f / 30;
  TestWorld world{{.contentFolder = contentFolder(), .fixedFrameTime = frameTime}};
};

TEST_F(GameUtilTest, ThrownThingsBounce) {
  // Each bounce keeps 1 - bounceReduction of height and distance: 0.4 gives peaks of 2, 1.2 and
  // 0.72, and z ends at 20 + 12 + 7.2 = 39.2. With 0.99 a bounce would be only 0.02 high and is
  // left out. The target's x of 9 is limited to the outer lane at 2.
  const struct {
    float bounceReduction;
    std::int32_t maxBounces;
    std::vector<float> peaks;
    float end;
  } cases[] = {{0.4f, 2, {2, 1.2f, 0.72f}, 39.2f}, {0.4f, 1, {2, 1.2f}, 32}, {0.99f, 2, {2}, 20}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.end);
    auto& thrown = objectAt({0, 0, 0})->transform();
    GameUtil::FlyToPositionInParabola(thrown, {9, 0, 20}, 0.65f, 2, c.bounceReduction, c.maxBounces, false, false);
    std::vector<float> peaks;
    for (float before = 0, height = thrown.position().y, step = 0; step < 50; ++step) {
      world.frames();
      const float now = thrown.position().y;
      // A peak is higher than the sample before and not lower than the one after. Frames may miss
      // the true top, hence the tolerance below.
      if (height > before && height >= now) peaks.push_back(height);
      before = height;
      height = now;
    }
    ASSERT_EQ(peaks.size(), c.peaks.size());
    for (std::size_t i = 0; i < peaks.size(); ++i) EXPECT_NEAR(peaks[i], c.peaks[i], 0.03f);
    EXPECT_NEAR(thrown.position().z, c.end, 0.001f);
    EXPECT_EQ(thrown.position().x, 2) << "it left the lanes";
    EXPECT_EQ(thrown.position().y, 0);
  }
}

TEST_F(GameUtilTest, TheFirstFrameSetsTheFlightsPace) {
  auto& thrown = objectAt({0, 0, 0})->transform();
  const auto flight = GameUtil::FlyToPositionInParabola(thrown, {0, 0, 20}, 0.65f, 2, 1, 0, false, false);
  // The step was fixed when the flight began: 1/30 s out of 0.65 s is about 0.051 of the way, so
  // 20 steps are needed. The call and 18 frames make 19 of them. Steps of 0.1 s would have ended
  // the flight after 7.
  world.application.setFixedFrameTime(0.1f);
  world.frames(18);
  EXPECT_TRUE(flight.isRunning());
  world.frames();
  EXPECT_FALSE(flight.isRunning());
  EXPECT_EQ(thrown.position(), Vector3(0, 0, 20));
}

TEST_F(GameUtilTest, AFlightThatBeginsInAPauseGoesOnAfterIt) {
  engine::Time::setTimeScale(0);
  // This frame makes the frame time zero before the flight begins. A step fixed from that zero
  // would hold the object in place for good.
  world.frames();
  auto& thrown = objectAt({0, 0, 0})->transform();
  GameUtil::FlyToPositionInParabola(thrown, {0, 0, 20}, 0.65f, 2, 1, 0, false, false);
  world.frames(10);
  EXPECT_EQ(thrown.position(), Vector3::zero);
  engine::Time::setTimeScale(1);
  world.frames(30);
  EXPECT_EQ(thrown.position().z, 20);
}

TEST_F(GameUtilTest, BouncesLandOnWhatLiesBelow) {
  // A unit box centred at y 0.5 has its top at 1, and z 32 is where the one bounce of 12 ends.
  const auto ramp = objectAt({0, 0.5f, 32});
  ramp->setLayer(Gval::layer_Ramp);
  ramp->addComponent<engine::BoxCollider>();
  auto& thrown = objectAt({0, 3, 0})->transform();
  GameUtil::FlyToPositionInParabola(thrown, {0, 3, 20}, 0.65f, 2, 0.4f, 1, true, false);
  world.frames(40);
  EXPECT_EQ(thrown.position(), Vector3(0, 1, 32));
}

TEST_F(GameUtilTest, LeavingTheRaceEndsFlightsWhereTheyAre) {
  const auto main = SceneObject::create("Main")->addComponent<MainBase>();
  const auto first = objectAt({0, 0, 0}), second = objectAt({0, 0, 0}), third = objectAt({0, 0, 0});
  for (const auto& object : {first, third})
    GameUtil::FlyToPositionInParabola(object->transform(), {0, 0, 20}, 0.65f, 2, 0, 3, false, false);
  GameUtil::FlyToPositionInCurve(second->transform(), {0, 0, 20}, 1, 5, engine::Curve::constant(1));
  engine::destroyNow(third);
  world.frames(2);
  EXPECT_NEAR(second->transform().position().z, 2, 0.001f);
  EXPECT_EQ(second->transform().position().y, 5);

  main->menuIsLoading = true;
  world.frames(60);
  // Three steps: one in the call and two frames before the menu began to load. The 60 frames since
  // have added nothing.
  EXPECT_NEAR(first->transform().position().z, 20 * 3 * frameTime / 0.65f, 0.001f);
  EXPECT_NEAR(second->transform().position().z, 2, 0.001f);
}

TEST_F(GameUtilTest, TransitionsLeaveFinishedAxesAlone) {
  auto& moved = objectAt({1, 2, 3})->transform();
  GameUtil::TransitionToPosition(moved, {1, 2, 3.1f}, 1);
  EXPECT_EQ(moved.position().z, 3.1f);
  GameUtil::TransitionToPosition(moved, {1, 2, 9}, 0.01f);
  EXPECT_EQ(moved.position().z, 9);

  // Only z differs from the target here, so only z is driven, and the x and y set meanwhile are
  // kept.
  GameUtil::TransitionToPosition(moved, {1, 2, 3}, 0.1f);
  moved.setPosition({5, 6, 9});
  world.frames(4);
  EXPECT_EQ(moved.position(), Vector3(5, 6, 3));
}

TEST_F(GameUtilTest, SlowMotionEasesBackInRealTime) {
  world.application.setFixedFrameTime(0.1f);
  world.frames();
  // One frame is a quarter of the 0.4 seconds and adds 0.2: 0.21 in the call, 0.61 two frames
  // later, then 0.81. Steps in scaled time would shrink with the scale they are raising.
  GameUtil::PlaySlowMotion(0.4f, 0, 0.81f);
  EXPECT_NEAR(engine::Time::timeScale(), 0.21f, 0.001f);
  world.frames(2);
  EXPECT_NEAR(engine::Time::timeScale(), 0.61f, 0.001f);
  EXPECT_TRUE(GameUtil::SlowMotionHandle.isRunning());
  world.frames(3);
  EXPECT_EQ(engine::Time::timeScale(), 0.81f);
  EXPECT_FALSE(GameUtil::SlowMotionHandle.isRunning());
}

TEST_F(GameUtilTest, ThePauseScreenEndsSlowMotion) {
  const auto screens = SceneObject::create("Screens")->addComponent<GUIPanelsBase>();
  GameUtil::PlaySlowMotion(1, 0.5f, 1);
  screens->ongoingPanelLoad = GUIPANEL::UiCanvas_PauseMenu;
  engine::Time::setTimeScale(0);
  world.frames(2);
  // The ending must not write a last scale, or the game would run on behind the pause screen.
  EXPECT_EQ(engine::Time::timeScale(), 0);
  EXPECT_FALSE(GameUtil::SlowMotionHandle.isRunning());
}

TEST_F(GameUtilTest, MeasuresBoxes) {
  const auto obstacle = objectAt({1, 2, 3});
  const auto box = obstacle->addComponent<engine::BoxCollider>();
  box->setSize({2, 1, 4});
  // This is the world height of the top, 2 + 0.5, not the size of the box.
  EXPECT_EQ(GameUtil::GetBoxColliderHeight(box), 2.5f);
  obstacle->transform().setLocalEulerAngles({60, 0, 0});
  EXPECT_NEAR(GameUtil::GetBoxColliderLength(box), 2, 0.001f);
  EXPECT_NEAR(GameUtil::GetBoxColliderWidth(box), 1, 0.001f);
  EXPECT_EQ(GameUtil::GetBoxColliderHeight({}), -1);
  EXPECT_EQ(GameUtil::GetBoxColliderLength(obstacle->addComponent<engine::SphereCollider>()), -1);
}

TEST_F(GameUtilTest, FindsLaneObjects) {
  const auto obstacle = objectAt({0, 4, 10});
  const auto laneObject = obstacle->addComponent<LaneObject>();
  const auto part = SceneObject::create("part", obstacle->transform());
  part->setLayer(Gval::layer_Obstacle);
  part->addComponent<engine::BoxCollider>();
  // The y of 100 does not matter, but the second argument does: 5 is above the box's top at 4.5,
  // while 3 is below it. The box is on a child, the LaneObject on its parent.
  EXPECT_EQ(GameUtil::GetLaneObjectAtPosition({0.2f, 100, 10}, 5), laneObject);
  EXPECT_FALSE(GameUtil::GetLaneObjectAtPosition({0, 4, 10}, 3));
  EXPECT_FALSE(GameUtil::GetLaneObjectAtPosition({2, 4, 10}, 5));
}

TEST_F(GameUtilTest, TheFirstOfEquallyNearObjectsIsTheClosest) {
  const auto target = objectAt({0, 0, 0});
  const std::vector<Ref<SceneObject>> objects{objectAt({5, 0, 0}), objectAt({0, 0, 3}), objectAt({3, 0, 0})};
  EXPECT_EQ(GameUtil::GetClosestObject(objects, target), objects[1]);
  // The last argument lists the objects to pass over.
  EXPECT_EQ(GameUtil::GetClosestObject(objects, target, std::span(objects).subspan(1)), objects[0]);
  EXPECT_FALSE(GameUtil::GetClosestObject(objects, target, objects));
}

TEST_F(GameUtilTest, SpritesFillTheView) {
  engine::device::setScreen(1920, 1080, 200);
  const auto camera = SceneObject::create("Camera")->addComponent<engine::Camera>();
  camera->orthographic = true;
  camera->orthographicSize = 5;
  MainBase::ActiveCamera = camera;
  const auto renderer = SceneObject::create("Sprite")->addComponent<engine::SpriteRenderer>();
  renderer->setSprite(engine::Sprite::create({}, {0, 0, 200, 100}));

  // An orthographic size of 5 means a view 10 high and, at 16:9, 17.78 wide. The sprite measures 2
  // by 1 units, so the scale is 8.889 by 10.
  const Vector3 exact = GameUtil::ResizeSpriteToCameraView(renderer, false);
  EXPECT_NEAR(exact.x, 8.889f, 0.001f);
  EXPECT_NEAR(exact.y, 10, 0.001f);
  const Vector3 undistorted = GameUtil::ResizeSpriteToCameraView(renderer, true);
  EXPECT_NEAR(undistorted.x, 20, 0.001f);
  EXPECT_NEAR(undistorted.y, 10, 0.001f);
  EXPECT_EQ(renderer->transform().localScale(), undistorted);
}

}  // namespace
