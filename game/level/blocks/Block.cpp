/*
 * Ties a track section to its promise, queues the jobs that fill it, places grouped children,
 * updates its objects during the run and cuts its links at the end. `SetData` has to run before
 * the queued jobs do their work, because they use the template pointer that it stores. Block and
 * promise refer to each other, so `leavePromise` clears both directions; jobs still in the queue
 * then find no block and stop. Once the track has turned, the pool methods go through pooled lane
 * objects and extra collectables alike.
 */
#include "game/level/blocks/Block.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/blocks/BlockJobs.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/meshes/CombineGroupList.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LineAnchor.hpp"

COMPONENT(Block, engine::Behaviour);

namespace {

// Visits children before their parent.
template <class Visit> void forPooledLaneObjects(const Block& block, Visit visit) {
  for (const engine::Ref<LaneObject> object : block.MyLaneObjects) {
    if (!object) continue;
    // Parent and children are tested separately, so a pooled child is visited even if its parent
    // has no pool item.
    for (const engine::Ref<LaneObject> child : object->GetChildren())
      if (child && child->MyPoolItem) visit(*child);
    if (object->MyPoolItem) visit(*object);
  }
}

}  // namespace

// `onDestroy` is not called for a block that was never active.
Block::~Block() { leavePromise(); }

// The destructor calls `leavePromise` again later, which then finds no promise and returns at
// once.
void Block::onDestroy() {
  leavePromise();
  AlternativeRoute = false;
  // The template is shared by all blocks built from it, so clearing the mark here lets it be
  // repeated again. Transitions and blocks of a special type keep theirs.
  if (MyBlockTemplate && !MyBlockTemplate->TransitionBlock && MyBlockTemplate->BlockType == BlockType::Default)
    MyBlockTemplate->DontPool = false;
  ExtraResources.clear();
  meshCombineGroupList.reset();
}

void Block::leavePromise() {
  if (!MyBlockPromise) return;
  MyBlockPromise->MyJunctionRoot.reset();
  MyBlockPromise->MyJunction.reset();
  // Jobs hold the promise and test this pointer at each call, so clearing it is what ends them.
  // The promise itself is let go last, since the lines above still reach through it.
  MyBlockPromise->Block = nullptr;
  MyBlockPromise.reset();
}

// --- building

void Block::SetData(std::shared_ptr<BlockPromise> blockPromise) {
  MyTransform = transform();
  MyBlockPromise = std::move(blockPromise);
  MyBlockTemplate = MyBlockPromise->Template;
  const std::size_t count = MyBlockTemplate->LaneObjects.size();
  // Creates a null entry for each placement, so an object can be stored at the index of its
  // placement.
  MyLaneObjects.assign(count, {});
  // Reserves capacity only and adds no entries: 40 placements reserve room for 10 updated objects.
  updateLaneObjects.reserve(count / 4);
  MyStatus = ObjectStatus::Ready;
  // The counter is raised before use. A mirrored template named Curve that gets number 7 is called
  // "Block_Curve_7_mirror"; without a level the number is 0.
  const std::int32_t number = LevelController::instance ? ++LevelController::instance->ActivatedBlocksCounter : 0;
  object().setName("Block_" + MyBlockTemplate->IdentifierName + "_" + std::to_string(number) +
                   (MyBlockTemplate->Mirrored ? "_mirror" : ""));
}

void Block::SetupWithTemplate(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    bool insertAfterCurrent,
    const std::shared_ptr<BlockPromise>& blockPromise,
    bool forEditing,
    Site /*nextSite*/) {
  // The constructors of some jobs dereference the template, so this test must come before the jobs
  // are made.
  if (!blockPromise->Template) return Log::WriteError("No Block template!");
  const JobQueue::Job jobs[] = {JobQueueJobs::BuildLanes(blockPromise, forEditing),
      JobQueueJobs::InstantiateProps(blockPromise, forEditing),
      JobQueueJobs::InstantiateLaneObjects(blockPromise, forEditing),
      JobQueueJobs::InstantiateLevelTriggers(blockPromise)};
  for (const JobQueue::Job& job : jobs) {
    job->RandomIndex = RandomIndex;
    jobQueue.AddToQueue(job, insertAfterCurrent);
  }
}

void Block::SetupLaneObject(engine::Ref<engine::Transform> objTrans,
    const LaneObjectPlacement& laneObject,
    std::uint8_t randomGenIndex,
    float speed,
    bool groupChild,
    std::int32_t groupChildIndex) {
  if (!objTrans) return;
  // The lane itself is drawn when the block is activated. This draw only keeps the random stream the same for equal
  // seeds.
  if (laneObject.RandomizeLane) LevelController::GetRandomLane(randomGenIndex);
  // An object outside a group keeps the position it already has.
  if (!groupChild) return;

  const bool hasParent = laneObject.GroupType == LaneObjectGroupType::GroupWithParent;
  if (!hasParent && laneObject.GroupCurve != GroupCurve::None) {
    // The child needs a `LaneObject` component whose `MyParentObject` is already set, because both
    // are dereferenced here. The curve's offset is then flipped in x for a mirrored block.
    const LaneObject& parent = *objTrans->getComponent<LaneObject>()->MyParentObject;
    objTrans->setLocalPosition(ModifyLaneobjectPosition(parent.GetCurvedChildOffset(groupChildIndex, speed)));
  } else {
    // Behind a parent the row starts at the parent's length, and the 1 adds a gap between the
    // parent and the first child.
    objTrans->setLocalPosition(PositionLaneObjectChild(hasParent ? laneObject.ParentZBounds : 0,
        laneObject.ChildrenZBounds,
        groupChildIndex,
        laneObject.ChildObjectExtraOffset,
        hasParent ? 1 : 0));
  }
}

