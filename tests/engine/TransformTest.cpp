/*
 * Checks how placements pass down a hierarchy, what a change of parent keeps, how children are
 * ordered and when listeners are told. The tests write to one transform and read another, mostly
 * below it, since a write has to show in the next read without a frame in between. No test here
 * runs a frame.
 */
#include "engine/scene/Scenes.hpp"
#include "engine/scene/Transform.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Compares by distance, because chains of rotations and scales leave small rounding errors. The
// message prints both vectors, which the bare length would hide.
void expectNear(const Vector3& actual, const Vector3& expected, float tolerance = 1e-4f) {
  EXPECT_LT((actual - expected).length(), tolerance)
      << "(" << actual.x << ", " << actual.y << ", " << actual.z << ") instead of (" << expected.x << ", " << expected.y
      << ", " << expected.z << ")";
}

}  // namespace

TEST(Transform, AWriteCountsAtOnceForAllBelow) {
  TestWorld world;
  Transform& top = SceneObject::create("top")->transform();
  Transform& middle = SceneObject::create("middle", top)->transform();
  Transform& low = SceneObject::create("low", middle)->transform();
  low.setLocalPosition({0, 0, 1});
  expectNear(low.position(), {0, 0, 1});
  top.setLocalEulerAngles({0, 90, 0});  // +z turns to +x
  expectNear(low.position(), {1, 0, 0});
  // The mirrored z takes the lowest point from 1 to -2 along its parent's axis, and the turn above
  // maps that to x = -2.
  middle.setLocalScale({1, 1, -2});
  expectNear(low.position(), {-2, 0, 0});
  expectNear(low.worldScale(), {1, 1, -2});
  top.setPosition({0, 5, 0});
  // A world position has to be converted back through the turned, mirrored and moved parents
  // before it is stored. Reading it again proves that the conversion undoes the chain.
  low.setPosition({3, 3, 3});
  expectNear(low.position(), {3, 3, 3});
  expectNear(low.inverseTransformPoint(low.transformPoint({1, 2, 3})), {1, 2, 3});
}

TEST(Transform, ANewParentKeepsTheWorldOrTheLocalValues) {
  TestWorld world;
  Transform& parent = SceneObject::create("parent")->transform();
  parent.setPosition({1, 2, 3});
  parent.setEulerAngles({10, 20, 30});
  // The scales differ in sign but not in magnitude along the axes, so no shear arises and the
  // child's angles and scale can be kept in full.
  for (const auto& [keepWorld, scaleAbove] : {std::pair(true, Vector3(2, 2, 2)),
           std::pair(true, Vector3(-1, 1, 1)),
           std::pair(true, Vector3(-3, -3, -3)),
           std::pair(false, Vector3(2, 2, 2))}) {
    parent.setLocalScale(scaleAbove);
    Transform& child = SceneObject::create("child")->transform();
    child.setLocalPosition({4, 5, 6});
    child.setLocalEulerAngles({40, 50, 60});
    child.setParent(parent, keepWorld);
    const Vector3 position = keepWorld ? child.position() : child.localPosition();
    const Vector3 angles = keepWorld ? child.eulerAngles() : child.localEulerAngles();
    const Vector3 scale = keepWorld ? child.worldScale() : child.localScale();
    expectNear(position, {4, 5, 6});
    // Angles get a wider tolerance than positions, as they are worked out again from the rotation.
    expectNear(angles, {40, 50, 60}, 1e-3f);
    expectNear(scale, {1, 1, 1});
    // With a world scale of 1 a transformed unit vector must match forward, also below a mirrored
    // parent. With local values kept, the parent's 2 would double its length.
    if (keepWorld) expectNear(child.transformVector({0, 0, 1}), child.forward());
  }
  // The parent would hang below its own child, which would close a loop.
  parent.setParent(parent.child(0));  // refused
  EXPECT_FALSE(parent.parent());
}

TEST(Transform, ChildrenKeepTheirOrder) {
  TestWorld world;
  Transform& parent = SceneObject::create("parent")->transform();
  for (const char* name : {"a", "b", "c", "d"}) SceneObject::create(name, parent);
  const auto order = [&] {
    std::string names;
    for (const Transform* child : parent.children()) names += child->name();
    return names;
  };
  // The index counts after the child has been taken out: without a the rest is "bcd", and place 2
  // lies between c and d.
  parent.child(0)->setSiblingIndex(2);
  EXPECT_EQ(order(), "bcad");
  parent.child(3)->setAsFirstSibling();
  EXPECT_EQ(order(), "dbca");
  parent.child(0)->setAsLastSibling();
  EXPECT_EQ(order(), "bcad");
  EXPECT_EQ(parent.child(3)->siblingIndex(), 3);
  EXPECT_FALSE(parent.child(4) || parent.child(-1));
  SceneObject::create("deep", parent.child(2));
  EXPECT_EQ(parent.find("a/deep")->name(), "deep");
  EXPECT_FALSE(parent.find("b/deep"));
}

TEST(Transform, ListenersAreToldOnceUntilThePlacementIsReadAgain) {
  struct Listener final : TransformListener {
    int told = 0;
    void onPlacementChanged() override { ++told; }
  } listener;
  TestWorld world;
  Transform& parent = SceneObject::create("parent")->transform();
  Transform& child = SceneObject::create("child", parent)->transform();
  child.addListener(listener);
  // Read for its effect, not its value: a read arms the listener for the next change. The two
  // writes that follow make one call, and a further write is told only after another read.
  child.position();
  parent.setPosition({1, 0, 0});
  parent.setPosition({2, 0, 0});
  EXPECT_EQ(listener.told, 1);
  child.position();
  parent.setPosition({3, 0, 0});
  EXPECT_EQ(listener.told, 2);
  child.removeListener(listener);
}
