/*
 * Tests how level blocks are built from templates, and checks the rules that the shipped templates
 * must keep. Tests of the first kind lay out a small template and either build it in one call or
 * queue it, run the jobs and activate it. They then compare positions, counts of renderers, and
 * log entries. The shipped tests read templates and races from ResLoad. Both suite names are
 * aliases of one fixture, BlockWorld, so they share its setup and differ only in the name that is
 * reported.
 */
#include "engine/graphics/LineRenderer.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/physics/Collider.hpp"
#include "game/level/blocks/BlockGroupsAsset.hpp"
#include "game/level/objects/Collectable.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/level/objects/Prop.hpp"
#include "game/level/objects/Zipline.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/blocks/BlockWorld.hpp"

#include <gmock/gmock.h>

#include <map>

namespace {

using Type = LaneObjectType;
using Blocks = BlockWorld;
using ShippedBlocks = BlockWorld;

// Counts the renderers that are switched on. A low number shows that pieces were merged into
// common meshes.
int drawnRenderers(const Block& block) {
  const auto renderers = block.object().getComponentsInChildren<engine::MeshRenderer>();
  return static_cast<int>(std::ranges::count_if(renderers, [](auto renderer) { return renderer->enabled(); }));
}

// The pointers lead into the loaded lists, so they hold only as long as those lists stay
// unchanged. A site without LevelBlockInfo is left out together with its transition blocks.
std::vector<BlockTemplate*> shippedBlocks() {
  std::vector<BlockTemplate*> blocks;
  for (const auto& site : ResLoad::instance->SiteTemplates)
    if (site && site->LevelBlockInfo)
      for (const auto& list : {site->LevelBlockInfo, site->TransitionBlocks})
        for (BlockTemplate& block : list->Blocks) blocks.push_back(&block);
  return blocks;
}

}  // namespace

TEST_F(Blocks, AMirroredBlockSwapsItsSidesAndIsDrawnWithOneMeshForEachMaterial) {
  BlockTemplate& mine = layout({piece(Type::Obstacle_H1, "hurdle", 1, 6), piece(Type::Obstacle_H2, "wall-2", 0, 12)});
  // Neither index may cause an error entry, which the last check of this test covers.
  mine.TerrainAssetIndexes = {-1, 255};
  mine.LevelTriggers = {{{3, 0, 3}, {4, 2, 6}}};
  const BlockRef block = build(mine, {0, 0, 100}, true);

  // Lane 1 lies at x 3, so mirroring gives -3. The block at 100 and the piece at 6 make up 106 of
  // the expected z.
  EXPECT_TRUE(isNear(block->MyLaneObjects[0]->GetTopPosition(), {-3, 1.4f, 106.25f}));
  EXPECT_TRUE(isNear(block->MyLaneObjects[1]->ObstacleSize(), {2.7f, 4, 12}));
  const auto hole = block->LevelTriggersHolder->getComponentInChildren<engine::BoxCollider>();
  EXPECT_TRUE(isNear(hole->bounds().center(), {-3, 0, 103}));
  // The trigger is 6 long in the template, but the collider is expected to be 4.8 long.
  EXPECT_TRUE(isNear(hole->size(), {4, 2, 4.8f}));
  EXPECT_EQ(hole->object().layer(), Gval::layer_Trigger);
  // The floor has no objects of its own here, and yet it is drawn, as the next check shows.
  EXPECT_EQ(block->LaneHolder->childCount(), 0);
  EXPECT_EQ(drawnRenderers(*block), 2) << "the floor and the kit";
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}

TEST_F(Blocks, WhatCanBeDestroyedTakesItsPictureAlong) {
  const BlockRef block = queue(layout({piece(Type::Obstacle_H1, "hurdle", 0, 6)}));
  runJobs();
  // Set between the jobs and the activation, so it has to take effect even for a block whose jobs
  // have already run.
  block->MyLaneObjects[0]->destroyType = LaneObjectDestroyType::FlyOff;
  activate(block);
  EXPECT_EQ(drawnRenderers(*block), 2);
  block->MyLaneObjects[0]->object().setActive(false);
  // If the hurdle were still part of a common mesh, switching off its object would not lower the
  // count.
  EXPECT_EQ(drawnRenderers(*block), 1) << "the floor";
}

