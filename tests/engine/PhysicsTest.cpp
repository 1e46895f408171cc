/*
 * Asks the physics for rays, sweeps, overlaps and closest points and compares the answers with
 * ones worked out by hand, mostly from tables of named cases. Apart from the plain ray table,
 * where one box serves all cases, a case builds its collider, asks, and destroys it again, so that
 * nothing is left in the way of the next. A random test then holds the search through the whole
 * world against asking box after box.
 */
#include "engine/physics/Layers.hpp"
#include "engine/physics/Physics.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/RectTransform.hpp"

#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <array>
#include <functional>
#include <ostream>
#include <random>

using namespace engine;

namespace engine {
// Stands in the namespace of Vector3 because googletest finds it by the type of its argument.
static void PrintTo(const Vector3& v, std::ostream* out) { *out << '(' << v.x << ", " << v.y << ", " << v.z << ')'; }
}  // namespace engine

namespace {

template <class Shape> Ref<Shape> make(const Vector3& position, Ref<Transform> parent = {}) {
  const auto object = SceneObject::create("Collider", parent);
  object->transform().setPosition(position);
  return object->addComponent<Shape>();
}

Ref<BoxCollider> makeBox(const Vector3& position, const Vector3& size = Vector3::one) {
  const auto box = make<BoxCollider>(position);
  box->setSize(size);
  return box;
}

void expectNear(const Vector3& actual, const Vector3& expected) {
  // The limit is on the distance between the two points, not on each coordinate.
  EXPECT_LT(distance(actual, expected), 1e-4f)
      << testing::PrintToString(actual) << " instead of " << testing::PrintToString(expected);
}

void expectNear(const Bounds& actual, const Bounds& expected) {
  expectNear(actual.min, expected.min);
  expectNear(actual.max, expected.max);
}

// Against a box from (-1, 0, 9) to (1, 2, 11).
TEST(Physics, RaysAndLines) {
  TestWorld world;
  const auto box = makeBox({0, 1, 10}, {2, 2, 2});
  // A line hits the face by which it enters. One that starts inside does not hit, and one that
  // ends exactly on the face at z = 9 does, while 8.99 falls short.
  const struct {
    const char* name;
    Vector3 from, to;
    bool hits;
    Vector3 point, normal;
  } cases[] = {
      {"front face", {0.5f, 1, 0}, {0.5f, 1, 20}, true, {0.5f, 1, 9}, {0, 0, -1}},
      {"back face", {0, 1, 20}, {0, 1, 0}, true, {0, 1, 11}, {0, 0, 1}},
      {"from above", {0, 5, 10}, {0, -5, 10}, true, {0, 2, 10}, {0, 1, 0}},
      {"from below", {0, -5, 10}, {0, 5, 10}, true, {0, 0, 10}, {0, -1, 0}},
      {"ends on the face", {0, 1, 0}, {0, 1, 9}, true, {0, 1, 9}, {0, 0, -1}},
      {"ends before it", {0, 1, 0}, {0, 1, 8.99f}, false, {}, {}},
      {"leads away", {0, 1, 0}, {0, 1, -20}, false, {}, {}},
      {"passes by", {1.01f, 1, 0}, {1.01f, 1, 20}, false, {}, {}},
      {"starts inside", {0, 1, 10}, {0, 1, 20}, false, {}, {}},
      {"zero length", {0, 1, 0}, {0, 1, 0}, false, {}, {}},
      {"zero length inside", {0, 1, 10}, {0, 1, 10}, false, {}, {}},
  };
  for (const auto& c : cases) {
    // Adds the name of the case to each failure below, as the line number is the same for all.
    SCOPED_TRACE(c.name);
    const RayHit hit = Physics::lineCast(c.from, c.to);
    EXPECT_EQ(static_cast<bool>(hit), c.hits);
    // The single box must give the same answer as the whole world. This holds for misses too,
    // where both must report the same distance.
    EXPECT_EQ(Physics::rayCast(*box, c.from, c.to - c.from, distance(c.from, c.to)).distance, hit.distance);
    if (!hit || !c.hits) continue;
    EXPECT_EQ(hit.collider, box);
    // Compared exactly, because the box is not turned and its faces lie on whole numbers.
    EXPECT_EQ(hit.point, c.point);
    EXPECT_EQ(hit.normal, c.normal);
    EXPECT_FLOAT_EQ(hit.distance, distance(c.from, c.point));
  }
}

TEST(Physics, OnlyWhatIsThereNowCounts) {
  TestWorld world;
  Layers::set(31, "Last");
  const struct {
    const char* name;
    std::function<void(Ref<BoxCollider>)> change;
    bool hit;
  } cases[] = {
      {"created in this frame", [](auto) {}, true},
      {"trigger", [](auto box) { box->isTrigger = true; }, true},
      {"disabled", [](auto box) { box->setEnabled(false); }, false},
      {"enabled again",
          [](auto box) {
            box->setEnabled(false);
            box->setEnabled(true);
          },
          true},
      {"inactive", [](auto box) { box->object().setActive(false); }, false},
      {"below an inactive parent",
          [](auto box) {
            const auto parent = SceneObject::create("Parent");
            parent->setActive(false);
            box->transform().setParent(&parent->transform());
          },
          false},
      {"moved away",
          [](auto box) {
            box->transform().setPosition({0, 0, 500});
          },
          false},
      {"moved away with its parent",
          [](auto box) {
            const auto parent = SceneObject::create("Parent");
            box->transform().setParent(&parent->transform());
            // Asked before the parent moves, so that a position remembered from this query would
            // show up as a false hit afterwards.
            Physics::lineCast({0, 5, 0}, {0, -5, 0});
            parent->transform().setPosition({3, 0, 0});
          },
          false},
      {"moved away after it became a rectangle",
          [](auto box) {
            // The same question before the change, here with the box's own transform about to be
            // affected by the new component.
            Physics::lineCast({0, 5, 0}, {0, -5, 0});
            box->object().template addComponent<RectTransform>();
            box->transform().setPosition({3, 0, 0});
          },
          false},
      {"shrunk aside",
          [](auto box) {
            // The box now reaches from x = 0.35 to 0.45, which clears both the line at x = 0 and
            // the sphere of radius 0.1.
            box->setSize({0.1f, 1, 1});
            box->setCenter({0.4f, 0, 0});
          },
          false},
      {"on a layer outside the mask", [](auto box) { box->object().setLayer(3); }, false},
      {"on the last layer", [](auto box) { box->object().setLayer(Layers::byName("Last")); }, true},
      {"about to be destroyed", [](auto box) { destroy(Ref<SceneObject>(box->object())); }, true},
      {"destroyed", [](auto box) { destroyNow(Ref<SceneObject>(box->object())); }, false},
  };
  // Layer 3 is left out on purpose. Layer 31 takes the sign bit, so the mask is negative and must
  // be tested bit by bit, not by its size.
  const std::int32_t mask = Layers::mask(0) | Layers::mask(31);
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const auto box = makeBox({0, 0, 0});
    // Shows that the box is hit before the change, so that a miss afterwards is due to the change
    // alone.
    EXPECT_TRUE(Physics::lineCast({0, 5, 0}, {0, -5, 0}, mask));
    c.change(box);
    EXPECT_EQ(static_cast<bool>(Physics::lineCast({0, 5, 0}, {0, -5, 0}, mask)), c.hit);
    // Has room for more than the one expected, so that a collider reported twice would be noticed.
    std::array<Ref<Collider>, 4> found;
    EXPECT_EQ(Physics::overlapSphere({}, 0.1f, mask, found), c.hit ? 1 : 0);
    // After destroyNow() box is null. After destroy() the object is still there and has to go now,
    // or the next case would hit it.
    if (box) destroyNow(Ref<SceneObject>(box->object()));
  }
}

