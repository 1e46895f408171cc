/*
 * Sends an autopilot through the race blocks of the first location and fails when it falls freely
 * or is knocked down by an obstacle marked for that. For each block the test fills a race's first
 * round with it, starts the race and passes it once per lane, with and without boosts. Sightings
 * gathers what was met over all races, and the end of the test checks that walls, ziplines, glass
 * and bottles really came up.
 */
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockGroupsAsset.hpp"
#include "game/level/objects/CollectableManager.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/RunWorld.hpp"

#include <gmock/gmock.h>

#include <set>

namespace {

// Notes what the hero meets.
struct Sightings {
  std::set<MOVEMENTSTATE> states;
  bool brokenGlass = false, takenBottle = false, hitRed = false;

  // Called on every frame of a pass, as a state may last only briefly. The flags are only ever
  // set, so one sighting counts for the whole test.
  void look() {
    states.insert(RunWorld::runner().MovementState());
    if (RunWorld::runner().IsIn(MOVEMENTSTATE::Dead)) {
      // A death alone is no failure. The ray from waist height looks up to 4 ahead for what
      // stopped the runner, and only an object with isHitKnockdown sets hitRed.
      const engine::Vector3 waist = RunWorld::position() + engine::Vector3::up * 0.5f;
      const engine::RayHit hit = engine::Physics::rayCast(waist, engine::Vector3::forward, 4, Gval::LayerMask_Obstacle);
      hitRed |= hit && hit.collider->getComponentInParents<LaneObject>()->isHitKnockdown;
    }
    for (const auto& pickUps : CollectableManager::instance->collectablePools)
      for (const auto& item : pickUps.pool->AliveObjects) takenBottle |= !item->MyTransform->object().activeSelf();
  }
  void lookBack(const Block& block) {
    for (const engine::Transform* object : block.LaneObjectsHolder->children())
      if (const auto pane = object->find("Glass/Pane")) brokenGlass |= !pane->object().activeSelf();
  }
};

// A first round of nothing but this block, entered in another lane each time. One who boosts does so once in every
// block, from any place on. Other pieces may knock it down then: that is the risk of a boost.
void runEveryLane(
    RunWorld& world, int race, const std::string& name, std::uint32_t seed, bool boosts, Sightings& seen) {
  const std::string& groupId = ResLoad::instance->races->Locations[0].races[race - 1].blockGroup_round1;
  auto& names =
      std::ranges::find(ResLoad::instance->BlockGroups->blockGroups, groupId, &BlockGroup::GroupId)->blocksName;
  // Every entry but the last becomes this block. The list belongs to the loaded asset, so the
  // change outlasts the race, and the next call overwrites the same entries. The list must not be
  // empty.
  std::fill(names.begin(), names.end() - 1, name);
  ASSERT_TRUE(world.startRace({race, 1, seed}));
  RaceDirector::startAutopilotWithoutBoost(100);
  // They would only take time.
  for (const auto& bot : RunWorld::level().multiplayerController->characterSceneObjects) bot->setActive(false);
  ASSERT_TRUE(world.runTo(8));
  for (int lane = -3; lane <= 3; ++lane) {
    BasicRunnerController& runner = RunWorld::runner();
    // Only a runner on the ground and in no lane change is moved. In any other state it enters the
    // block in the lane it is in.
    if (runner.MovementState() == MOVEMENTSTATE::Running && !runner.LaneChangeInProgress) runner.WarpToLane(lane, 0);
    AutopilotController& driver = *runner.getComponent<AutopilotController>();
    // The boost is timed from the last one used, up to 3 seconds on, and is left alone while one
    // is running.
    if (boosts && !driver.boostRoutine.isRunning())
      driver.nextBoost = driver.boostUsed + engine::Random::range(0.0f, 3.0f);
    const auto block = RunWorld::level().GetBlockFromPositionZ(RunWorld::position().z + 5, false);
    const float end = block->transform().position().z + 94;
    ASSERT_TRUE(world.until([&] { return seen.look(), RunWorld::position().z >= end; }, 15))
        << name << " lane " << lane;
    ASSERT_FALSE(seen.states.contains(MOVEMENTSTATE::FreeFalling) || seen.hitRed)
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
      // Blocks count as the same when their names agree from the first underscore on: "A_Roof" and
      // "B_Roof" both give "_Roof", and the second is skipped. A name needs an underscore, since
      // substr() throws without one. Unused blocks are sorted out before this, so they cannot take
      // the place of a used one.
      if (!pictures.insert(name.substr(name.find('_'))).second) continue;
      for (std::uint32_t seed = 1; seed <= seeds; ++seed)
        for (const bool boosts : {false, true})
          ASSERT_NO_FATAL_FAILURE(runEveryLane(world, race, name, seed, boosts, seen));
    }
  }
  // Without these checks the test would also pass if no race had been run or the blocks had held
  // nothing of interest.
  EXPECT_THAT(
      seen.states, testing::IsSupersetOf({MOVEMENTSTATE::WallClimb, MOVEMENTSTATE::WallRun, MOVEMENTSTATE::Zipline}));
  EXPECT_TRUE(seen.brokenGlass);
  EXPECT_TRUE(seen.takenBottle);
}
