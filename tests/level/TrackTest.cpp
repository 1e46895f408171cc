// The track of the real game, and small blocks of its own for what the shipped ones do not use.

#include "engine/graphics/LineRenderer.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/level/objects/Zipline.hpp"
#include "game/level/track/LoaderJobs.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/level/track/Transitions.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "tests/support/RunWorld.hpp"

#include <gmock/gmock.h>

#include <map>

namespace {

using JobQueueJobs::LevelController_CheckChangeSite;
using testing::ElementsAre;
using testing::IsEmpty;
constexpr Site streets = Site::Brinmoville_Streets, rooftops = Site::Brinmoville_Rooftops;

// A minimal block of the streets with no objects or triggers, so nothing happens on it by itself.
// A target site makes it usable as a transition, and EndOfRoad makes that transition a forced one.
BlockTemplate plainBlock(BlockType type, Site target = {}, BlockFlags flags = {}) {
  return {.UsedInGame = true,
      .Site = streets,
      .IdentifierName = engine::nameOf(type),
      .BlockType = type,
      .TargetSite = target,
      .objectFlags = flags,
      .BlockLength = 3,
      .LaneCount = 3};
}

class TrackTest : public testing::Test, protected GameState {
protected:
  // Done here and not in a constructor, because a fatal assertion needs a void function, and its
  // failure here keeps the test body from running.
  void SetUp() override { ASSERT_TRUE(world.director.goHome()); }

  static SiteTemplate& site(Site one) { return *LevelController::GetSiteTemplate(one); }
  static float z() { return RunWorld::position().z; }

  // Nothing is in the way on either site, and the streets end with this.
  void startTowards(const BlockTemplate& transition) {
    // Changes the loaded templates themselves, so it has to happen before the run starts and
    // builds blocks from them. Objects that a test wants on a block have to be added after this
    // call.
    for (const Site one : {streets, rooftops})
      for (BlockTemplate& block : site(one).LevelBlockInfo->Blocks) {
        block.LaneObjects.clear();
        block.LevelTriggers.clear();
      }
    // Replaces the list instead of adding to it, so that this is the one transition the streets
    // can choose.
    site(streets).TransitionBlocks->Blocks = {transition};
    site(streets).BlockOffsetAfterJunction = {9, 0, 9};
    // The indexes by which blocks are chosen are worked out from the lists, so they have to be
    // renewed after a change.
    site(streets).CategorizeBlocks();
    // A failure here leaves only this helper, and the test itself goes on.
    ASSERT_TRUE(world.startFreeRun(1, streets));
  }

  // Runs until the transition is built.
  std::shared_ptr<BlockPromise> awaitTransition() {
    // Stays null when no transition turns up in time, which is why callers check the result before
    // they use it.
    std::shared_ptr<BlockPromise> found;
    world.until([&] {
      for (const auto& promise : level().ActiveBlocks)
        if (promise->Template->TransitionBlock) found = promise;
      // Waiting for the activation as well means that the transition's Block and those around it
      // can be used.
      return found && level().AllBlocksActivated();
    });
    return found;
  }

  // The blocks that can be seen lie end to end from under the player to beyond the fog.
  static void expectUnbrokenRoad() {
    // Looks every 5 units, the last time at 145. Each block has to be centred and point straight
    // ahead, which also shows that a branch was turned into line after a junction.
    for (float ahead = 0; ahead < 150; ahead += 5) {
      const engine::Ref<Block> block = level().GetBlockFromPositionZ(z() + ahead, false);
      ASSERT_TRUE(block) << "no block at " << z() + ahead;
      EXPECT_NEAR(block->transform().position().x, 0, 0.01f);
      EXPECT_NEAR(block->transform().forward().z, 1, 0.01f);
    }
  }

  RunWorld world;
};

}  // namespace

// --- the free run

