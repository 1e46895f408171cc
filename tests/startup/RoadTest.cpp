#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "tests/support/GameWorld.hpp"
#include "tests/support/MemoryUse.hpp"

namespace {

// The same four tracks in turn, for a larger one would leave larger buffers behind.
void playAndReturn(GameWorld& world, std::uint32_t round) {
  Main::instance->LevelGenerationSeed = 1 + round % 4;
  Main::instance->RandomGenerator = engine::MersenneTwister(round % 4);
  Main::instance->RuntimeStatisticsValues->SetPlayMode(PLAYMODE::free_run);
  Main::instance->loadLevel();
  ASSERT_TRUE(world.until([] { return LevelController::instance && LevelController::instance->InitializeDone(); }));
  world.seconds(0.5f);
  EXPECT_FALSE(LoadingScreenBase::_instance->LoadingScreenVisible()) << "the race is seen";
  Main::instance->loadMenu("", GAMESTATE::MainMenu);
  ASSERT_TRUE(world.until(GameWorld::inMenu));
  world.seconds(1);
  EXPECT_FALSE(LoadingScreenBase::_instance->LoadingScreenVisible()) << "the menu is seen";
}

}  // namespace

TEST(Road, LeadsFiftyTimesFromTheMenuIntoTheLevelAndBack) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  for (int round = 0; round < 6; ++round) playAndReturn(world, round);
  const MemoryUse early =
      MemoryUse::now();  // after the same tracks as the late one, whose assets are the ones in memory
  for (int round = 6; round < 50 && !HasFatalFailure(); ++round) playAndReturn(world, round);
  const MemoryUse late = MemoryUse::now();
  EXPECT_EQ(late.components, early.components);
  EXPECT_LT(late.bytes, early.bytes + 64 * 1024);
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}