// A box of 2 x 4 x 6 whose centre lies 10 to the right of its object.
TEST(Physics, TurnedAndMirroredBoxesHaveExactNormals) {
  TestWorld world;
  // A quarter turn about y takes the centre from (10, 0, 0) to (0, 0, -10). Half the width of 2
  // then puts the near face at z = -11, and half the depth of 6 puts the side at x = 3. In the
  // leaning case the top, 2 above the centre line, meets x = 8 where 0.866 y - 4 = 2, which gives
  // y = 6.9282.
  const struct {
    const char* name;
    Vector3 parentScale, turn, scale;
    Vector3 from, to;
    Vector3 point, normal;
  } cases[] = {
      {"quarter turn", {1, 1, 1}, {0, 90, 0}, {1, 1, 1}, {0, 0, -20}, {0, 0, 0}, {0, 0, -11}, {0, 0, -1}},
      {"quarter turn, side", {1, 1, 1}, {0, 90, 0}, {1, 1, 1}, {9, 0, -10}, {0, 0, -10}, {3, 0, -10}, {1, 0, 0}},
      {"half turn", {1, 1, 1}, {0, 180, 0}, {1, 1, 1}, {-20, 0, 0}, {0, 0, 0}, {-11, 0, 0}, {-1, 0, 0}},
      {"mirrored", {1, 1, 1}, {0, 0, 0}, {-1, 1, 1}, {-20, 1, 1}, {0, 1, 1}, {-11, 1, 1}, {-1, 0, 0}},
      {"mirrored and stretched", {1, 1, 1}, {0, 0, 0}, {-2, 1, 1}, {-10, 0, 1}, {-30, 0, 1}, {-18, 0, 1}, {1, 0, 0}},
      {"below a mirrored parent", {-1, 1, 1}, {0, 90, 0}, {1, 1, 1}, {0, 0, -20}, {0, 0, 0}, {0, 0, -11}, {0, 0, -1}},
      {"leaning, top",
          {1, 1, 1},
          {0, 0, 30},
          {1, 1, 1},
          {8, 50, 0},
          {8, 0, 0},
          {8, 6.9282f, 0},
          {-0.5f, 0.8660254f, 0}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const auto parent = SceneObject::create("Parent");
    parent->transform().setLocalScale(c.parentScale);
    const auto box = make<BoxCollider>({}, &parent->transform());
    box->setCenter({10, 0, 0});
    box->setSize({2, 4, 6});
    box->transform().setLocalEulerAngles(c.turn);
    box->transform().setLocalScale(c.scale);
    const RayHit hit = Physics::lineCast(c.from, c.to);
    expectNear(hit.point, c.point);
    expectNear(hit.normal, c.normal);
    // Quarter and half turns must leave no rounding error in the normal, mirrored or not. The
    // leaning case, the one turned about z, has to be content with the tolerance above.
    if (c.turn.z == 0) {
      EXPECT_EQ(hit.normal, c.normal);
    }
    // The box goes with its parent; left behind, it would block the lines of later cases.
    destroyNow(parent);
  }
}

enum class Query { Sphere, Box, Capsule };

// Each moves along its way from the origin: a sphere of radius 1, a cube of 2, an upright capsule of radius 1 and
// height 4.
int sweep(Query query, const Vector3& way, std::span<RayHit> hits) {
  const float length = way.length();
  switch (query) {
    case Query::Sphere: return Physics::sphereSweep({}, 1, way, length, Physics::everyLayer, hits);
    // The box is given by half its size, so this is the cube of 2.
    case Query::Box: return Physics::boxSweep({}, {1, 1, 1}, way, length, Physics::everyLayer, hits);
    // The capsule is given by the centres of its round ends. They lie 2 apart, and a radius of 1
    // at either end makes the height 4.
    case Query::Capsule: return Physics::capsuleSweep({0, -1, 0}, {0, 1, 0}, 1, way, length, Physics::everyLayer, hits);
  }
  // Equals none of the expected counts, so a query without a branch here fails its case.
  return -1;
}

// Needs a real collider in the world, since overlapCollider() asks on behalf of one. Its sizes
// must match the capsule in sweep(), as both are held against the same table.
int overlapCapsule(std::span<Ref<Collider>> found) {
  constexpr int ownLayer = 5;  // or it would find itself
  const auto capsule = make<CapsuleCollider>({});
  capsule->object().setLayer(ownLayer);
  capsule->setRadius(1);
  capsule->setHeight(4);
  const int count = Physics::overlapCollider(*capsule, ~Layers::mask(ownLayer), found);
  // Removed at once, because the sweeps look at every layer and the next one would run into it.
  destroyNow(Ref<SceneObject>(capsule->object()));
  return count;
}

int overlap(Query query, std::span<Ref<Collider>> found) {
  switch (query) {
    case Query::Sphere: return Physics::overlapSphere({}, 1, Physics::everyLayer, found);
    case Query::Box: return Physics::overlapBox({}, {1, 1, 1}, Physics::everyLayer, found);
    case Query::Capsule: return overlapCapsule(found);
  }
  return -1;
}

TEST(Physics, SweepsAndOverlaps) {
  TestWorld world;
  // The three makers share one signature so that the table can hold any of them, but each reads
  // size in its own way: a box takes all of it, a sphere x as its radius, a capsule x as its whole
  // length with the round ends and y as its radius.
  const auto box = [](const Vector3& position, const Vector3& size) -> Ref<Collider> {
    return makeBox(position, size);
  };
  const auto sphere = [](const Vector3& position, const Vector3& size) -> Ref<Collider> {
    const auto collider = make<SphereCollider>(position);
    collider->setRadius(size.x);
    return collider;
  };
  const auto capsule = [](const Vector3& position, const Vector3& size) -> Ref<Collider> {  // lying along x
    const auto collider = make<CapsuleCollider>(position);
    collider->setRadius(size.y);
    collider->setHeight(size.x);
    collider->setAxis(0);
    return collider;
  };
  // For the ball set aside. Two radii of 1 touch when the centres are 2 apart; with 1.414 of that
  // sideways, 1.414 remains along z, so the way is 5 - 1.414 = 3.586.
  const float diagonal = std::sqrt(0.5f);
  // Over the edge at y = -0.6, z = 4, the sphere's centre passes 0.6 above and touches it 0.8
  // before, since 0.36 + 0.64 = 1, hence 3.2. The expected normal is still that of the face, not
  // the direction from the edge to the centre. Sliding along a surface without going into it is no
  // hit.
  const struct {
    const char* name;
    Query query;
    Vector3 way;
    std::function<Ref<Collider>(const Vector3&, const Vector3&)> shape;
    Vector3 position, size;
    float distance;  // below 0: no hit; 0: overlaps at the start
    // A shape that already lies inside another has no point of contact: the point is then zero and
    // the normal points against the way. The low bar shares y = 0.5 to 1 with the capsule's
    // straight part, and the middle of that, 0.75, is the point.
    Vector3 point, normal;
  } cases[] = {
      {"sphere, wall", Query::Sphere, {0, 0, 9}, box, {0, 0, 5}, {9, 9, 2}, 3, {0, 0, 4}, {0, 0, -1}},
      {"sphere, too far", Query::Sphere, {0, 0, 2.9f}, box, {0, 0, 5}, {9, 9, 2}, -1, {}, {}},
      {"sphere, leads away", Query::Sphere, {0, 0, -9}, box, {0, 0, 5}, {9, 9, 2}, -1, {}, {}},
      {"sphere, over an edge",
          Query::Sphere,
          {0, 0, 9},
          box,
          {0, -2.6f, 5},
          {9, 4, 2},
          3.2f,
          {0, -0.6f, 4},
          {0, 0, -1}},
      {"sphere, rises over an edge",  // nearer to the top, which it leaves
          Query::Sphere,
          {0, 0.9f, 9},
          box,
          {0, -2.45f, 5},
          {9, 4, 2},
          3.40184f,
          {0, -0.45f, 4},
          {0, 0, -1}},
      {"sphere, slides along a wall", Query::Sphere, {0, 0, 9}, box, {2, 0, 5}, {2, 9, 9}, -1, {}, {}},
      {"sphere, touches and goes in", Query::Sphere, {9, 0, 0}, box, {2, 0, 0}, {2, 9, 9}, 0, {1, 0, 0}, {-1, 0, 0}},
      {"sphere, in a box", Query::Sphere, {0, 0, 9}, box, {0, 0, 2}, {9, 9, 9}, 0, {}, {0, 0, -1}},
      {"sphere, ball", Query::Sphere, {0, 0, 9}, sphere, {0, 0, 5}, {1, 0, 0}, 3, {0, 0, 4}, {0, 0, -1}},
      {"sphere, ball aside",
          Query::Sphere,
          {0, 0, 9},
          sphere,
          {diagonal * 2, 0, 5},
          {1, 0, 0},
          5 - diagonal * 2,
          {diagonal, 0, 5 - diagonal},
          {-diagonal, 0, -diagonal}},
      {"sphere, capsule", Query::Sphere, {0, 0, 9}, capsule, {3, 0, 5}, {8, 1, 0}, 3, {0, 0, 4}, {0, 0, -1}},
      {"sphere, beyond the capsule's end", Query::Sphere, {0, 0, 9}, capsule, {6.1f, 0, 5}, {8, 1, 0}, -1, {}, {}},
      {"box, wall", Query::Box, {0, 0, 9}, box, {0.5f, 0, 5}, {1, 1, 2}, 3, {0, 0, 4}, {0, 0, -1}},
      {"box, in a box", Query::Box, {9, 0, 0}, box, {1.5f, 0, 0}, {2, 2, 2}, 0, {}, {-1, 0, 0}},
      {"box, slides on a floor", Query::Box, {0, 0, 9}, box, {0, -2, 5}, {9, 2, 99}, -1, {}, {}},
      {"box, ball", Query::Box, {0, 0, 9}, sphere, {0, 0, 5}, {1, 0, 0}, 3, {0, 0, 4}, {0, 0, -1}},
      {"box, ball past the corner", Query::Box, {0, 0, 9}, sphere, {1.8f, 1.8f, 5}, {1, 0, 0}, -1, {}, {}},
      {"box, capsule", Query::Box, {0, 0, 9}, capsule, {4, 0, 5}, {8, 1, 0}, 3, {1, 0, 4}, {0, 0, -1}},
      {"capsule, low bar", Query::Capsule, {0, 0, 9}, box, {0, 1, 5}, {9, 1, 2}, 3, {0, 0.75f, 4}, {0, 0, -1}},
      {"capsule, under a bar", Query::Capsule, {0, 0, 9}, box, {0, 3, 5}, {9, 1.9f, 2}, -1, {}, {}},
      {"capsule, in a capsule", Query::Capsule, {0, 9, 0}, capsule, {0, 2.5f, 0}, {8, 1, 0}, 0, {}, {0, -1, 0}},
      {"capsule, capsule", Query::Capsule, {0, 9, 0}, capsule, {0, 5, 0}, {8, 1, 0}, 2, {0, 4, 0}, {0, -1, 0}},
      {"zero length", Query::Sphere, {0, 0, 0}, box, {0, 0, 0}, {9, 9, 9}, -1, {}, {}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const auto collider = c.shape(c.position, c.size);
    std::array<RayHit, 3> hits;
    ASSERT_EQ(sweep(c.query, c.way, hits), c.distance < 0 ? 0 : 1);
    if (c.distance >= 0) {
      EXPECT_EQ(hits[0].collider, collider);
      EXPECT_NEAR(hits[0].distance, c.distance, 1e-4f);
      expectNear(hits[0].point, c.point);
      expectNear(hits[0].normal, c.normal);
    }
    std::array<Ref<Collider>, 3> found;
    // Touching is not overlapping: the case that starts at the wall has distance 0 but a real
    // point, so it does not count. With a way of zero length the sweep finds nothing, although the
    // sphere sits in the box.
    const bool overlaps = (c.distance == 0 && c.point == Vector3()) || c.way == Vector3();
    EXPECT_EQ(overlap(c.query, found), overlaps ? 1 : 0);
    destroyNow(Ref<SceneObject>(collider->object()));
  }
}

TEST(Physics, FullBuffersAreNotOverrun) {
  TestWorld world;
  for (int i = 0; i < 5; ++i) makeBox({0, 0, 2.0f * static_cast<float>(i)});
  std::array<RayHit, 4> hits;
  std::array<Ref<Collider>, 4> found;
  const Vector3 from(0, 0, -5);
  // Five boxes are in reach and three places are offered. The fourth place lies just behind them
  // and must stay empty.
  const auto firstThree = std::span(hits).first(3);
  EXPECT_EQ(Physics::rayCastAll(from, Vector3::forward, 99, Physics::everyLayer, firstThree), 3);
  EXPECT_EQ(Physics::sphereSweep(from, 1, Vector3::forward, 99, Physics::everyLayer, firstThree), 3);
  EXPECT_EQ(Physics::overlapBox({}, {9, 9, 99}, Physics::everyLayer, std::span(found).first(3)), 3);
  EXPECT_FALSE(hits[3]);
  EXPECT_FALSE(found[3]);
  // No room at all is allowed and gives a count of 0.
  EXPECT_EQ(Physics::rayCastAll(from, Vector3::forward, 99, Physics::everyLayer, {}), 0);
}

// The same answers as from asking every collider, whatever its size, wherever it lies and goes.
TEST(Physics, FindsEveryColliderOfALongTrack) {
  TestWorld world;
  std::mt19937 random(5);
  const auto number = [&](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
  std::vector<Ref<BoxCollider>> boxes;
  // Lengths run from 0.1 to about 31600 along a track of 40000, so tiny boxes lie among some that
  // cover most of it.
  for (int i = 0; i < 400; ++i)
    boxes.push_back(
        makeBox({number(-9, 9), number(-9, 9), number(-20000, 20000)}, {1, 1, std::pow(10.0f, number(-1, 4.5f))}));
  int hits = 0;
  for (int round = 0; round < 1000; ++round) {
    // One box moves in each round, two or three times per box over the test, so the search has to
    // keep up with moves and not just with the first layout.
    boxes[static_cast<std::size_t>(round) % boxes.size()]->transform().setPosition(
        {number(-9, 9), number(-9, 9), number(-20000, 20000)});
    const Vector3 from(number(-9, 9), number(-9, 9), number(-20000, 20000));
    const Vector3 to = from + Vector3(number(-9, 9), number(-9, 9), std::pow(10.0f, number(-1, 4)));
    RayHit nearest;
    for (const auto& box : boxes) {
      const RayHit hit = Physics::rayCast(*box, from, to - from, distance(from, to));
      // Asking every box in turn is slow but needs no search structure, which makes it the measure
      // for lineCast().
      if (hit && (!nearest || hit.distance < nearest.distance)) nearest = hit;
    }
    // When nothing is hit both are null, so false hits are caught as well as missed ones.
    EXPECT_EQ(Physics::lineCast(from, to).collider, nearest.collider);
    hits += nearest ? 1 : 0;
  }
  // Makes sure the comparison was not passed by lines that nearly all went through empty space.
  EXPECT_GT(hits, 100);
}

TEST(Physics, BoundsAndClosestPoints) {
  TestWorld world;
  const auto box = makeBox({0, 0, 10}, {2, 2, 4});
  box->transform().setLocalEulerAngles({0, 90, 0});
  // The turn lays the length of 4 along x, hence 2 to either side, and leaves 1 to either side of
  // z = 10.
  expectNear(box->bounds(), Bounds({-2, -1, 9}, {2, 1, 11}));
  // Despite the negative scale min must stay below max; the half height becomes 3.
  box->transform().setLocalScale({1, -3, 1});
  expectNear(box->bounds(), Bounds({-2, -3, 9}, {2, 3, 11}));
  // A point outside is drawn to the surface, while one inside, as in the next check, is its own
  // closest point.
  EXPECT_EQ(box->closestPoint({1, 5, 0}), Vector3(1, 3, 9));
  EXPECT_EQ(box->closestPoint({1, 2, 10}), Vector3(1, 2, 10));
  // The bounds must follow the transform even while the collider is disabled.
  box->setEnabled(false);
  box->transform().setPosition({});
  expectNear(box->bounds(), Bounds({-2, -3, -1}, {2, 3, 1}));

  const auto capsule = make<CapsuleCollider>({});
  capsule->setHeight(4);
  EXPECT_EQ(capsule->bounds(), Bounds({-0.5f, -2, -0.5f}, {0.5f, 2, 0.5f}));
  // The upper round end has its centre at y = 1.5, level with the point. That is 5 away sideways,
  // and the radius of 0.5 is a tenth of it: (0.3, 0.4).
  expectNear(capsule->closestPoint({3, 1.5f, 4}), {0.3f, 1.5f, 0.4f});
}

TEST(Physics, RayMeetsPlane) {
  // Neither this normal nor the direction of -3 below has length 1, yet the answer is the distance
  // of 4, not 4 / 3.
  const Vector3 up(0, 2, 0);
  EXPECT_EQ(Physics::rayPlane({0, 5, 0}, {0, -3, 0}, {7, 1, 7}, up), 4);
  EXPECT_EQ(Physics::rayPlane({0, -5, 0}, {0, 1, 0}, {7, 1, 7}, up), 6);
  // A ray that leads away from the plane, or runs along it as in the next check, gives no answer
  // rather than a negative or infinite one.
  EXPECT_FALSE(Physics::rayPlane({0, 5, 0}, {0, 1, 0}, {7, 1, 7}, up));
  EXPECT_FALSE(Physics::rayPlane({0, 5, 0}, {1, 0, 0}, {7, 1, 7}, up));
}

TEST(Layers, AreFoundByName) {
  Layers::set(7, "Obstacle");
  EXPECT_EQ(Layers::byName("Obstacle"), 7);
  EXPECT_EQ(Layers::name(7), "Obstacle");
  EXPECT_EQ(Layers::byName("obstacle"), -1);
  EXPECT_EQ(Layers::byName(""), -1);
  // The answer for an unknown name lands on bit 31, since the lowest five bits of -1 are 31; it
  // does not give an empty mask.
  EXPECT_EQ(Layers::mask(-1), INT32_MIN);
}

}  // namespace
