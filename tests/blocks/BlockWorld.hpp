/*
 * Gives a test a level in which blocks are built one at a time and time moves on only when asked.
 * A layout of pieces goes through queue(), which leaves jobs behind, then through runJobs(), which
 * completes the objects, and activate(), which merges the meshes and starts the objects. build()
 * does it all in one go. A test that must change an object before it starts takes the steps
 * singly. After that play() updates the block frame by frame, while movePlayerTo() sets the
 * distance that the pieces react to.
 */
#pragma once

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/meshes/MeshCombinerOlvex.hpp"
#include "game/level/objects/CollectableManager.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "tests/support/GameWorld.hpp"
#include "tests/support/StandIns.hpp"
#include "tools/races/RaceDirector.hpp"

#include <deque>

// The real content, a level that builds only what a test gives it, and a player who stands where the test puts them.
class BlockWorld : public testing::Test {
protected:
  using BlockRef = engine::Ref<Block>;

  void SetUp() override {
    ASSERT_TRUE(world.reachMenu());
    level = engine::SceneObject::create("Level")->addComponent<IdleLevel>();
    combiner = level->object().addComponent<MeshCombinerOlvex>();
    engine::SceneObject::create("Pick-ups")->addComponent<CollectableManager>();
    runner = RecordingRunner::createPlayer();
    runner->BaseSettings = &tuning().BasicRunnerSettings;
    // The new components get their first frame here. Errors are forgotten last, so that
    // world.errors() holds only what the test itself has caused.
    world.frames();
    world.forgetErrors();
  }

  static GeneralConfigsAsset& tuning() { return *ResLoad::instance->GeneralConfigs; }
  void movePlayerTo(float z) const { runner->transform().setPosition({0, 0, z}); }

  // A piece of the kit. Each name gets an index of its own, above those of the shipped blocks.
  LaneObjectPlacement piece(LaneObjectType type, const std::string& name, int lane, float z) {
    // The place in names gives the index: the first name gets 100, the second 101. A name that
    // comes again finds its old place, so two pieces called "popup" share one index.
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
    return {.AssetName = name,
        .ObjectType = type,
        .UsesSharedAsset = true,
        .ObjectAssetIndex = 100 + static_cast<int>(std::ranges::find(names, name) - names.begin()),
        .Lane = static_cast<LANE>(lane),
        .Position = {0, 0, z}};
  }
  // Three lanes of four pieces.
  BlockTemplate& layout(std::vector<LaneObjectPlacement> objects = {}) {
    // A deque does not move its elements when it grows at the end, so references handed out
    // earlier and the pointers in the promises stay valid.
    return layouts.emplace_back(BlockTemplate{
        .Site = Site::Brinmoville_Streets, .BlockLength = 4, .LaneCount = 3, .LaneObjects = std::move(objects)});
  }

  BlockRef queue(BlockTemplate& blockTemplate, engine::Vector3 position = {}, bool mirrored = false) {
    const auto model = ResLoad::LoadBundleAsset<engine::Transform>("Templates/Block", ResLoad::TemplateExtension);
    const auto promise = std::make_shared<BlockPromise>(&blockTemplate);
    promise->Position = position;
    promise->Block = engine::instantiate(model->object())->getComponent<Block>();
    promise->Block->transform().setPosition(position);
    promise->Block->LaneObjectPosMult = mirrored ? -1 : 1;
    promise->Block->SetData(promise);
    // This only fills the queue. MyLaneObjects can be relied on after runJobs(), not as soon as
    // queue() returns.
    Block::SetupWithTemplate(jobs, 0, false, promise, false, Site::None);
    RuntimeStatistics::Add(RUNTIMESTAT::BlockZiplineIndex, 1);
    return promise->Block;
  }
  void runJobs() {
    EXPECT_TRUE(world.until([this] { return jobs.Update(1), jobs.AllDone(); }));
  }
  BlockRef activate(BlockRef block) {
    runJobs();
    block->object().setActive(true);
    combiner->CombineMeshes(block->CombineRequest());
    // The merge takes several frames, so its meshes can be kept only once the request is done. The
    // objects start after that, and the block counts as active last.
    EXPECT_TRUE(world.until([&] { return block->meshCombineGroupList->Done(); }));
    block->KeepCombinedMeshes();
    for (const engine::Ref<LaneObject> object : block->MyLaneObjects)
      if (object) object->Init(true);
    block->MyStatus = ObjectStatus::Active;
    return block;
  }
  BlockRef build(BlockTemplate& blockTemplate, engine::Vector3 position = {}, bool mirrored = false) {
    return activate(queue(blockTemplate, position, mirrored));
  }
  void play(BlockRef block, float seconds) {
    // Half a frame of tolerance absorbs the rounding of the repeated subtraction: a time of
    // exactly one frame gives one update, not two.
    for (float left = seconds; left > GameWorld::frameTime / 2; left -= GameWorld::frameTime) {
      block->UpdateManual(GameWorld::frameTime);
      world.frames();
    }
  }

  // Members are destroyed in reverse order, so standing before world is what keeps the templates
  // alive until the blocks are gone.
  std::deque<BlockTemplate> layouts;  // outlive the blocks
  std::vector<std::string> names;
  GameWorld world{[](engine::ApplicationSettings&) { RaceDirector::skipTheIntroduction(); }};
  JobQueue jobs;
  engine::Ref<LevelController> level;
  engine::Ref<MeshCombinerOlvex> combiner;
  engine::Ref<RecordingRunner> runner;
};

inline testing::AssertionResult isNear(const engine::Vector3& actual, const engine::Vector3& expected) {
  if (engine::distance(actual, expected) < 0.02f) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "it is " << actual.x << ", " << actual.y << ", " << actual.z;
}
