/*
 * Checks plane and space geometry with small inputs that can be worked out by hand, using a
 * tolerance where angles or roots come in. Cases without an answer, such as parallel lines or a
 * target that can't be reached, stand beside the normal ones and expect zero.
 */
#include "game/util/maths/Math2D.hpp"
#include "game/util/maths/Math3D.hpp"

#include <gtest/gtest.h>

using engine::Vector3;

TEST(Math2D, RotatesAndMeasuresAngles) {
  const Vector3 turned = Math2D::rotatedf(1, 0, engine::pi / 2);
  EXPECT_NEAR(turned.x, 0, 1e-6f);
  EXPECT_NEAR(turned.y, 1, 1e-6f);
  // The corner comes first, and the answer is in degrees, while the other two functions take
  // radians.
  EXPECT_NEAR(Math2D::angleBetweenPoints({1, 1}, {2, 1}, {1, 3}), 90, 0.001f);
  EXPECT_NEAR(Math2D::PointDistanceFromAngledLine(engine::pi / 4, 2, 0), std::sqrt(2.0f), 1e-5f);
}

TEST(Math2D, TrianglesHaveADirection) {
  const engine::Vector2 a{0, 0}, b{1, 0}, c{0, 1};
  EXPECT_TRUE(Math2D::PointInsideTriangle(a, b, c, {0.2f, 0.2f}, 0));
  EXPECT_TRUE(Math2D::PointInsideTriangle(a, b, c, {0.5f, 0}, 0));
  EXPECT_FALSE(Math2D::PointInsideTriangle(a, b, c, {0.5f, 0}, 0.01f));
  // The corners have to be given counter-clockwise; swapping two of them turns the sign of each
  // side.
  EXPECT_FALSE(Math2D::PointInsideTriangle(a, c, b, {0.2f, 0.2f}, 0));
}

TEST(Math2D, FixedPointNumbers) {
  // Hundredths are stored, with halves rounded to the even neighbour: 12.5 becomes 12 and 37.5
  // becomes 38. Large values must be limited before the conversion, which C++ leaves undefined for
  // a float outside the target's range.
  const struct {
    float value;
    std::int16_t stored;
  } cases[] = {{0.125f, 12}, {0.375f, 38}, {-0.125f, -12}, {400, 32767}, {-400, -32768}, {1e20f, 32767}};
  for (const auto& c : cases) EXPECT_EQ(Math2D::FloatToShort(c.value), c.stored) << c.value;
  EXPECT_EQ(Math2D::ShortToFloat(12), 0.12f);
}

TEST(Math3D, LinesMeetOnlyInOnePlane) {
  const struct {
    Vector3 point2, direction2;
    bool meet;
    Vector3 at;
  } cases[] = {{{3, -2, 0}, {0, 1, 0}, true, {3, 0, 0}},
      {{0, 1, 0}, {1, 0, 0}, false, {}},    // parallel
      {{3, -2, 1}, {0, 1, 0}, false, {}}};  // one above the other
  for (const auto& c : cases) {
    Vector3 at{9, 9, 9};
    EXPECT_EQ(Math3D::LineLineIntersection(at, {0, 0, 0}, {1, 0, 0}, c.point2, c.direction2), c.meet);
    EXPECT_EQ(at, c.at);
  }
  EXPECT_EQ(Math3D::GetClosestPointOnLine({0, 1, 0}, {5, 0, 0}, {3, 4, 4}), Vector3(3, 1, 0));
}

TEST(Math3D, ShotsMeetMovingTargets) {
  // Time is distance over closing speed: 20 / (10 - 5) = 4 and 30 / (10 + 5) = 2. At equal speeds
  // the squared term of the equation vanishes, so it must be solved as a linear one.
  const struct {
    float shotSpeed;
    Vector3 position, velocity;
    float time;
  } cases[] = {{10, {0, 0, 20}, {}, 0},
      {10, {0, 0, 20}, {0, 0, 5}, 4},
      {10, {0, 0, 30}, {0, 0, -5}, 2},
      {5, {0, 0, 20}, {0, 0, -5}, 2},  // both equally fast
      {5, {0, 0, 20}, {0, 0, 10}, 0},  // never
      {5, {}, {0, 0, 5}, 0}};          // it is there
  for (const auto& c : cases)
    EXPECT_NEAR(Math3D::FirstOrderInterceptTime(c.shotSpeed, c.position, c.velocity), c.time, 1e-5f)
        << c.position.z << " " << c.velocity.z;
  EXPECT_EQ(Math3D::FirstOrderIntercept({}, {}, 10, {0, 0, 20}, {0, 0, 5}), Vector3(0, 0, 40));
}

TEST(Math3D, BoundsGrowWithTheirPoints) {
  Math3D::BoundsCalculator calculator;
  calculator.Finish();
  EXPECT_EQ(calculator.GetBounds(), engine::Bounds());

  calculator.ResetBounds();
  calculator.AddPoint({1, 2, 3});
  EXPECT_EQ(calculator.GetCenter(), Vector3(1, 2, 3));
  EXPECT_EQ(calculator.GetSize(), Vector3::zero);
  const auto moved = engine::Matrix4::placement({10, 0, 0}, engine::Quaternion::euler(0, 90, 0), {2, 1, 1});
  // Scaling makes x reach 2 either way and the quarter turn lays that along z, so the box spans 9
  // to 11 in x and -2 to 2 in z. The earlier point extends this to 1 and 3.
  calculator.AddPointsFromBounds(moved, {{-1, -1, -1}, {1, 1, 1}});
  const engine::Bounds bounds = calculator.GetBounds();
  EXPECT_NEAR(bounds.min.x, 1, 1e-5f);
  EXPECT_NEAR(bounds.max.x, 11, 1e-5f);
  EXPECT_NEAR(bounds.min.z, -2, 1e-5f);
  EXPECT_NEAR(bounds.max.z, 3, 1e-5f);
}