engine::Vector3 Block::PositionLaneObjectChild(float ParentZBounds,
    float ChildrenZBounds,
    std::int32_t groupChildIndex,
    float ChildObjectExtraOffset,
    std::int32_t add) {
  // The half places the middle of the child, not its front edge. With children of 4 m, gaps of 1 m
  // and index 2, the result without a parent is 4 * 2.5 + 1 * 2 = 12 m; behind a parent of 6 m,
  // with `add` 1, it is 6 + 10 + 3 = 19 m.
  const float before = static_cast<float>(groupChildIndex);
  const float gaps = static_cast<float>(groupChildIndex + add);
  return {0, 0, ParentZBounds + ChildrenZBounds * (before + 0.5f) + ChildObjectExtraOffset * gaps};
}

const std::shared_ptr<CombineGroupList>& Block::CombineRequest() {
  if (!meshCombineGroupList) {
    meshCombineGroupList = std::make_shared<CombineGroupList>(transform());
    // The config is read once, when the list is created, so a later change of the flag does not
    // reach this block.
    meshCombineGroupList->flagSet(CombineFlags::IncludeInactiveMeshes,
        ResLoadBase::_instance->GeneralConfigs->CheckFlag2(
            GeneralConfigsAsset::BOOLEANFLAGS2::MeshCombine_IncludeInactiveMeshes));
  }
  return meshCombineGroupList;
}

// Each call appends, so it should run once per finished request. `onDestroy` drops these
// references again.
void Block::KeepCombinedMeshes() {
  CombineOngoing = false;
  for (const CombineGroup& group : CombineRequest()->listGroups)
    for (const MeshCombineOutput& output : group.ListOutput)
      if (output.GeneratedMesh) ExtraResources.push_back(output.GeneratedMesh);
}

// --- during the run

// Uses indexes because an update may append to the lists. Appended objects are first updated in the next frame.
void Block::UpdateManual(float deltaTime) {
  for (std::size_t i = 0, count = updateLaneObjects.size(); i < count; ++i)
    if (LaneObject* const object = updateLaneObjects[i].get(); object && object->enabled())
      object->UpdateManual(deltaTime);
  // This count is taken after the first loop, so an animator that a lane object adds while
  // updating is already stepped in this frame.
  for (std::size_t i = 0, count = updateAnimators.size(); i < count; ++i)
    if (engine::Animator* const animator = updateAnimators[i].get()) animator->step(deltaTime);
}

void Block::SetAsDefaultRoute() {
  AlternativeRoute = false;
  for (const engine::Ref<LaneObject> object : MyLaneObjects) {
    if (!object || !object->LaneObjectGraphics) continue;
    object->Init(true);
    // Read after `Init`, so the target is the place where `Init` leaves the object.
    object->TargetWorldPosition = object->transform().position();
  }
  for (const engine::Ref<LineAnchor> anchor : object().getComponentsInChildren<LineAnchor>()) anchor->takePosition();
  // Comes last, so that the pools take over the positions as the steps above leave them.
  FixAllItemPositionsInPool();
}

void Block::FixAllItemPositionsInPool() {
  forPooledLaneObjects(*this, [](LaneObject& object) { object.MyPoolItem->FixPositionInPool(); });
  for (const ObjectPool::ItemReference& extra : ExtraCollectables)
    if (const auto item = extra.Item()) item->FixPositionInPool();
}

void Block::RotateCollectables() {
  // Sets the rotation in world space, so the direction of the block has no effect on it.
  forPooledLaneObjects(*this, [](LaneObject& object) { object.transform().setRotation({}); });
  for (std::size_t i = 0; i < ExtraCollectables.size(); ++i) {
    const auto item = ExtraCollectables[i].Item();
    if (item && item->MyTransform)
      item->MyTransform->setRotation({});
    else if (item)
      Log::WriteError("Extra collectable null transform " + std::to_string(i));
  }
}

void Block::SetTerrainObstacle(std::int32_t pieceIndex, LANE lane, bool removeObstacle) {
  const engine::Transform& slots = *TerrainHolder->child(0)->child(pieceIndex)->child(0);
  const int count = slots.childCount();
  // With 3 or 5 slots the centre lane 0 is the middle child: lane -1 of 3 slots is child 0, and
  // lane 2 of 5 slots is child 4. With another count the lane's value is itself the child index
  // and must not be negative.
  const int middle = count == 3 || count == 5 ? count / 2 : 0;
  slots.child(middle + engine::toInt(lane))->object().setActive(removeObstacle);
}

// Needs a running level. The caller gets a plain pointer that it does not own, and null for a type
// without a pool.
ObjectPool* Block::GetObjectPool(LaneObjectType type) {
  const auto& pool = LevelController::instance->DictObjectPools.Get(engine::toInt(type));
  if (!pool) Log::WriteError("unhandled LaneObjectType " + engine::nameOf(type));
  return pool.get();
}
