/*
 * Builds a few objects for each effect, steps the world by whole frames and compares the result
 * with values worked out by hand. Since a frame lasts a tenth of a second, a speed of 10 means one
 * unit per frame, and durations are chosen to end between frames or after a known number of them.
 * Components are set up before the first step, and some tests call into them directly without
 * waiting for a frame.
 */
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/graphics/SkinnedMeshRenderer.hpp"
#include "engine/scene/Transform.hpp"
#include "game/presentation/effects/BlendShapeDriver.hpp"
#include "game/presentation/effects/ObjectAnimator.hpp"
#include "game/presentation/effects/PolygonEdgeHighlight.hpp"
#include "game/presentation/effects/RotateObject.hpp"
#include "game/presentation/effects/cameraShake.hpp"
#include "game/presentation/followers/CCamXFreeze.hpp"
#include "game/presentation/world/FlipCameraProjection.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using engine::distance;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace {

// The test framework makes a new fixture for each test, so no test sees the objects or actions of
// another one's world.
class Effects : public testing::Test {
protected:
  static Ref<Transform> thing(Ref<Transform> parent = {}) {
    return engine::SceneObject::create("Thing", parent)->transform();
  }
  // The default argument is evaluated at each call, so every call without a place gets an object
  // of its own. Pass a transform to put several components on the same object.
  template <class T> static Ref<T> with(Ref<Transform> where = thing()) { return where->object().addComponent<T>(); }

  TestWorld world;  // ten frames a second
};

TEST_F(Effects, MovesWobbleAndDestroyWhatHasArrived) {
  const auto animator = with<ObjectAnimator>();
  const auto straight = thing(), sideways = thing(), circling = thing();
  animator->add_moveToPosLinear(straight, {5, 0, 0}, 10);
  animator->add_moveToPosWobbleSideways(sideways, {5, 0, 0}, 10, 2.5f, 2);
  animator->add_moveToPosWobbleCircular(circling, {5, 0, 0}, 10, 2.5f, 2);
  world.frames();
  // One frame covers 10 * 0.1 = 1 unit of the way. The other two values fit a wobble that makes
  // 2.5 * 0.1 = a quarter turn with an amplitude of 2: sideways that adds 2 to y, in the circle it
  // takes 2 from x, 1 - 2 = -1.
  EXPECT_LT(distance(straight->position(), {1, 0, 0}), 1e-4f);
  EXPECT_LT(distance(sideways->position(), {1, 2, 0}), 1e-4f);
  EXPECT_LT(distance(circling->position(), {-1, 0, 0}), 1e-4f);
  // Destroys a target in the middle of its move; its action must then vanish too, or numActions
  // would not reach 0 below. The others arrive after five frames in total, 5 units at 1 per frame.
  engine::destroyNow(Ref(&circling->object()));
  world.frames(4);
  EXPECT_FALSE(straight || sideways);
  EXPECT_EQ(animator->numActions(), 0u);
}

TEST_F(Effects, AFadeEndsAlsoWhereFloatsNeverMeetItsOpacity) {
  const auto renderer = with<engine::MeshRenderer>();
  const auto shared = engine::createAsset<engine::Material>();
  shared->setColor(engine::Material::mainColor, {1, 1, 1, 1});
  renderer->setSharedMaterial(shared);
  with<ObjectAnimator>()->add_fade(renderer->transform(), 1, 0.2f, 0.35f);
  world.frames(2);
  // After 0.2 of 0.35 seconds the opacity is 1 - 0.8 * 0.2 / 0.35 = 0.543. Full steps of 0.229
  // lead to 0.314 and then 0.086, past the goal of 0.2, so the end must not depend on equality.
  EXPECT_NEAR(renderer->sharedMaterial()->getColor(engine::Material::mainColor).a, 0.543f, 0.001f);
  // The fade has to work on a material of the renderer's own, or everything that shares this one
  // would fade as well.
  EXPECT_EQ(shared->getColor(engine::Material::mainColor).a, 1);
  world.frames(2);
  EXPECT_FALSE(renderer);
}

TEST_F(Effects, AnActionThatIsUsedAgainForgetsItsCallbacks) {
  const auto animator = with<ObjectAnimator>();
  const auto kept = thing(), gone = thing();
  ActionBase& first = animator->add_scale(kept, 1, 3, 0.15f);
  // Returning false keeps the object alive when the action ends, where it would otherwise be
  // destroyed.
  first.customClean = [](ActionBase&) { return false; };
  world.frames(2);
  EXPECT_EQ(kept->localScale(), Vector3(3, 3, 3));
  // The same address proves that the finished action is used again. Were the callback still set,
  // gone would survive its scaling just as kept did.
  EXPECT_EQ(&animator->add_scale(gone, 1, 3, 0.15f), &first);
  world.frames(2);
  EXPECT_FALSE(gone);
}

