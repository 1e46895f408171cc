/*
 * Runs tweens in frames of 0.1 seconds and checks values, handles and callbacks after each step,
 * then tests the easing curves on their own. A tween started between frames takes its first full
 * step in the next one, so a duration of 0.2 ends after two frames. Most tests use linear easing,
 * which lets the value at a frame be read off as a plain fraction.
 */
#include "engine/base/Log.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"
#include "engine/time/Tween.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <memory>
#include <stdexcept>
#include <string>

using namespace engine;

namespace {

const TweenOptions linear{.ease = Ease::Linear};

class Tweens : public testing::Test {
protected:
  // Comes first because members are built in order and released in reverse: the scene exists
  // before the object is created and outlasts both references.
  TestWorld world;
  Ref<SceneObject> object = SceneObject::create("moved");
  Ref<Transform> transform = object->transform();
};

TEST_F(Tweens, oneAxisLeavesTheOthersAndSeveralRunSideBySide) {
  moveX(transform, 4, 0.4f, linear);
  const TweenHandle up = moveY(transform, 2, 0.2f, linear);
  for (int frame = 1; frame <= 2; ++frame) {
    // Something else moves z during the tween. A moveX that wrote back a whole stored position
    // would wipe this out.
    transform->setPosition(transform->position() + Vector3(0, 0, 5));
    world.frames();
    EXPECT_NEAR(transform->position().x, frame, 1e-5f);
    EXPECT_NEAR(transform->position().y, frame, 1e-5f);
    EXPECT_EQ(transform->position().z, frame * 5.0f);
  }
  EXPECT_FALSE(up.isRunning());
  world.frames(2);
  EXPECT_EQ(transform->position(), Vector3(4, 2, 10));  // ends exactly
}

TEST_F(Tweens, onlyUnscaledOnesRunAtTimeScaleZero) {
  Time::setTimeScale(0);
  world.frames();
  // Both last 0.2 seconds and three frames pass, yet only the unscaled one gets anywhere.
  moveX(transform, 1, 0.2f, linear);
  moveY(transform, 1, 0.2f, {.unscaled = true});
  world.frames(3);
  EXPECT_EQ(transform->position(), Vector3(0, 1, 0));
  Time::setTimeScale(1);
}

TEST_F(Tweens, endSilentlyWithTheirOwner) {
  std::string calls;
  // Counts the copies of the callback: once the count is back to 1, the ended tween has let go of
  // what its function captured.
  const auto held = std::make_shared<int>();
  const auto value =
      tweenValue(object, 0, 1, 0.3f, [&, held](float) { calls += "value "; }, {.onDone = [&] { calls += "done "; }});
  moveTo(transform, Vector3::one, 0.3f);
  world.frames();
  destroyNow(object);
  EXPECT_FALSE(value.isRunning());
  world.frames(4);
  EXPECT_EQ(calls, "value ");
  EXPECT_EQ(held.use_count(), 1);
  EXPECT_THROW(moveX(transform, 1, 1), MissingReference);
}

TEST_F(Tweens, doneMayStartTheNextWhichBeginsInTheNextFrame) {
  float last = -1;
  TweenHandle first;
  // The handle is declared before it is assigned, so that the callback can refer to it. By the
  // time onDone runs, it already counts as ended.
  first = tweenValue(object, 0, 1, 0.1f, [&](float v) { last = v; }, {.onDone = [&] {
    EXPECT_FALSE(first.isRunning());
    tweenValue(
        object, 10, 20, 0.2f, [&](float v) { last = v; }, linear);
  }});
  world.frames();
  // Still 1, so the follower has not run in the frame that started it. One frame later it is
  // halfway from 10 to 20, at 15.
  EXPECT_EQ(last, 1);
  world.frames();
  EXPECT_NEAR(last, 15, 1e-4f);
}

TEST_F(Tweens, cancelledOnesStayWhereTheyAreAndTellNobody) {
  int done = 0;
  const TweenOptions telling{.ease = Ease::Linear, .onDone = [&] { ++done; }};
  const TweenHandle one = moveX(transform, 2, 0.2f, telling);
  TweenHandle itself;
  // Cancels itself during its only update, the one that would also finish it, and still onDone
  // must stay silent.
  itself = tweenValue(
      object, 0, 1, 0.1f, [&](float) { itself.cancel(); }, telling);
  world.frames();
  one.cancel();
  // Cancelling again does nothing, and neither does cancelling a handle that never had a tween.
  one.cancel();
  world.frames(2);
  EXPECT_NEAR(transform->position().x, 1, 1e-5f);

  moveY(transform, 2, 0.1f, telling);
  moveZ(transform, 2, 0.1f, telling);
  cancelAllTweens();
  world.frames();
  EXPECT_EQ(transform->position().y, 0);
  EXPECT_EQ(done, 0);
  TweenHandle().cancel();
}

TEST_F(Tweens, punchesComeBackToTheScaleAtRestAlsoWhenTheyOverlap) {
  transform->setLocalScale({2, 2, 2});
  float largest = 0;
  const TweenOptions watching{.onUpdate = [&] { largest = std::max(largest, transform->localScale().x); }};
  punchScale(transform, Vector3::one, 0.4f, watching);
  world.frames(2);
  EXPECT_NEAR(largest, 3, 1e-5f);
  // Starts while the first punch is under way. The scale at rest must stay 2: taking the current
  // scale for it would leave the object changed for good.
  punchScale(transform, Vector3::one, 0.4f);
  world.frames(4);
  EXPECT_EQ(transform->localScale(), Vector3(2, 2, 2));
}

TEST_F(Tweens, anExceptionEndsOnlyItsOwn) {
  int logged = 0;
  setLogHook([&](std::string_view, std::string_view, LogType type) { logged += type == LogType::Exception; });
  // Throws in its first update. The second frame would log again if the tween were kept, and the
  // move started after it must still reach its end.
  const auto failing = tweenValue(object, 0, 1, 1, [](float) { throw std::runtime_error("failure"); });
  moveX(transform, 1, 0.1f);
  world.frames(2);
  EXPECT_FALSE(failing.isRunning());
  EXPECT_EQ(transform->position().x, 1);
  EXPECT_EQ(logged, 1);
  // The hook refers to a local counter, so it has to go before the test returns.
  setLogHook({});
}

TEST(Easing, startsAtZeroEndsAtOneAndTakesItsShapeBetween) {
  const struct {
    Ease kind;
    float quarter, half;
  } shapes[] = {
      {Ease::Linear, 0.25f, 0.5f},
      {Ease::InQuad, 0.0625f, 0.25f},
      {Ease::OutQuad, 0.4375f, 0.75f},
      {Ease::InOutQuad, 0.125f, 0.5f},
      {Ease::InCubic, 0.015625f, 0.125f},
      {Ease::OutCubic, 0.578125f, 0.875f},
      {Ease::InOutCubic, 0.0625f, 0.5f},
      {Ease::InSine, 0.07612f, 0.29289f},
      {Ease::OutSine, 0.38268f, 0.70711f},
      {Ease::InOutSine, 0.14645f, 0.5f},
      {Ease::InBack, -0.06414f, -0.08770f},
      {Ease::OutBack, 0.81741f, 1.08770f},
      {Ease::InOutBack, -0.09968f, 0.5f},
      {Ease::OutElastic, 0.91161f, 1.01563f},
      {Ease::OutBounce, 0.47266f, 0.76563f},
  };
  // A new kind of easing fails here until it gets a row of its own.
  EXPECT_EQ(std::size(shapes), enumTable<Ease>().entries().size());
  for (const auto& shape : shapes) {
    SCOPED_TRACE(nameOf(shape.kind));
    EXPECT_EQ(ease(shape.kind, 0), 0);
    EXPECT_EQ(ease(shape.kind, 1), 1);
    // Values close to the ends catch a curve that is exact at 0 and 1 but jumps just beside them.
    EXPECT_NEAR(ease(shape.kind, 1e-4f), 0, 5e-3f);
    EXPECT_NEAR(ease(shape.kind, 0.9999f), 1, 5e-3f);
    EXPECT_NEAR(ease(shape.kind, 0.25f), shape.quarter, 1e-4f);
    EXPECT_NEAR(ease(shape.kind, 0.5f), shape.half, 1e-4f);
  }
  // The third argument sets how far the curve overshoots: 1 - 4 * 0.125 + 3 * 0.25 = 1.25, against
  // 1.0877 by default.
  EXPECT_NEAR(ease(Ease::OutBack, 0.5f, 3), 1.25f, 1e-5f);
}

}  // namespace
