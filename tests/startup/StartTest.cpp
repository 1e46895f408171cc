#include "tests/support/GameWorld.hpp"

TEST(Start, LeadsToTheMenu) {
  GameWorld world;
  EXPECT_TRUE(world.reachMenu());
}
