/*
 * Pins down the numbers and rules that other code builds on: rounding, conversion, rotations,
 * matrices, curves, random numbers and the log hook. Most checks compare plain results with values
 * worked out by hand, many at the edges of a range. The log test is the one with threads and
 * shared state: it installs a global hook that refers to a local counter and must take it out
 * again before the counter goes.
 */
#include "engine/base/Curve.hpp"
#include "engine/base/Log.hpp"
#include "engine/base/Math.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"

#include <gtest/gtest.h>

#include <atomic>
#include <limits>
#include <thread>

using namespace engine;

TEST(Math, RoundsAndConvertsLikeTheGameExpects) {
  for (const auto& [value, rounded] :
      {std::pair{0.5, 0.0}, {1.5, 2.0}, {2.5, 2.0}, {-0.5, 0.0}, {-1.5, -2.0}, {2.4, 2.0}})
    EXPECT_EQ(roundHalfToEven(value), rounded) << value;
  const double infinity = std::numeric_limits<double>::infinity();
  // Infinity, NaN and the first whole number beyond either end give INT32_MIN, where a plain cast
  // would be undefined.
  for (const double value : {infinity, -infinity, std::nan(""), 2147483648.0, -2147483649.0})
    EXPECT_EQ(toInt32(value), INT32_MIN) << value;
  EXPECT_EQ(toInt32(-2.9), -2);
  // A step of 5 ends at the target and does not pass it.
  EXPECT_EQ(moveTowards(1.0f, 2.0f, 5.0f), 2.0f);
  EXPECT_EQ(moveTowards(1.0f, -2.0f, 0.5f), 0.5f);
  EXPECT_TRUE(approximately(0, 1e-45f));
  EXPECT_FALSE(approximately(1, 1.00001f));
  EXPECT_EQ(Vector3(1e-5f, 0, 0).normalized(), Vector3());
}

TEST(Math, EulerDegreesTurnAboutZThenXThenY) {
  const auto near = [](const Vector3& a, const Vector3& b) { return (a - b).length() < 0.01f; };
  EXPECT_TRUE(near(Quaternion::euler(0, 90, 0) * Vector3::forward, Vector3::right));
  EXPECT_TRUE(near(Quaternion::euler(90, 0, 0) * Vector3::forward, -Vector3::up));
  EXPECT_TRUE(near(Quaternion::euler(0, 0, 90) * Vector3::right, Vector3::up));
  // Shows the order: X takes up to forward, then Y takes forward to right. With Y first, up would
  // stay in place and end at forward.
  EXPECT_TRUE(near(Quaternion::euler(90, 90, 0) * Vector3::up, Vector3::right));
  // Angles come back between 0 and 360. At 270 about X the turns about Y and Z have the same axis,
  // so Z is 0 here.
  for (const Vector3& angles :
      {Vector3(10, 20, 30), Vector3(350, 200, 300), Vector3(89.9f, 10, 20), Vector3(270, 45, 0)})
    EXPECT_TRUE(near(Quaternion::euler(angles).toEuler(), angles)) << angles.x;
  for (const Vector3& way :
      {Vector3(1, 2, 3), Vector3(0, 1, 0), Vector3(0, -1, 0), Vector3(0, 0, -1), Vector3(-1, 0, 0)})
    EXPECT_TRUE(near(Quaternion::look(way) * Vector3::forward, way.normalized())) << way.x << way.y << way.z;
}

TEST(Math, AMatrixUndoesItself) {
  const Matrix4 placement = Matrix4::placement({1, 2, 3}, Quaternion::euler(20, 40, 60), {2, -3, 4});
  const Matrix4 one = placement * placement.inverse();
  for (int i = 0; i < 16; ++i) EXPECT_NEAR(one.m[i], Matrix4().m[i], 1e-5);
  // The product of the scales, 2 * -3 * 4. Turning and moving do not change it.
  EXPECT_NEAR(placement.determinant(), -24, 1e-4);
}

TEST(Curve, RunsSmoothlyThroughItsKeysAndHoldsItsEnds) {
  const Curve curve = Curve::easeInOut(1, 10, 3, 20);
  // At 1.5 a quarter of the way is done: 3 * 0.25² - 2 * 0.25³ = 0.15625, and 10 + 10 * 0.15625 =
  // 11.5625. Outside the keys the nearest end value holds.
  for (const auto& [t, value] : {std::pair{0.0f, 10.0f}, {1.0f, 10.0f}, {1.5f, 11.5625f}, {2.0f, 15.0f}, {9.0f, 20.0f}})
    EXPECT_FLOAT_EQ(curve.evaluate(t), value) << t;
  EXPECT_EQ(Curve().evaluate(1), 0);
}

TEST(Random, TwisterGivesTheKnownNumbers) {
  MersenneTwister twister;
  std::uint32_t last = 0;
  for (int i = 0; i < 10'000; ++i) last = twister.next();
  // The C++ standard gives this as the 10000th number of std::mt19937 with its default seed.
  EXPECT_EQ(last, 4123659995u);
}

TEST(Random, RangesEndWhereTheyShould) {
  bool low = false, high = false;
  for (int i = 0; i < 1000; ++i) {
    // The upper end is left out, so only three values can come. An empty range, as below, gives
    // its lower end.
    const int value = Random::range(INT32_MAX - 3, INT32_MAX);
    ASSERT_TRUE(value >= INT32_MAX - 3 && value < INT32_MAX);
    low |= value == INT32_MAX - 3;
    high |= value == INT32_MAX - 1;
  }
  EXPECT_TRUE(low && high);
  EXPECT_EQ(Random::range(5, 5), 5);
}

TEST(ThreadsLog, AHookHearsEveryThreadButNotItself) {
  // Atomic, because the hook runs on the threads that log.
  std::atomic<int> heard = 0;
  setLogHook([&](std::string_view, std::string_view stack, LogType type) {
    heard += type == LogType::Exception && !stack.empty();
    // Must not reach the hook again, or it would call itself without end.
    logInfo("from inside the hook");
  });
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i)
    threads.emplace_back([] {
      try {
        throw std::runtime_error("thrown");
      } catch (...) {
        logCurrentException("a thread");
      }
    });
  for (std::thread& thread : threads) thread.join();
  // After the threads have ended and while heard still exists, since the hook refers to it.
  setLogHook({});
  logInfo("nobody hears this");
  EXPECT_EQ(heard, 4);
}