TEST_F(Blocks, AfterAChangeOfTheSiteTheFirstPiecesOfOneBlockAreObjects) {
  // The first build has to use this up: the second block, with the same layout, gets no objects.
  level->forceInstantiateLanePieces = 2;
  EXPECT_EQ(build(layout())->LaneHolder->childCount(), 6);
  EXPECT_EQ(build(layout())->LaneHolder->childCount(), 0);
}

TEST_F(Blocks, MissingTemplatesAreLoggedAndTheRestIsBuilt) {
  BlockTemplate& mine = layout({piece(Type::Obstacle_H1, "piano", 0, 6), piece(Type::Obstacle_H1, "hurdle", 0, 12)});
  mine.LanePieces = {{{{77}, {0}}}};  // too few, too
  mine.TerrainAssetIndexes = {99};
  mine.Props = {{.PropType = PropType::Prop_Downtown_2_Mirror}};
  const BlockRef block = build(mine);

  EXPECT_TRUE(world.logged("LaneObject not found with type: Obstacle_H1. Creating empty object."));
  EXPECT_TRUE(world.logged("Prop not found site Brinmoville_Streets objectType Prop_Downtown_2_Mirror"));
  // The unknown piece leaves a null entry, but the hurdle keeps index 1 both in the list and among
  // the children of the holder.
  EXPECT_FALSE(block->MyLaneObjects[0]);
  EXPECT_EQ(block->LaneObjectsHolder->child(1), &block->MyLaneObjects[1]->transform());
}

TEST_F(Blocks, JobsEndWhenTheirBlockIsGone) {
  const BlockRef block = queue(layout({piece(Type::Obstacle_H1, "hurdle", 0, 6)}));
  // Runs the queue once before the block goes, so jobs may be left over that refer to it. They
  // have to end without an error entry.
  jobs.Update(0);
  engine::destroyNow(block->object());
  runJobs();
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}

TEST_F(Blocks, ChildrenStandBehindTheirParentAndAMovingGroupIsOneMesh) {
  LaneObjectPlacement train = piece(Type::Obstacle_H1, "cart", 1, 6);
  train.GroupType = LaneObjectGroupType::GroupWithParent;
  train.ChildObjectType = train.ObjectType;
  train.ChildUsesSharedAsset = true;
  train.ChildObjectAssetIndex = train.ObjectAssetIndex;
  train.ChildObjectCount = 2;
  train.ParentZBounds = train.ChildrenZBounds = 2;
  train.ChildObjectExtraOffset = 0.5f;
  // Copied before the movement is set below, so only the first group is given a direction and a
  // speed.
  LaneObjectPlacement loose = train;
  loose.GroupType = LaneObjectGroupType::Group;
  loose.ChildObjectCount = 0;
  train.MovementDirection = MovementDirection::Towards;
  train.MovementSpeed = 5;
  const BlockRef block = build(layout({train, loose}), {0, 0, 60});

  const LaneObject& parent = *block->MyLaneObjects[0];
  // The sum is 72: the parent stands at 60 + 6 = 66, and the rest is the distance to the second
  // child.
  EXPECT_TRUE(isNear(parent.GetChildren()[1]->transform().position(), {3, 0, 66 + 2 + 3 + 1}));
  // Even a ChildObjectCount of 0 has to give one child.
  EXPECT_TRUE(isNear(block->MyLaneObjects[1]->GetChildren().at(0)->transform().position(), {3, 0, 67}));
  const auto merged = parent.LaneObjectGraphics->find("MeshCombineGroup")->getComponent<engine::MeshRenderer>();
  EXPECT_NEAR(merged->bounds().min.z, 66, 0.1f);
  // The last child begins at 72 and is 2 long, so the mesh that starts at the parent's 66 ends at
  // 74.
  EXPECT_NEAR(merged->bounds().max.z, 74, 0.1f);
  EXPECT_EQ(drawnRenderers(*block), 3);
}

