/*
 * Builds small scenes by hand and checks how targets are picked in them, how the view is measured
 * and how bodies are hit and pushed. The two helpers make the pieces: a target with a team and a
 * place, or a body with a mass and a velocity. Each test that makes scene objects first holds a
 * TestWorld. The expected numbers can be worked out on paper from the places and speeds given in
 * each test.
 */
#include "game/util/gameplay/Targeting.hpp"

#include "engine/graphics/Camera.hpp"
#include "engine/physics/Collider.hpp"
#include "engine/physics/RigidBody.hpp"
#include "game/framework/core/ObjectGlobalInfo.hpp"
#include "game/runner/character/CharacterBase.hpp"
#include "game/util/scene/BodyTools.hpp"
#include "game/util/scene/ViewTools.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using engine::Ref;
using engine::Vector3;

namespace {

// Sets myTransform by hand, as the tests compare the transform that is found with the one in this
// list entry.
Ref<ObjectGlobalInfo> targetAt(const Vector3& position, std::int8_t team = 0) {
  const auto object = engine::SceneObject::create("target");
  object->transform().setPosition(position);
  object->addComponent<CharacterBase>()->myPlayerData.teamId = team;
  const auto info = object->addComponent<ObjectGlobalInfo>();
  info->myTransform = object->transform();
  return info;
}

Ref<engine::RigidBody> bodyWith(float mass, const Vector3& velocity, Ref<engine::Transform> parent = {}) {
  const auto body = engine::SceneObject::create("body", parent)->addComponent<engine::RigidBody>();
  body->mass = mass;
  body->velocity = velocity;
  return body;
}

}  // namespace

TEST(Targeting, NearestTargets) {
  const TestWorld world;
  // The first two both lie 5 away from the third, which is also the origin. It would win at
  // distance 0, so it has to be skipped. Without a team the tie goes to the later entry, 1; a
  // caller of team 1 is left with entry 0, and one of team 0 with entry 1.
  const std::vector<Ref<ObjectGlobalInfo>> list{targetAt({0, 0, 5}), targetAt({5, 0, 0}, 1), targetAt({0, 0, 0})};
  const Ref<engine::Transform> origin = list[2]->myTransform;
  const struct {
    std::int8_t team;
    int index;
  } cases[] = {{Tools::TargetFilter::noTeam, 1}, {1, 0}, {0, 1}};
  for (const auto& c : cases) {
    // Neither a valid index nor -1, so the check shows that the call wrote it.
    int index = 9;
    const auto found = Tools::ReturnNearestTarget(list, origin, {.callerTeamId = c.team}, &index);
    EXPECT_EQ(index, c.index) << static_cast<int>(c.team);
    EXPECT_EQ(found, list[c.index]->myTransform);
  }
  int index = 9;
  EXPECT_FALSE(Tools::ReturnNearestTarget({}, origin, {}, &index));
  EXPECT_EQ(index, -1);

  std::vector<Ref<engine::Transform>> ahead;
  // Height does not count here: seen from 3 up, the target one unit ahead would be about 72
  // degrees off, yet it is in. The one at (5, 0, 0) is about 79 degrees off to the side and stays
  // out.
  Tools::GetEnemiesInCone(list, {0, 3, -1}, {0, 0, 1}, 60, 100, ahead);
  EXPECT_EQ(ahead.size(), 2u);
}

TEST(Targeting, VisibleTargets) {
  const TestWorld world;
  const auto camera = engine::SceneObject::create("camera")->addComponent<engine::Camera>();
  const std::vector<Ref<ObjectGlobalInfo>> list{
      targetAt({0, 0, -5}), targetAt({0.5f, 0, 10}), targetAt({0, 0, 20}), targetAt({2, 0, 15})};
  const auto nearest = [&](std::int32_t mask) {
    return Tools::ReturnNearestVisibleOnScreenTarget(list, camera->transform(), {}, {camera, 0, mask});
  };
  // Entry 0 is nearer, at 5, but behind the camera.
  EXPECT_EQ(nearest(0), list[1]->myTransform);
  const auto wall = engine::SceneObject::create("wall");
  wall->transform().setPosition({0, 0, 5});
  wall->addComponent<engine::BoxCollider>();
  // The lines to entries 1 and 2 pass the wall's depth at x = 0.25 and x = 0, and are blocked. The
  // line to entry 3 passes at x = 0.67 and clears it.
  EXPECT_EQ(nearest(1), list[3]->myTransform);
  // By angle the farthest target wins, since it is dead ahead. It stands behind the wall, so the
  // default mask does not let the wall hide it.
  EXPECT_EQ(Tools::ReturnNearestVisibleOnScreenTargetAtClosestAngle(
                list, camera->transform(), {}, {camera}, Vector3::forward),
      list[2]->myTransform);
  list[1]->killed = true;
  EXPECT_EQ(nearest(0), list[3]->myTransform);
}