TEST_F(TrackTest, TheSameSeedGivesTheSameTrack) {
  // Runs 1300 units and describes each block by its name and the lanes of its objects, under the
  // position where it begins. Two runs are equal only if the same blocks stand at exactly the same
  // places.
  const auto trackOf = [&](std::uint32_t seed, float frameTime) {
    std::map<float, std::string> track;
    EXPECT_TRUE(world.startFreeRun(seed, streets));
    world.application.setFixedFrameTime(frameTime);
    RaceDirector::startAutopilot();
    EXPECT_TRUE(world.until(
        [&] {
          for (const auto& promise : level().ActiveBlocks) {
            // A block that is not activated yet is left for a later frame, when its objects are
            // there. The limit keeps out blocks further on, which depend on how far ahead the
            // level has built when the run stops.
            if (!promise->Activated() || promise->Position.z > 1300 || track.contains(promise->Position.z)) continue;
            std::string& text = track[promise->Position.z] = promise->Template->IdentifierName;
            for (const engine::Ref<LaneObject> object : promise->Block->MyLaneObjects)
              if (object)
                text += " " + std::to_string(LevelController::GetClosestLane(object->transform().position().x));
          }
          return z() > 1300;
        },
        200));
    return track;
  };
  const auto first = trackOf(7, 1 / 60.0f);
  EXPECT_NE(trackOf(8, 1 / 60.0f), first);
  // Longer frames shift the moments at which blocks are built. The track stays the same, so its
  // choices must not depend on the frame rate.
  EXPECT_EQ(trackOf(7, 1 / 25.0f), first);
}