TEST_F(Blocks, TheChildrenOfACurvedGroupFollowItsLine) {
  // `child` counts from 0. The expected z values fit a row that starts at 6 with steps of 2.5:
  // child 4 stands at 6 + 4 * 2.5 = 16, child 3 at 13.5. Mirroring turns x from 3 to -3 and leaves
  // z as it is.
  const struct {
    GroupCurve curve;
    bool mirrored;
    int child;
    engine::Vector3 place;
  } cases[] = {{GroupCurve::RightOneLane, false, 4, {3, 0, 16}},
      {GroupCurve::RightOneLane, true, 4, {-3, 0, 16}},
      {GroupCurve::LeftTwoLanes, false, 3, {-3, 0, 13.5f}},
      {GroupCurve::FullJump, true, 3, {0, tuning().BasicRunnerSettings.JumpHeight, 13.5f}}};
  // The curves are part of the level's world.
  engine::instantiate(
      ResLoad::LoadBundleAsset<engine::Transform>("Templates/Level/World", ResLoad::TemplateExtension)->object());
  LaneObjectPlacement row = piece(Type::Obstacle_H1, "hurdle", 0, 6);
  row.GroupType = LaneObjectGroupType::Group;
  row.ChildObjectType = row.ObjectType;
  row.ChildUsesSharedAsset = true;
  row.ChildObjectAssetIndex = row.ObjectAssetIndex;
  row.ChildObjectCount = 5;
  for (const auto& [curve, mirrored, child, place] : cases) {
    row.GroupCurve = curve;
    const LaneObject& hurdle = *build(layout({row}), {}, mirrored)->MyLaneObjects[0]->GetChildren().at(child);
    // The collider and the picture have separate holders, so one could follow the curve without
    // the other.
    EXPECT_TRUE(isNear(hurdle.MyColliderHolder->position(), place)) << engine::nameOf(curve);
    EXPECT_TRUE(isNear(hurdle.LaneObjectGraphics->position(), place)) << engine::nameOf(curve);
  }
}

TEST_F(Blocks, APropStandsInTheSamePlaceAsAMeshAndAsAnObject) {
  const auto cube = engine::Mesh::box();
  const auto paint = engine::createAsset<engine::Material>();
  const auto addCube = [&](engine::Ref<engine::Transform> parent, engine::Vector3 position) {
    const auto object = engine::SceneObject::create("Cube", parent);
    object->transform().setLocalPosition(position);
    const auto renderer = object->addComponent<engine::MeshRenderer>();
    renderer->setMesh(cube);
    renderer->setSharedMaterial(paint);
    return object;
  };
  Prop& model = *addCube({}, {})->addComponent<Prop>();
  model.Shadow = engine::SceneObject::create("Shadow", model.transform())->transform();
  addCube(model.Shadow, {0, -1, 0});
  BlockTemplate& mine = layout();
  // Without lanes there is no floor to draw, so the single renderer counted below belongs to the
  // prop.
  mine.LaneCount = 0;
  mine.Props = {{.PropType = PropType::Prop_Downtown_2_Mirror,
      .LocalPosition = {7, 5, 3},
      .LocalRotation = {0, 90, 0},
      .LocalScale = {1, 2, 4}}};
  // Registers the handmade model for this site under the prop's type, so that build finds it
  // there.
  ResLoad::instance->AddPropCached(mine.Site, static_cast<Type>(mine.Props[0].PropType), model.transform());

  // Goes through the four combinations. The expected bounds do not depend on asObject, which is
  // the point of the test.
  for (const bool asObject : {false, true})
    for (const bool shadow : {false, true}) {
      SCOPED_TRACE(testing::Message() << "object " << asObject << ", shadow " << shadow);
      model.CannotOptimizeInstantiate = asObject;
      mine.Props[0].DisableShadow = !shadow;
      const BlockRef block = build(mine, {0, 0, 100}, true);  // props keep their side
      EXPECT_EQ(block->PropsHolder->childCount(), asObject ? 1 : 0);
      // Ends the test on a wrong count, because the next statement dereferences the mesh that it
      // finds.
      ASSERT_EQ(drawnRenderers(*block), 1);
      const engine::Bounds drawn =
          block->transform().find("MeshCombineGroup")->getComponent<engine::MeshRenderer>()->bounds();
      // The turn by 90 degrees lays the z scale of 4 along x, so the cube around x 7 reaches from
      // 5 to 9. Its height of 2 around y 5 gives 4 to 6. The shadow sits 1 * 2 lower and spans 2
      // to 4, which moves the minimum to 2.
      EXPECT_TRUE(isNear(drawn.min, {5, shadow ? 2.0f : 4.0f, 102.5f}));
      EXPECT_TRUE(isNear(drawn.max, {9, 6, 103.5f}));
    }
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}