TEST(ViewTools, SizesOfViews) {
  // The height is 2 * 10 * tan(45°) = 20, and the aspect of 2 makes the width 40.
  const engine::Vector2 view = Tools::CameraViewportSize(90, 2, 10);
  EXPECT_NEAR(view.x, 40, 0.001f);
  EXPECT_NEAR(view.y, 20, 0.001f);

  // Straight down, what is seen of the ground is the view itself.
  const auto down = Tools::CameraViewportSizeAtGroundLevel({1, 12, 3}, 2, 90, 2, 90);
  // From 12 down to the ground at 2 is again a distance of 10, hence the same 20 and 40.
  EXPECT_NEAR(down.height, 20, 0.001f);
  EXPECT_NEAR(down.widthFar, 40, 0.001f);
  EXPECT_NEAR(down.widthNear, 40, 0.001f);
  EXPECT_NEAR(down.center.z, 3, 0.001f);

  std::vector<Vector3> corners{{1, 0, 1}, {-1, 0, -1}, {-1, 0, 1}, {1, 0, -1}};
  Tools::SortVerticiesCounterClockWise(corners);
  // Each corner shares an edge with the next; the input jumps across the diagonal.
  EXPECT_EQ(corners, (std::vector<Vector3>{{1, 0, 1}, {1, 0, -1}, {-1, 0, -1}, {-1, 0, 1}}));
}

TEST(Targeting, AutoAimTakesTheNearTargetThatIsLeastOffCourse) {
  const TestWorld world;
  const std::vector<Ref<ObjectGlobalInfo>> list{targetAt({3, 0, 4}), targetAt({-4, 0, 3}), targetAt({0, 0, 30})};
  const auto shot = bodyWith(1, {0, 0, 5});
  // The first target is 36.9 degrees off and the second 53.1, both at distance 5, so the first
  // wins. The result is three times its offset, with a lift of 0.1. The target straight ahead at
  // 30 is too far to count.
  EXPECT_LT(engine::distance(Tools::AutoAimToTarget(list, 60, shot->transform()), Vector3(9, 0.1f, 12)), 0.001f);
  // Within 30 degrees no near target is left, and the shot keeps its course at twice its speed.
  EXPECT_EQ(Tools::AutoAimToTarget(list, 30, shot->transform()), Vector3(0, 0, 10));
}

TEST(Bodies, FlyAndHurtByTheirSpeedAndMass) {
  TestWorld world;
  const auto ball = bodyWith(2, {0, 0, 3});
  const auto rock = bodyWith(10, {0, 0, -1});
  const auto hit = engine::Collision::between(ball->transform(), rock->transform());
  // The bodies close in at 3 + 1 = 4, and the rock's mass of 10 makes that 40. The limit itself is
  // not enough; it has to be exceeded.
  EXPECT_TRUE(Tools::IsCollisionDamagingBasedOnSpeedAndMass(hit, 39));
  EXPECT_FALSE(Tools::IsCollisionDamagingBasedOnSpeedAndMass(hit, 40));
  const auto wall = engine::SceneObject::create("wall");
  EXPECT_FALSE(Tools::IsCollisionDamagingBasedOnSpeedAndMass(
      engine::Collision::between(ball->transform(), wall->transform()), 0));

  world.frames(10);
  // The ten frames make one second: 3 forward, and g/2 down. The tolerance leaves no room for a
  // fall that is summed up in coarse steps.
  EXPECT_LT(engine::distance(ball->transform().position(), Vector3(0, -9.81f / 2, 3)), 0.001f);
}

TEST(Bodies, ARagdollIsPushedAtItsSpineAndAtMostOneLimb) {
  const TestWorld world;
  int pushedLimbs = 0;
  for (int i = 0; i < 100; ++i) {
    const auto spine = bodyWith(2, {});
    const auto left = bodyWith(1, {}, spine->transform()), right = bodyWith(1, {}, spine->transform());
    Tools::randomRagdollForce(spine->transform(), spine->transform(), {0, 500, 0});
    EXPECT_FLOAT_EQ(spine->velocity.y, 5);
    // At most one of the two is not zero, so the sum is the push itself.
    const Vector3 push = left->velocity + right->velocity;
    if (push == Vector3::zero) continue;
    ++pushedLimbs;
    EXPECT_TRUE(left->velocity == Vector3::zero || right->velocity == Vector3::zero);
    EXPECT_EQ(push.y, 0) << "across the impact";
    EXPECT_NEAR(push.length(), 2, 1.001f);
  }
  // With a chance of 0.8 the count spreads by about 4 in 100 tries, so 12 leaves three times that.
  EXPECT_NEAR(pushedLimbs, 80, 12);
}
