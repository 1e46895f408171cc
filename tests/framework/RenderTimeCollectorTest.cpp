/*
 * Feeds a RenderTimeCollector with frames of fixed length and checks the frame rates it adds to
 * the level. Each sample is the mean of two seconds, so every case plays two.
 */
#include "game/framework/flow/RenderTimeCollector.hpp"

#include "tests/support/StandIns.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

namespace {

class RenderTimeCollectorTest : public testing::Test {
protected:
  RenderTimeCollectorTest() {
    level = engine::SceneObject::create("Level")->addComponent<IdleLevel>();
    collector = engine::SceneObject::create("Camera")->addComponent<RenderTimeCollector>();
    collector->startDelay = 0;
    world.frames();
    collector->autoReset = true;
  }
  // Frames of this length for a second, or one that is longer.
  void second(float frameTime) {
    world.application.setFixedFrameTime(frameTime);
    // 1 / 0.25 gives 4 frames. A frame of 4 s would give 0, hence at least one.
    world.frames(std::max(1, static_cast<int>(1 / frameTime)));
  }

  TestWorld world{{.fixedFrameTime = 1.0f}};
  engine::Ref<LevelController> level;
  engine::Ref<RenderTimeCollector> collector;
};

TEST_F(RenderTimeCollectorTest, GivesTheLevelTheMeanOfTwoSeconds) {
  second(1);  // with the first frame the first two seconds, while the level is not ready
  EXPECT_EQ(level->avgFpsCount, 0);
  level->InitializeState = 10'000;
  struct Case {
    float first, next;  // frame times
    std::int32_t sample;
  };
  // Means are rounded, halves to the even neighbour: (2 + 1) / 2 = 1.5 and (4 + 1) / 2 = 2.5 both
  // give 2. A mean of 0.25 would round to 0 but counts as 1.
  const Case cases[] = {
      {0.5f, 1, 2},   // 1.5
      {0.25f, 1, 2},  // 2.5
      {0.125f, 0.125f, 8},
      {4, 4, 1},  // 0.25
  };
  std::int32_t total = 0;
  for (const Case& c : cases) {
    second(c.first);
    second(c.next);
    total += c.sample;
    EXPECT_EQ(level->avgFpsTotal, total) << c.first << " " << c.next;
  }
  EXPECT_EQ(level->averageFpsString, "2,2,8,1");
  EXPECT_EQ(level->minFps, 1);

  for (int i = 0; i < 100; ++i) second(1);
  // A hundred seconds would add 50 samples to the four above, but the level takes no more than 30.
  EXPECT_EQ(level->avgFpsCount, 30);
}

}  // namespace