TEST_F(Effects, AShakenChildComesBackToRest) {
  const auto shake = with<cameraShake>();
  const auto child = thing(shake->transform());
  child->setLocalPosition({0, 5, 0});
  world.frames();
  const auto player = thing(), wall = thing();
  player->setEulerAngles({0, 90, 0});
  wall->setPosition({4, 0, 0});
  shake->shakeCamera(player->object(), 1, 0.5f, 5, 5, true, wall->object());
  // Turned by 90 degrees the player looks along x, straight at the wall, so the direction is
  // forward as seen by the player, not in world space.
  EXPECT_LT(distance(shake->hitDir, Vector3::forward), 1e-4f);
  world.frames(5);
  // While it shakes, the child stays within 0.5 of its parent's origin, not of its resting place
  // at height 5.
  EXPECT_LE(distance(child->localPosition(), {}), 0.5f);
  world.frames(30);
  EXPECT_EQ(shake->hitDir, Vector3::zero);
  EXPECT_LT(distance(child->localPosition(), {0, 5, 0}), 1e-4f);
  EXPECT_LT(engine::angleBetween(child->localRotation(), {}), 0.05f);
}

TEST_F(Effects, AFrozenCameraKeepsItsX) {
  const auto real = with<engine::Camera>();
  with<engine::CameraBrain>(real->transform());
  const auto moving = with<engine::VirtualCamera>();
  const auto freeze = with<CCamXFreeze>(moving->transform());
  freeze->m_XPosition = 2;
  moving->transform().setPosition({7, 8, 9});
  world.frames(2);
  EXPECT_EQ(real->transform().position(), Vector3(2, 8, 9));
  // The 7 has to come back, so freezing must not lose the x of the virtual camera.
  freeze->setEnabled(false);
  world.frames();
  EXPECT_EQ(real->transform().position(), Vector3(7, 8, 9));
}

TEST_F(Effects, AFlippedCameraMirrorsOnceHoweverOftenItDraws) {
  const auto camera = with<engine::Camera>();
  const auto flip = with<FlipCameraProjection>(camera->transform());
  const Vector3 plain = camera->worldToViewport({1, 1, 5});
  for (int frame = 0; frame < 2; ++frame) {
    // Called by hand twice: a flip on top of the last one would undo it, and the second round
    // would see plain again. Viewport x runs from 0 to 1, hence 1 - x.
    flip->onBeforeCull(*camera);
    EXPECT_LT(distance(camera->worldToViewport({1, 1, 5}), {1 - plain.x, plain.y, plain.z}), 1e-4f);
  }
}

TEST_F(Effects, RotationGoesOnOrIsLimitedOnce) {
  const auto turning = with<RotateObject>(), limited = with<RotateObject>();
  turning->continuousRotation = true;
  limited->stopAfterDegrees = 50;
  for (int frame = 0; frame < 2; ++frame) {
    // The test turns the object itself: 40 degrees stay below the limit, 80 exceed it and must be
    // brought back to exactly 50.
    limited->transform().rotate({0, 40, 0});
    world.frames();
  }
  EXPECT_NEAR(turning->transform().eulerAngles().y, 4, 0.01f);
  EXPECT_NEAR(limited->transform().eulerAngles().y, 50, 0.01f);
  EXPECT_FALSE(limited->rotateObject);
}

TEST_F(Effects, ABoneLeadsABlendShape) {
  const auto renderer = with<engine::SkinnedMeshRenderer>();
  const auto mesh = engine::Mesh::box()->copy();
  mesh->blendShapes.emplace_back();
  renderer->setSharedMesh(mesh);
  const auto driver = with<BlendShapeDriver>(renderer->transform());
  driver->bone = thing();
  driver->bone->setLocalPosition({0, 0, 0.5f});
  world.frames();
  // The bone's local z of 0.5 becomes a weight of 50 on a scale up to 100.
  EXPECT_EQ(renderer->blendShapeWeight(0), 50);
}

TEST_F(Effects, AnOutlineMeetsInMitredCorners) {
  const auto square = with<Polygon2D>();
  square->points = {{0, 0}, {2, 0}, {2, 2}, {0, 2}};
  const auto renderer = with<engine::MeshRenderer>(thing(square->transform()));
  // No frame passes before the mesh is read, so the outline is built as the component is added;
  // the points and the renderer have to be there first.
  with<PolygonEdgeHighlight>(renderer->transform());
  const auto& vertices = renderer->mesh()->vertices;
  ASSERT_EQ(vertices.size(), 16u);
  // Each of the four edges has four vertices: outer and inner at its start, then outer and inner
  // at its end. An outer corner is moved by 0.25 along both axes, which makes the mitre.
  const Vector3 firstEdge[] = {{-0.25f, -0.25f, 0}, {0, 0, 0}, {2.25f, -0.25f, 0}, {2, 0, 0}};
  for (int i = 0; i < 4; ++i) EXPECT_LT(distance(vertices[i], firstEdge[i]), 1e-4f) << i;
  EXPECT_LT(distance(vertices[2], vertices[4]), 1e-4f);
  // Vertex 14 is the outer end of the last edge, so this closes the ring.
  EXPECT_LT(distance(vertices[14], vertices[0]), 1e-4f);
}

}  // namespace