TEST_F(Blocks, RopesOfBlocksThatAreQueuedTogetherStayApart) {
  // The end is listed before its start, so the pairing must not depend on the order in the
  // template.
  BlockTemplate& mine = layout(
      {piece(Type::Obstacle_Zipline_End, "rope-end", 0, 20), piece(Type::Obstacle_Zipline_Start, "rope-start", 0, 3)});
  const BlockRef near = queue(mine), far = queue(mine, {0, 0, 24});
  activate(near);
  activate(far);
  world.frames(10);

  const auto start = near->MyLaneObjects[1]->getComponent<Zipline>();
  // One end only: the start must not also take the end of the block behind it.
  ASSERT_EQ(start->myEndPieces.size(), 1u);
  const auto grip = near->getComponentInChildren<LevelTrigger>();
  const auto end = grip->getComponentInParents<Zipline>();
  EXPECT_EQ(start->myEndPieces[0], end);
  // Only the z of the argument matters: 11.5 is halfway between 3 and 20, and x and y come from
  // the rope.
  EXPECT_TRUE(isNear(end->GetPositionRelative({9, 9, 11.5f}), {0, 4.4f, 11.5f}));
  EXPECT_TRUE(isNear(grip->transform().position(), {0, 4.4f, 11.5f}));
  // The rope runs 20 - 3 = 17 along z and 2.4 in height. The collider is as long as the rope plus
  // 1.
  EXPECT_NEAR(grip->getComponent<engine::BoxCollider>()->size().z, 1 + std::hypot(17, 2.4), 0.01);
  EXPECT_EQ(end->getComponentInChildren<engine::LineRenderer>()->points().size(), 3u);
}

TEST_F(Blocks, PickUpsKeepTheirDistancesAndStandOnRaisedGround) {
  const auto bottle = [this](float z) { return piece(Type::Collectable_SpeedBoost, "", 0, z); };
  const auto placesOfBottles = [] {
    std::vector<float> places;
    for (const auto& item : CollectableManager::instance->collectablePools.at(0).pool->AliveObjects) {
      // The ground is raised to 16 below, so each pick-up has to stand at that height.
      EXPECT_EQ(item->MyTransform->position().y, 16);
      places.push_back(item->MyTransform->position().z);
    }
    return places;
  };
  const LaneObjectPlacement last = piece(Type::Obstacle_H1, "hurdle", 1, 0);
  level->CurrentGroundY = 16;
  build(layout({bottle(29.9f), bottle(30), bottle(70), bottle(200), bottle(201), last}), {0, 16, 0});
  build(layout({last}));
  // 29.9 is too near and 30 just far enough. 200 and 201 are too close to each other, so one of
  // them has to go, and the test accepts either.
  EXPECT_THAT(placesOfBottles(), testing::ElementsAre(30, 70, testing::AnyOf(200, 201)));

  movePlayerTo(80);
  build(layout({last}));
  // The player at 80 is 50 past the first bottle and 10 past the second. Only the first has been
  // taken back.
  EXPECT_THAT(placesOfBottles(), testing::ElementsAre(70, testing::AnyOf(200, 201)));
}

