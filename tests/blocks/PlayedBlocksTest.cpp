#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockGroupsAsset.hpp"
#include "game/level/objects/CollectableManager.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "tests/support/RunWorld.hpp"

#include <gmock/gmock.h>

#include <set>

namespace {

// Notes what the hero meets.
struct Sightings {
  std::set<MOVEMENTSTATE> states;
  bool brokenGlass = false, takenBottle = false;

  void look() {
    states.insert(RunWorld::runner().MovementState());
    for (const auto& pickUps : CollectableManager::instance->collectablePools)
      for (const auto& item : pickUps.pool->AliveObjects) takenBottle |= !item->MyTransform->object().activeSelf();
  }
  void lookBack(const Block& block) {
    for (const engine::Transform* object : block.LaneObjectsHolder->children())
      if (const auto pane = object->find("Glass/Pane")) brokenGlass |= !pane->object().activeSelf();
  }
};

// A first round of nothing but this block, entered in another lane each time.
void runEveryLane(RunWorld& world, int race, const std::string& name, std::uint32_t seed, Sightings& seen) {
  const std::string& groupId = ResLoad::instance->races->Locations[0].races[race - 1].blockGroup_round1;
  auto& names =
      std::ranges::find(ResLoad::instance->BlockGroups->blockGroups, groupId, &BlockGroup::GroupId)->blocksName;
  std::fill(names.begin(), names.end() - 1, name);
  ASSERT_TRUE(world.startRace({race, 1, seed}));
  RaceDirector::startAutopilotWithoutBoost(100);
  ASSERT_TRUE(world.runTo(8));
  for (int lane = -3; lane <= 3; ++lane) {
    BasicRunnerController& runner = RunWorld::runner();
    if (runner.MovementState() == MOVEMENTSTATE::Running && !runner.LaneChangeInProgress) runner.WarpToLane(lane, 0);
    const auto block = RunWorld::level().GetBlockFromPositionZ(RunWorld::position().z + 5, false);
    const float end = block->transform().position().z + 94;
    ASSERT_TRUE(world.until([&] { return seen.look(), RunWorld::position().z >= end; }, 15))
        << name << " lane " << lane;
    ASSERT_FALSE(seen.states.contains(MOVEMENTSTATE::FreeFalling) || seen.states.contains(MOVEMENTSTATE::Dead))
        << name << " lane " << lane << " seed " << seed;
    seen.lookBack(*block);
  }
}

}  // namespace

// BLOCK_SEEDS=20 in the environment tries more of them.
TEST(PlayedBlocks, AFlawlessRunnerNeitherFallsNorHitsRedInAnyLaneOfAnyRaceBlock) {
  const std::uint32_t seeds = std::getenv("BLOCK_SEEDS") ? std::atoi(std::getenv("BLOCK_SEEDS")) : 1;
  RunWorld world;
  ASSERT_TRUE(world.director.goHome());
  Sightings seen;
  std::set<std::string> pictures;  // the sites share some
  for (int race = 1; race <= 3; ++race) {
    const Site site = ResLoad::instance->races->Locations[0].races[race - 1].site;
    for (const BlockTemplate& block : ResLoad::instance->SiteTemplates[engine::toInt(site)]->LevelBlockInfo->Blocks) {
      const std::string& name = block.IdentifierName;
      if (!block.UsedInGame || block.BlockType != BlockType::Default) continue;
      if (!pictures.insert(name.substr(name.find('_'))).second) continue;
      for (std::uint32_t seed = 1; seed <= seeds; ++seed)
        ASSERT_NO_FATAL_FAILURE(runEveryLane(world, race, name, seed, seen));
    }
  }
  EXPECT_THAT(
      seen.states, testing::IsSupersetOf({MOVEMENTSTATE::WallClimb, MOVEMENTSTATE::WallRun, MOVEMENTSTATE::Zipline}));
  EXPECT_TRUE(seen.brokenGlass);
  EXPECT_TRUE(seen.takenBottle);
}
