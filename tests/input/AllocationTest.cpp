/*
 * Checks that repeated touches allocate nothing: the same strokes are played twice, on a scroll
 * view and beside it, and the second round must leave the counter unchanged.
 */
#include "TestFingers.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"
#include "tests/support/CountedAllocations.hpp"

TEST_F(TestFingers, TakeNoMemoryOnceWarm) {
  screen.add<engine::Image, engine::ScrollView>("List", {0, 0, 200, 200});
  const auto play = [&](engine::Vector2 from, int id) {
    press(from, id);
    for (float i = 0; i < 10; ++i) move(from + engine::Vector2(i * 10, i * 5), id);
    lift(from, id);
  };
  const auto playAll = [&] {
    play({100, 100}, 0);
    play({400, 500}, 0);
  };
  main->SetGameState(GAMESTATE::ModelPreview);
  playAll();
  const int before = allocations;
  // Without this, a counter that never counts would pass the test.
  ASSERT_GT(before, 0);
  playAll();
  EXPECT_EQ(allocations - before, 0);
}