TEST_F(Blocks, TheFillingOfAPoolEndsWithTheLevel) {
  std::vector types{Type::Collectable_SpeedBoost, Type::Collectable_Coin};
  CollectableManager::instance->InitPools(types, jobs);
  EXPECT_TRUE(world.logged("Couldn't find collectable info in general configs for type: Collectable_Coin"));
  // Comes before runJobs on purpose: filling jobs that are still queued must not add objects to a
  // pool that is gone.
  CollectableManager::instance->DestroyCollectables();
  runJobs();
  EXPECT_EQ(CollectableManager::instance->transform().childCount(), 0);
}

TEST_F(Blocks, AJunctionKeepsARouteForEachSide) {
  const auto left = MovementDirection::Left, right = MovementDirection::Right;
  const auto promise = build(layout())->MyBlockPromise;
  promise->ReserveJunction({left});
  BlockPromise::Junction& junction = *promise->MyJunction;
  // The route has not been created yet, so this extension is refused with a log entry.
  junction.AlternativeRouteExtended(left, 6);
  EXPECT_TRUE(world.logged("Tried to extend route with status: Loading"));

  promise->CreateAlternativeRoute(left, 10, 0, 100);
  // A second route on the same side is refused, and the first one stays.
  promise->CreateAlternativeRoute(left, 77, 0, 77);
  EXPECT_TRUE(world.logged("Tried to create alternative route when object status was: Active"));
  junction.AlternativeRouteExtended(left, 30);
  junction.JunctionRotatorXOffset = 2;
  // -40 fits 10 + 30 to the left, without the refused 6 and 77.
  EXPECT_EQ(junction.AlternativeRouteEndXPos(left), -40);
  EXPECT_EQ(junction.AlternativeRouteTaken(left), 90);
  EXPECT_EQ(level->zPosForNextBlock, 116);
  // The other side keeps its own status, although the left route is active.
  EXPECT_EQ(junction.AlternativeRouteStatus(right), ObjectStatus::None);

  engine::destroyNow(promise->Block->object());
  // The one remaining owner is the local pointer. A promise that held itself would never be freed.
  EXPECT_EQ(promise.use_count(), 1) << "it no longer holds itself";
}

TEST_F(ShippedBlocks, AllAreBuiltWithoutAnErrorFromTheTemplatesThatTheyName) {
  for (BlockTemplate* shipped : shippedBlocks()) {
    SCOPED_TRACE(shipped->IdentifierName);
    const BlockRef block = build(*shipped);
    int standingAlone = 0;
    for (std::size_t i = 0; i < shipped->LaneObjects.size(); ++i) {
      const LaneObjectPlacement& placement = shipped->LaneObjects[i];
      // Collectables are skipped before the lookup, so MyLaneObjects[i] is not dereferenced for
      // them.
      if (Gval::IsCollectable(placement.ObjectType)) continue;
      const LaneObject& object = *block->MyLaneObjects[i];
      EXPECT_EQ(object.ObjectType, placement.ObjectType);
      // The object's name has to be only the beginning of the asset name: "wall" would do for
      // "wall-2".
      EXPECT_TRUE(placement.AssetName.starts_with(object.name())) << placement.AssetName << " is " << object.name();
      // A moving object may bring two renderers, an animated one or an opening one. The bool
      // counts as 0 or 1.
      standingAlone +=
          object.IsMovingObject() ? 2 : object.EffectAnimator || object.ObjectType == Type::Obstacle_Opening;
    }
    // What remains after the separate objects has to fit into ten renderers.
    EXPECT_LE(drawnRenderers(*block) - standingAlone, 10);
    engine::destroyNow(block->object());
  }
  EXPECT_THAT(world.errors(), testing::IsEmpty());
}