// TRACK_KM=20 for the long form.
TEST_F(TrackTest, AFreeRunGoesFromSiteToSiteAndNothingComesOrGoesInView) {
  // The variable is in kilometres: 20 gives 20000 metres, and without it 5000 are run.
  const float metres = std::getenv("TRACK_KM") ? 1000 * std::stof(std::getenv("TRACK_KM")) : 5000;
  ASSERT_TRUE(world.startFreeRun(3, rooftops));
  RaceDirector::startAutopilot();
  std::vector<Site> fogs = {rooftops};
  float nearestEnd = LevelController::infinity, nearestStart = LevelController::infinity;
  std::size_t mostBlocks = 0;
  // The limit grows with the distance and allows for an average of 10 metres a second, so 5000
  // metres get 500 seconds.
  ASSERT_TRUE(world.until(
      [&] {
        // The shortest stretch of road ahead in the whole run. It has to stay beyond the distance
        // at which the fog hides the end.
        nearestEnd = std::min(nearestEnd, level().LastActiveBlockPosZ() - z());
        // Left out near the start, where the first block still begins close behind the player.
        if (z() > 60) nearestStart = std::min(nearestStart, z() - level().ActiveBlocks.front()->Position.z);
        mostBlocks = std::max(mostBlocks, level().ActiveBlocks.size());
        // Notes only changes, so five entries mean that the fog has changed four times.
        if (level().SiteTemplateForFog->site != fogs.back()) fogs.push_back(level().SiteTemplateForFog->site);
        return z() > metres;
      },
      metres / 10));
  EXPECT_GT(nearestEnd, 145) << "the fog is not thick enough before that";
  EXPECT_GT(nearestStart, 30);
  EXPECT_LE(mostBlocks, 8u);
  EXPECT_GE(fogs.size(), 5u);
  // Without the boost from the stats, the basic speed has reached its limit exactly by the end.
  EXPECT_FLOAT_EQ(world.runner().BaseMovementSpeed() - world.runner().StatSpeedBoost(),
      ResLoad::instance->GeneralConfigs->BasicRunnerSettings.MaxMovementSpeed);
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(TrackTest, NoBlockGoesFromUnderASlowBot) {
  ASSERT_TRUE(world.startRace());
  RaceDirector::startAutopilot();
  const auto bot = level().multiplayerController->characterSceneObjects.at(0)->getComponent<BasicRunnerController>();
  // The bot stays near the start while the player runs on, so the blocks between them are long out
  // of the player's sight but still needed.
  bot->isHaltAllMovement = true;
  ASSERT_TRUE(world.runTo(450));
  EXPECT_LT(level().ActiveBlocks.front()->Position.z, 0);

  // Nor when the player passes a transition, or the site changes.
  level().BlockGenerationOnHoldUntil = z();
  world.frames(3);
  const JobQueue::Job change = level().ChangeSite(Site::Mexico_Greybox, true, false, 0, {}, true);
  ASSERT_TRUE(world.until([&] { return change->IsDone(); }));
  // Checks the whole way back to the start in steps of 20, not just the block under the bot.
  for (float behind = 0; behind < z(); behind += 20)
    EXPECT_TRUE(level().GetBlockFromPositionZ(behind, false)) << behind;

  // Now the blocks before the bot may go, but the one under him at 130 has to stay.
  bot->transform().setPosition({0, 0, 130});
  ASSERT_TRUE(world.runTo(500));
  EXPECT_GT(level().ActiveBlocks.front()->Position.z, 0);
  EXPECT_TRUE(level().GetBlockFromPositionZ(130, false));
}

// --- faulty content

TEST_F(TrackTest, ASiteWithoutBlocksIsLoggedAndCanBeLeft) {
  // The site keeps its template but has nothing to build. The run still counts as started, both
  // gaps are logged, and the way back to the menu stays open.
  site(streets).LevelBlockInfo->Blocks.clear();
  site(streets).CategorizeBlocks();
  ASSERT_TRUE(world.startFreeRun(1, streets));
  world.frames(10);
  EXPECT_TRUE(world.logged("No starting block found for site Brinmoville_Streets"));
  EXPECT_TRUE(world.logged("no block found Brinmoville_Streets speed 1"));
  EXPECT_TRUE(world.director.goHome());
}

TEST_F(TrackTest, ABlockWithAMissingObjectIsBuiltWithoutIt) {
  // The only object of the first block refers to an asset that does not exist. The block is built
  // all the same, and the log names the asset.
  site(streets).GetSiteStartingBlock(0)->LaneObjects = {
      {.AssetName = "no-such-thing", .ObjectType = LaneObjectType::Obstacle_H1, .ObjectAssetIndex = 99}};
  ASSERT_TRUE(world.startFreeRun(1, streets));
  EXPECT_TRUE(world.runTo(100));
  EXPECT_TRUE(world.logged("no-such-thing"));
}

// --- the choice of blocks

TEST_F(TrackTest, BlocksAreChosenBySpeedAndComeOnceEachWay) {
  ASSERT_TRUE(world.startFreeRun());
  const auto own = engine::createAsset<SiteTemplate>();
  own->LevelBlockInfo = engine::createAsset<BlockInfo>();
  own->TransitionBlocks = engine::createAsset<BlockInfo>();
  std::vector<BlockTemplate>& blocks = own->LevelBlockInfo->Blocks;
  // Only blocks 0 and 1 can come at speed 3: block 2 needs at least 4, block 3 is the start, and
  // block 4 is not in use.
  blocks = {plainBlock(BlockType::Default),
      plainBlock(BlockType::Corridor, {}, BlockFlags::DisableMirroring),
      plainBlock(BlockType::Plug),
      plainBlock(BlockType::StartingBlock),
      plainBlock(BlockType::Default)};
  blocks[2].MinSpeed = 4;
  blocks[4].UsedInGame = false;
  // Without EndOfRoad a transition is optional, as 0 and 2 are. The teleport has the flag, so its
  // target is listed as forced. The checkpoint is in neither list and has an index of its own.
  own->TransitionBlocks->Blocks = {plainBlock(BlockType::Junction_Left, rooftops),
      plainBlock(BlockType::TeleportTransition, rooftops, BlockFlags::EndOfRoad),
      plainBlock(BlockType::LowLaneEntrance, streets),
      plainBlock(BlockType::FreeRunCheckpoint)};
  own->CategorizeBlocks();
  EXPECT_THAT(own->OptionalSiteChangeIndexes, ElementsAre(0, 2));
  EXPECT_THAT(own->TransitionsToSitesForced, ElementsAre(rooftops));
  EXPECT_EQ(own->CheckpointBlockIndex, 3);
  EXPECT_EQ(own->GetSiteStartingBlock(1), &blocks[3]);
  // Only the streets are allowed, which leaves transition 2. Transitions count downwards from -1,
  // so index 2 becomes -1 - 2 = -3 and cannot be mistaken for an ordinary block.
  EXPECT_EQ(own->GetSiteChangeTemplate(0, own->OptionalSiteChangeIndexes, SiteFlags::Brinmoville_Streets)->MyIndex, -3);

  std::map<std::int32_t, int> uses;
  // In a round, block 0 comes plain and mirrored and block 1 only plain, since it must not be
  // mirrored. That makes three draws a round, so thirty draws are ten rounds with 20 and 10 uses.
  for (int i = 0; i < 30; ++i) ++uses[own->GetNextBlock(0, 3)->MyIndex];
  EXPECT_EQ(uses, (std::map<std::int32_t, int>{{0, 20}, {1, 10}}));

  // Both remaining blocks are now too slow for speed 3.
  blocks[0].MaxSpeed = blocks[1].MaxSpeed = 2;
  EXPECT_TRUE(own->GetNextBlock(0, 3)) << "a block of the wrong speed is better than none";
  EXPECT_THAT(world.errors(), ElementsAre("no block found None speed 3"));
}

TEST_F(TrackTest, SitesAreDrawnByTheWeightsOfTheTuningAsset) {
  // The rows are changed in place, and the two values are weights of their own: together they make
  // 400 for both sites.
  auto& rows = ResLoad::instance->GeneralConfigs->siteValues.sites;
  rows[0].WeightPickByRandom.WeightAccumulated = 100;
  rows[1].WeightPickByRandom.WeightAccumulated = 300;
  const Site both[] = {streets, rooftops};
  const auto draw = [&](float chance, SiteFlags allowed) {
    const float total = LevelController_CheckChangeSite::GetTotalWeight(both, allowed);
    const SiteTemplate* const drawn =
        LevelController_CheckChangeSite::GetWeightedRandomSite(chance, total, both, allowed);
    return drawn ? drawn->site : Site::None;
  };
  // 0.24 * 400 = 96 is below the streets' 100, while 0.25 * 400 = 100 is not and goes to the
  // rooftops.
  EXPECT_EQ(draw(0.24f, SiteFlags::Any), streets);
  EXPECT_EQ(draw(0.25f, SiteFlags::Any), rooftops);
  // Only the streets count here, so the total is 100. A chance of exactly 1 still has to end at an
  // allowed site and not beyond the last one.
  EXPECT_EQ(draw(1, SiteFlags::Brinmoville_Streets), streets);
  EXPECT_EQ(draw(0.5f, SiteFlags::Highway_Airport), Site::None);
}

// --- other ways between sites

TEST_F(TrackTest, AtAJunctionTheChosenBranchBecomesTheRoad) {
  BlockTemplate fork = plainBlock(BlockType::Junction_LeftAndRight, rooftops);
  // Both branches lead to the same site, so the choice between left and right is all that differs.
  fork.TargetSite2 = rooftops;
  startTowards(fork);
  const std::shared_ptr<BlockPromise> junction = awaitTransition();
  ASSERT_TRUE(junction);
  ASSERT_TRUE(world.runTo(junction->Position.z));
  // The last block of the road is still the junction itself.
  EXPECT_EQ(level().LastBlockPosZ(), junction->Position.z) << "there is no way straight on";

  // The plain block has no triggers, so the test reports the turn itself.
  level().JunctionEntered(GLOBALTYPE::Junction_Left, junction, rooftops);
  // The world turns with the chosen branch. Until that is over the blocks stand at an angle, so
  // the road is checked only afterwards.
  ASSERT_TRUE(world.until([] { return !level().RotatingWithJunction; }, 2));
  expectUnbrokenRoad();
  EXPECT_EQ(level().GetBlockFromPositionZ(z() + 30, false)->MyBlockTemplate->Site, rooftops);
  // Far enough to leave the junction behind, so blocks of the branch that was not taken would show
  // in the count.
  ASSERT_TRUE(world.runTo(z() + 400));
  expectUnbrokenRoad();
  EXPECT_LE(level().ActiveBlocks.size(), 6u) << "the other branch is released, too";
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(TrackTest, ARopeOnABranchCanBeRiddenAfterTheTurn) {
  startTowards(plainBlock(BlockType::Junction_Right, rooftops));
  // Both ends of the rope stand on the lane to the right of the middle. They differ only in height
  // and in their place along the block.
  const auto anchor = [](LaneObjectType type, const char* name, float y, float z) {
    return LaneObjectPlacement{.AssetName = name,
        .ObjectType = type,
        .UsesSharedAsset = true,
        .ObjectAssetIndex = 100,
        .CustomPosition = true,
        .Position = {LevelController::LaneWidth, y, z}};
  };
  constexpr float length = 40;
  // Placed after startTowards, which clears the objects of the blocks, and before the branch is
  // built from this template.
  site(rooftops).GetSiteStartingBlock(0)->LaneObjects = {
      anchor(LaneObjectType::Obstacle_Zipline_Start, "rope-start", -4.2f, 50),
      anchor(LaneObjectType::Obstacle_Zipline_End, "rope-end", -1.8f, 50 + length)};
  const std::shared_ptr<BlockPromise> junction = awaitTransition();
  ASSERT_TRUE(junction);
  ASSERT_TRUE(world.runTo(junction->Position.z));
  level().JunctionEntered(GLOBALTYPE::Junction_Right, junction, rooftops);

  // The ends were placed while the branch pointed to the right. The runner can only catch the rope
  // if it has been turned along with the block.
  ASSERT_TRUE(world.until([&] { return world.runner().IsIn(MOVEMENTSTATE::Zipline); }, 10));
  const engine::Vector3 start = world.position();
  const engine::Ref<engine::LineRenderer> rope =
      world.runner().activeZipline->getComponentInChildren<engine::LineRenderer>();
  EXPECT_NEAR(rope->bounds().center().x, start.x, 0.1f);
  // The rope has to lie along z after the turn. If its points had kept their old places, its
  // length would still lie along x.
  EXPECT_NEAR(rope->bounds().size().z, length, 0.5f);
  ASSERT_TRUE(world.until([&] { return !world.runner().IsIn(MOVEMENTSTATE::Zipline); }, 5));
  EXPECT_NEAR(z() - start.z, length, 2);
  EXPECT_NEAR(world.position().x, start.x, 0.1f);
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(TrackTest, WhoeverPassesABranchLeavesItBehind) {
  startTowards(plainBlock(BlockType::Junction_Right, rooftops));
  const std::shared_ptr<BlockPromise> junction = awaitTransition();
  ASSERT_TRUE(junction);
  // The first rooftop block among the active ones is the start of the branch, as the main road
  // belongs to the streets.
  const auto onBranch =
      std::ranges::find(level().ActiveBlocks, rooftops, [](const auto& one) { return one->Template->Site; });
  const engine::Ref<Block> branch = (*onBranch)->Block;
  // Not turned yet, the branch points to the right, across the road.
  EXPECT_NEAR(branch->transform().forward().x, 1, 0.01f);
  ASSERT_TRUE(world.runTo(junction->EndZ() + 10));
  // Ten units past the junction the branch can no longer be entered and is switched off, while the
  // road goes on straight.
  EXPECT_FALSE(branch->object().activeSelf());
  ASSERT_TRUE(world.runTo(z() + 300));
  expectUnbrokenRoad();
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(TrackTest, WhoeverMissesTheWayDownIsPutBack) {
  // The end of the road makes this entrance compulsory, and the test leaves the hero at his old
  // height, so he comes to its end without having gone down.
  startTowards(plainBlock(BlockType::LowLaneEntrance, rooftops, BlockFlags::EndOfRoad));
  const std::shared_ptr<BlockPromise> entrance = awaitTransition();
  ASSERT_TRUE(entrance);
  ASSERT_TRUE(world.runTo(entrance->EndZ()));
  // The check of his height may come first, and takes him only to the start of the way down.
  ASSERT_TRUE(world.until([&] { return z() < entrance->Position.z; }, 3));
  EXPECT_TRUE(world.logged("Player past forcedTransitionBlockFarZ"));
}

TEST_F(TrackTest, AChangeOfSiteReplacesTheTrackBehindATeleport) {
  startTowards(plainBlock(BlockType::TeleportTransition, rooftops, BlockFlags::EndOfRoad));
  const std::shared_ptr<BlockPromise> teleport = awaitTransition();
  ASSERT_TRUE(teleport);
  ASSERT_TRUE(world.runTo(teleport->Position.z + 2));
  // Behind a teleport nothing may be built for the old site, so building waits up to the end of
  // this block.
  EXPECT_EQ(level().BlockGenerationOnHoldUntil, teleport->EndZ());
  const JobQueue::Job change = level().ChangeSite(rooftops, true, true, 0, teleport->Block, true);
  // The change may be done while jobs for the new blocks are still in the queue, so both have to
  // be waited for.
  ASSERT_TRUE(world.until([&] { return change->IsDone() && level().MyJobQueue.AllDone(); }));
  const engine::Ref<Block> next = level().GetBlockFromPositionZ(teleport->EndZ() + 1, false);
  ASSERT_TRUE(next);
  // Compares addresses: the block right behind the teleport has to come from the start template of
  // the rooftops, not from one that looks like it.
  EXPECT_EQ(next->MyBlockTemplate, site(rooftops).GetSiteStartingBlock(0));
  EXPECT_EQ(level().ChangeSiteOngoingCount, 0);
  ASSERT_TRUE(world.runTo(z() + 300));
  expectUnbrokenRoad();
}

TEST_F(TrackTest, AnOptionalEntranceDoesNotHoldUpAFixedRoute) {
  // Without EndOfRoad the hero may run past this entrance, so the level has no reason to wait for
  // him there.
  startTowards(plainBlock(BlockType::HighLaneEntrance, rooftops));
  site(streets).predefinedBlocksUsed = UsingPredefinedBlocks::Yes;
  ASSERT_TRUE(awaitTransition());
  EXPECT_FALSE(level().WaitingToEnterJunctionNoActiveCheck());
}

TEST_F(TrackTest, WhoeverLeavesARisingBlockAtTheOldHeightIsPutBack) {
  startTowards(plainBlock(BlockType::HighLaneEntrance, rooftops, BlockFlags::EndOfRoad));
  const std::shared_ptr<BlockPromise> rise = awaitTransition();
  ASSERT_TRUE(rise);
  // Eight layers of 2 make 16, the height that the message below gives for the block.
  const float height = 8 * LevelController::LayerHeight;
  EXPECT_EQ(level().ActiveBlocks.back()->Position.y, height);
  ASSERT_TRUE(world.until([&] { return level().currentBlock == rise->Block; }));

  const engine::Ref<Block> above = level().GetBlockFromPositionZ(rise->EndZ() + 1, false);
  // Called by hand while the ground is still at 0, as if the hero had come to the next block
  // without rising. He is put back to where the rising block begins.
  level().SetCurrentBlock(above);
  EXPECT_TRUE(world.logged("CurrentGroundY does not match block position 0 vs 16"));
  EXPECT_EQ(z(), rise->Position.z);

  // With the ground raised first, the same call is accepted.
  level().ChangeGroundYPos(height, 0);
  level().SetCurrentBlock(above);
  EXPECT_EQ(level().currentBlock, above);
}

TEST_F(TrackTest, EveryLayerChangerLowersTheGroundOnce) {
  // No shipped piece is a layer changer, so this one becomes one.
  const auto changer = ResLoad::LoadBundleAsset<engine::Transform>(
      "Templates/LaneObjects/Obstacles/Brinmoville/Shared/Obstacle_Invisible/StartingBlockTrigger",
      ResLoad::TemplateExtension);
  // Changes the loaded template itself, so the triggers that are built from it later become layer
  // changers.
  changer->getComponentInChildren<LevelTrigger>()->GlobalType = GLOBALTYPE::RunLayerChanger;
  BlockTemplate drop = plainBlock(BlockType::LowLaneEntrance, rooftops, BlockFlags::EndOfRoad);
  drop.LaneObjects = {{.AssetName = "StartingBlockTrigger",
      .ObjectType = LaneObjectType::Obstacle_Invisible,
      .UsesSharedAsset = true,
      .ObjectAssetIndex = 100,
      .Position = {0, 0, 6},
      .ReactToPlayedDist = -8}};  // layers
  // A copy that leads back from the rooftops to the streets, so the road goes down a second time.
  BlockTemplate next = drop;
  next.Site = rooftops;
  next.TargetSite = streets;
  // Prepared before startTowards, which starts the run. That call clears the objects of ordinary
  // blocks only, so the triggers on the transitions remain.
  site(rooftops).TransitionBlocks->Blocks = {next};
  site(rooftops).CategorizeBlocks();
  startTowards(drop);
  // Eight layers down are 16 units, so the ground lies at -16 after the first drop and at -32
  // after the second.
  for (const float ground : {-16.0f, -32.0f}) {
    ASSERT_TRUE(world.until([&] { return level().CurrentGroundY == ground; }, 60));
    // Another 100 units show that the ground stays put after the trigger and does not sink twice
    // for one block.
    ASSERT_TRUE(world.runTo(z() + 100));
    EXPECT_EQ(level().CurrentGroundY, ground);
    EXPECT_NEAR(world.position().y, ground, 0.1f);
    expectUnbrokenRoad();
  }
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(TrackTest, ALandingBeginsTheTrackAnew) {
  startTowards(plainBlock(BlockType::SiteEntrance, rooftops));
  ASSERT_TRUE(world.runTo(300));
  // The hero stands still, so the list is empty because of the landing and not because he has run
  // on.
  world.runner().isHaltAllMovement = true;
  level().StartSuperHeroLanding();
  world.seconds(2);
  EXPECT_THAT(level().ActiveBlocks, IsEmpty());

  // The new track begins at the origin, so the hero is put there before building is allowed to go
  // on.
  world.hero().transform().setPosition({});
  level().LevelGenerationPausedState1 = false;
  ASSERT_TRUE(world.until([] { return level().RestartLevelGenerationDone; }));
  expectUnbrokenRoad();
  EXPECT_THAT(world.errors(), IsEmpty());
}

// --- many objects at once

TEST_F(TrackTest, SweepsClearTheWayUpToTheirCutOff) {
  ASSERT_TRUE(world.startFreeRun(1, streets));
  world.runner().isHaltAllMovement = true;
  // Gives the objects of one type within 100 units and sets how they can be destroyed, so the test
  // does not depend on the shipped values. The first is made indestructible, to show which sweep
  // spares it.
  const auto rowOf = [](LaneObjectType type) {
    std::vector<engine::Ref<LaneObject>> row = level().GetLaneObjectsInRange(100);
    std::erase_if(row, [type](engine::Ref<LaneObject> one) { return !one || one->ObjectType != type; });
    for (const engine::Ref<LaneObject> one : row) one->destroyType = LaneObjectDestroyType::Default;
    row.at(0)->destroyType = LaneObjectDestroyType::Indestructible;
    return row;
  };
  const auto standing = [](const auto& row) {
    return std::ranges::count_if(row, [](engine::Ref<LaneObject> one) { return one->object().activeSelf(); });
  };
  const auto hurdles = rowOf(LaneObjectType::Obstacle_H1), bars = rowOf(LaneObjectType::Obstacle_H1g);
  // Just behind the back of the first hurdle, so the bars further on lie beyond the cut-off.
  const float between = hurdles[0]->GetBackPosition().z + 1;

  EXPECT_FALSE(level().DisableLaneObjectsInCurrentBlock(between, false, false, true));
  // The indestructible hurdle is the one that is spared.
  EXPECT_EQ(standing(hurdles), 1);
  EXPECT_EQ(standing(bars), 3);

  // This sweep reaches the first bar and also takes what is indestructible, so nothing is left
  // standing in the end. It only starts here, and the objects go over the following frames.
  level().DisableLaneObjectsInCurrentBlockAsync(bars[0]->GetBackPosition().z, false, true, false);
  EXPECT_EQ(standing(bars), 3) << "they go one after the other";
  world.seconds(1);
  EXPECT_EQ(standing(hurdles) + standing(bars), 0);
}

TEST_F(TrackTest, NumberedTemplatesAreLoadedUntilOneIsMissing) {
  ASSERT_TRUE(world.startFreeRun(1, streets));
  // Starts with room for one template and is filled by the job, so it has to live until the job is
  // done.
  JobQueueJobs::LoadIndexedTemplates::Templates parts(1);
  const auto job =
      std::make_shared<JobQueueJobs::LoadIndexedTemplates>(3, "Templates/LaneParts/Brinmoville_Streets/", parts);
  level().MyJobQueue.AddToQueue(job);
  ASSERT_TRUE(world.until([&] { return job->IsDone(); }));
  // Number 02 goes to index 1, so the list had to grow by itself for it.
  EXPECT_EQ(parts[1],
      ResLoad::LoadBundleAsset<engine::Transform>(
          "Templates/LaneParts/Brinmoville_Streets/02", ResLoad::TemplateExtension));
  EXPECT_THAT(world.errors(), IsEmpty());
}

TEST_F(TrackTest, APoolOfPickUpsGrowsOrTellsWhatIsMissing) {
  ASSERT_TRUE(world.startFreeRun());
  const auto pool = std::make_shared<ObjectPool>(&engine::SceneObject::create("Coin")->transform(), "Coins", 1);
  // Entered before the job is queued, so the job finds a pool for coins and fills up this very one
  // to three. For magnets there is neither a pool nor a template, which ends in a message instead
  // of a pool.
  level().DictObjectPools.Add(engine::toInt(LaneObjectType::Collectable_Coin), pool);
  for (const LaneObjectType type : {LaneObjectType::Collectable_Coin, LaneObjectType::Collectable_Magnet})
    level().MyJobQueue.AddToQueue(std::make_shared<JobQueueJobs::CreateCollectablePool>(type, 3, level().Level, 0, 0));
  ASSERT_TRUE(world.until([] { return level().MyJobQueue.AllDone(); }));
  EXPECT_EQ(pool->CountAvailable(), 3);
  EXPECT_TRUE(world.logged("Template not found for Collectable_Magnet"));
}