TEST_F(ShippedBlocks, EveryRoundHasItsFinishLineAt800Metres) {
  const RacesAsset& races = *ResLoad::instance->races;
  for (int race = 0; race < std::ssize(races.Locations[0].races); ++race)
    for (int round = 0; round < 3; ++round) {
      SiteTemplate& site = *ResLoad::instance->SiteTemplates[engine::toInt(races.Locations[0].races[race].site)];
      // Block lengths count in steps of 6 metres, and the starting block begins at -20. With a
      // length of 20 it would end at 100. `line` stays 0 if no trigger is found, which fails the
      // check below.
      float start = 0, end = -20 + 6.0f * site.GetSiteStartingBlock(0)->BlockLength, line = 0;
      for (const std::string& name : races.GetRaceBlocks(0, race, round)) {
        const auto block = std::ranges::find(site.LevelBlockInfo->Blocks, name, &BlockTemplate::IdentifierName);
        ASSERT_NE(block, site.LevelBlockInfo->Blocks.end()) << name;
        // `start` takes the old end while `end` moves on: after 100, a block of length 10 spans
        // 100 to 160.
        start = std::exchange(end, end + 6.0f * block->BlockLength);
        for (const LaneObjectPlacement& object : block->LaneObjects)
          if (object.ObjectType == Type::Obstacle_Trigger) line = start + object.Position.z;
      }
      EXPECT_EQ(line, 800) << "race " << race + 1 << ", round " << round + 1;
    }
}

TEST_F(ShippedBlocks, AllLeaveRoomAndAWayAround) {
  for (const BlockTemplate* shipped : shippedBlocks()) {
    std::map<std::pair<int, int>, std::string> cells;  // by lane and cell, what is in the way
    for (const LaneObjectPlacement& object : shipped->LaneObjects) {
      const bool isHole = object.AssetName.starts_with("hole");
      if (!isHole && (object.ObjectType > Type::Obstacle_RA || object.ObjectType < Type::Obstacle_H1) &&
          object.ObjectType != Type::Obstacle_Wallrun && object.ObjectType != Type::Obstacle_Opening)
        continue;
      // A digit at the end of the name is the length in cells: "wall-2" fills two, "hurdle" one.
      const int length = std::isdigit(object.AssetName.back()) ? object.AssetName.back() - '0' : 1;
      for (int i = 0; i < length; ++i)
        cells[{engine::toInt(object.Lane), static_cast<int>(object.Position.z / 6) + i}] = object.AssetName;
    }
    // With three lanes, LaneCount / 2 is 1, so lane 2 is "edge". The test with contains matters:
    // operator[] alone would insert empty cells into the map while the loop below walks through
    // it.
    const auto at = [&](int lane, int cell) -> std::string {
      return std::abs(lane) > shipped->LaneCount / 2 ? "edge" : cells.contains({lane, cell}) ? cells[{lane, cell}] : "";
    };
    for (const auto& [place, name] : cells) {
      const auto [lane, cell] = place;
      SCOPED_TRACE(shipped->IdentifierName + " lane " + std::to_string(lane) + " cell " + std::to_string(cell));
      // Keeps three cells free at the start and two at the end: a block of length 10 may use cells
      // 3 to 7.
      EXPECT_TRUE(cell >= 3 && cell < shipped->BlockLength - 2);
      const std::string next = at(lane, cell + 1);
      // Obstacles in a lane either touch or leave at least three empty cells between them.
      if (next.empty()) {
        EXPECT_EQ(at(lane, cell + 2) + at(lane, cell + 3), "");
      }
      // A window can be passed like an empty cell. An edge is not empty, so it counts as closed.
      const auto open = [&, lane = lane, cell = cell](
                            int side) { return at(lane + side, cell).empty() || at(lane + side, cell) == "window"; };
      if (name == "stack" || name == "gate" || name == "tower") {
        EXPECT_TRUE(open(-1) || open(1));
      }
      if (name == "stack" || name == "gate") {
        // With three lanes this leaves only the middle one, so there is a lane on both sides.
        EXPECT_LT(std::abs(lane), shipped->LaneCount / 2);
      }
      if (name == "canopy") {
        // Wants a window on the left and on the right, so an empty neighbour fails too.
        EXPECT_EQ(at(lane - 1, cell) + at(lane + 1, cell), "windowwindow");
      }
    }
  }
}
