/*
 * Fills a block with the objects of its template, handling one placement in each call so that the
 * work is spread out. The first call draws random variants and requests the templates for all
 * placements; later calls wait for a template where necessary, then copy, position and set up the
 * object and enter it in the block. Pick-ups take another path and are only offered to the
 * `CollectableManager`. A placement with children queues a second job, which adds them one by one
 * below the finished parent. Both jobs check in each call that their block still exists, because
 * it can be destroyed between two calls.
 */
#include "engine/base/Random.hpp"
#include "engine/physics/Collider.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/blocks/BlockJobs.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/blocks/MultiTemplateLoader.hpp"
#include "game/level/objects/CollectableManager.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/Zipline.hpp"
#include "game/util/collections/ListExtensions.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>

namespace JobQueueJobs {
namespace {

using engine::Ref;
using engine::Transform;
using engine::Vector3;

// Returns only the signs of the scale, with zero counted as positive. A scale of (-2, 1, 1) gives
// (-1, 1, 1), and the product of the two has no negative part. Placements without a custom
// position are never scaled by the placement, so they need no correction.
Vector3 localScaleForChildColliders(const LaneObjectPlacement& placement) {
  if (!placement.CustomPosition) return Vector3::one;
  const auto sign = [](float scale) { return scale >= 0 ? 1.0f : -1.0f; };
  return {sign(placement.Scale.x), sign(placement.Scale.y), sign(placement.Scale.z)};
}

void FixBoxColliderCenters(const Transform& holder, const Vector3& colliderLocalScale) {
  // Turning the holder back would move its boxes to the other side, so each centre is negated on
  // the same axes. A centre at x 0.5 that the mirroring showed at -0.5 becomes -0.5 and stays
  // there.
  for (const auto box : holder.object().getComponentsInChildren<engine::BoxCollider>())
    box->setCenter(box->center() * colliderLocalScale);
}

// Undoes the mirroring for the colliders, which must not have a negative scale. The boxes keep the places that the
// mirroring gave them.
void turnCollidersBack(LaneObject& object, const Vector3& colliderLocalScale) {
  if (colliderLocalScale == Vector3::one) return;
  if (object.RampCollider) object.RampCollider->setLocalScale(colliderLocalScale);
  if (!object.MyColliderHolder) return;
  object.MyColliderHolder->setLocalScale(colliderLocalScale);
  FixBoxColliderCenters(*object.MyColliderHolder, colliderLocalScale);
}

// Adds the component if the template lacks it, so that the object still gets its entry in the block.
LaneObject& laneObjectOn(engine::SceneObject& object) {
  const Ref<LaneObject> found = object.getComponent<LaneObject>();
  return found ? *found : *object.addComponent<LaneObject>();
}

// Creates the children of one placed object, one in each call, with `Index` as the number of the
// child. It finds the placement again through the parent's `MySiblingIndex`, so it needs a parent
// that has been through `Setup`.
class Block_InstantiateLaneObjectChilds : public JobQueue::JobBase {
public:
  Block_InstantiateLaneObjectChilds(Ref<LaneObject> parent, Ref<Transform> laneObjectTemplate)
      : parent(parent),
        laneObjectTemplate(laneObjectTemplate) {}

  UPDATE_STATUS Update(JobQueue*) override {
    // The parent or its block may have been destroyed while the job waited in the queue.
    if (!parent || !parent->MyBlock) return UPDATE_STATUS::Done;
    Block& block = *parent->MyBlock;
    const LaneObjectPlacement& placement = block.MyBlockTemplate->LaneObjects[parent->MySiblingIndex];
    // A `Group` passes this test even with a count of zero or less, so it gets at least one child.
    // Other types need a positive count.
    if (placement.GroupType != LaneObjectGroupType::Group && placement.ChildObjectCount <= 0)
      return UPDATE_STATUS::Done;

    const Ref<Transform> holder = parent->MyColliderHolder ? parent->MyColliderHolder : parent->transform();
    LaneObject& child = laneObjectOn(*engine::instantiate(laneObjectTemplate->object(), holder));
    child.Setup(block, Index, placement, true, parent);
    block.SetupLaneObject(child.transform(), placement, RandomIndex, block.MyBlockPromise->speed, true, Index);
    parent->SetChild(Index, child);
    // Separates the child's graphics from its colliders: the colliders stay below the holder,
    // while the graphics move to those of the parent. Without parent graphics, as in a group made
    // for editing, the child keeps its own.
    if (child.LaneObjectGraphics && parent->LaneObjectGraphics)
      child.LaneObjectGraphics->setParent(parent->LaneObjectGraphics);
    // Uses the placement of the parent, since that holds the scale. The parent of a group is not
    // corrected in `place`, so it has to be done here for each child.
    turnCollidersBack(child, localScaleForChildColliders(placement));
    return ++Index < placement.ChildObjectCount ? UPDATE_STATUS::CallAgain : UPDATE_STATUS::Done;
  }

private:
  const Ref<LaneObject> parent;
  const Ref<Transform> laneObjectTemplate;
};

// Works through the placements of the template in order. `Index` is both the current placement and
// the object's slot in the block's `MyLaneObjects`, so it must advance for skipped and missing
// objects too.
class Block_InstantiateLaneObjects : public JobQueue::JobBase {
public:
  // Takes the block's number now, because several blocks are queued before the first one is built.
  Block_InstantiateLaneObjects(std::shared_ptr<BlockPromise> blockPromise, bool forEditing)
      : MyBlockPromise(std::move(blockPromise)),
        layout(*MyBlockPromise->Template),
        forEditing(forEditing),
        multiLoader(layout.Site),
        firstZiplineIndex(forEditing ? 0 : 100 * (RuntimeStatisticsBase::Get(RUNTIMESTAT::BlockZiplineIndex) + 1)) {}

  UPDATE_STATUS Update(JobQueue* queue) override {
    // The block is null before it is instantiated as well as after it is destroyed, so the job
    // must not run until the block exists.
    if (!MyBlockPromise->Block || layout.LaneObjects.empty()) return UPDATE_STATUS::Done;
    if (State == 0) begin();
    const LaneObjectPlacement& placement = layout.LaneObjects[Index];
    const bool isLast = Index + 1 == std::ssize(layout.LaneObjects);
    if (isPickUp(placement.ObjectType)) {
      offer(placement);
    } else {
      // Asks for both templates before testing either, so that the second load does not wait for
      // the first. An answer without a value means that loading goes on; an answer that holds a
      // null reference means that there is no template.
      const auto model = loadOwn(placement), childModel = loadChild(placement);
      // `Index` has not moved yet, so the next call tries the same placement again. Nothing has
      // been created at this point, which keeps the retry from making duplicates.
      if (!model || !childModel) return UPDATE_STATUS::AsyncLoad;
      const Ref<LaneObject> placed = place(placement, *model);
      // A missing object returns null and gets no children, as they would have no parent.
      if (placed && placement.GroupType != LaneObjectGroupType::SingleObject)
        queueChildren(*queue, placement, placed, *childModel);
      if (isLast && !forEditing && CollectableManager::instance) CollectableManager::instance->GenerateCollectables();
    }
    ++Index;
    return isLast ? UPDATE_STATUS::Done : UPDATE_STATUS::CallAgain;
  }

private:
  // Runs once, in the first call. The answers of the loads are ignored here; the point is to have
  // them under way before `Update` needs them.
  void begin() {
    State = 1;
    std::vector<LaneObjectType> pickUps;
    for (LaneObjectPlacement& placement : layout.LaneObjects) {
      // Must come before `loadOwn`, because the draw can change the `ObjectAssetIndex` that
      // selects the template.
      if (!forEditing && placement.RandomizedObject) drawVariant(placement);
      if (!isPickUp(placement.ObjectType)) {
        loadOwn(placement);
        loadChild(placement);
      } else if (std::ranges::find(pickUps, placement.ObjectType) == pickUps.end()) {
        // Each type is listed once, however many placements use it. When editing, the list stays
        // empty because nothing counts as a pick-up.
        pickUps.push_back(placement.ObjectType);
      }
    }
    if (CollectableManager::instance) CollectableManager::instance->InitPools(pickUps, ResLoad::instance->myJobQueue);
  }

  // Draws the template variant. The block's template keeps it for its next use.
  static void drawVariant(LaneObjectPlacement& placement) {
    // A type without a row in the config gets a chance of 50 percent. With a chance of 30, a draw
    // of 12.5 picks a new variant and a draw of 80 leaves the index as it is, as does an empty
    // list of variants.
    const auto& chances = ResLoad::instance->GeneralConfigs->randomizedObjects;
    const auto row = std::ranges::find(chances, placement.ObjectType, &GeneralConfigsAsset::RandomizedObjectInfo::type);
    const float chance = row == chances.end() ? 50 : row->chance;
    if (engine::Random::range(0.0f, 100.0f) <= chance && !placement.randomizedIndexes.empty())
      placement.ObjectAssetIndex = ListExtensions::GetRandom(placement.randomizedIndexes);
  }

  bool isPickUp(LaneObjectType type) const { return !forEditing && Gval::IsCollectable(type); }

  // Offers a pick-up to the `CollectableManager`. The block's position already includes the height of the ground.
  void offer(const LaneObjectPlacement& placement) const {
    Vector3 position = placement.GetPosition();
    // Without a custom position, the height comes from the layer and replaces the one in the
    // placement.
    if (!placement.CustomPosition) position.y = LevelController::GetObjectYPos(placement.Layer);
    if (CollectableManager::instance)
      CollectableManager::instance->AddCollectable(MyBlockPromise->Position + position, placement.ObjectType);
  }

  MultiTemplateLoader::Answer loadOwn(const LaneObjectPlacement& placement) {
    // A group has no template of its own. The null reference is still a finished answer, so
    // `Update` does not wait for it.
    if (placement.GroupType == LaneObjectGroupType::Group) return Ref<Transform>();
    return multiLoader.LoadLaneObject(
        placement.ObjectType, placement.UsesSharedAsset, placement.ObjectAssetIndex, placement.AssetName);
  }

  MultiTemplateLoader::Answer loadChild(const LaneObjectPlacement& placement) {
    if (placement.GroupType == LaneObjectGroupType::SingleObject) return Ref<Transform>();
    return multiLoader.LoadLaneObject(placement.ChildObjectType,
        placement.ChildUsesSharedAsset,
        placement.ChildObjectAssetIndex,
        placement.AssetName);
  }

  // Creates the object for the current placement and returns null if its template is missing. The
  // order matters: `position` applies the scale that `turnCollidersBack` then corrects, and the
  // setup calls see the object in its final place.
  Ref<LaneObject> place(const LaneObjectPlacement& placement, Ref<Transform> model) const {
    Block& block = *MyBlockPromise->Block;
    block.ContainsRandomizedObjects |= placement.RandomizeLane;
    const bool generated = placement.GroupType == LaneObjectGroupType::Group;
    if (!generated && !model) {
      // A group without a template is normal, so only other types are reported.
      reportMissing(placement);
      // Keeps the children in step with the placements.
      engine::SceneObject::create("Missing", block.LaneObjectsHolder);
      return nullptr;
    }
    LaneObject& object = generated ? makeGroupParent(placement) : makeFrom(*model, placement);
    position(object.transform(), placement);
    if (!generated) turnCollidersBack(object, localScaleForChildColliders(placement));
    object.Setup(block, Index, placement, placement.GroupType == LaneObjectGroupType::SingleObject, nullptr);
    block.SetupLaneObject(object.transform(), placement, RandomIndex, MyBlockPromise->speed, false, 0);
    // Fills the slot of this placement. The slot of a missing object is left untouched.
    return block.MyLaneObjects[Index] = object;
  }

  // Makes an empty object to hold the children of a group and gives it their type. The counter
  // keeps the names apart.
  LaneObject& makeGroupParent(const LaneObjectPlacement& placement) const {
    const std::string name =
        "Group_of_" + engine::nameOf(placement.ChildObjectType) + " " + std::to_string(++Block::LaneObjectCounter);
    LaneObject& parent = laneObjectOn(*engine::SceneObject::create(name, MyBlockPromise->Block->LaneObjectsHolder));
    parent.ObjectType = placement.ChildObjectType;
    // Holder and graphics are both the group itself, so the child job puts the colliders and the
    // graphics of the children directly below it. When editing, the holder stays unset here and
    // the child job falls back on the parent's transform.
    if (!forEditing) parent.MyColliderHolder = parent.LaneObjectGraphics = parent.transform();
    return parent;
  }

  LaneObject& makeFrom(const Transform& model, const LaneObjectPlacement& placement) const {
    engine::SceneObject& copy = *engine::instantiate(model.object(), MyBlockPromise->Block->LaneObjectsHolder);
    // A start and an end with the same `ZiplineIndex` in one block get the same number. If the
    // block's range begins at 300, index 1 gives 301 for both.
    if (placement.ObjectType == LaneObjectType::Obstacle_Zipline_Start ||
        placement.ObjectType == LaneObjectType::Obstacle_Zipline_End)
      if (const auto zipline = copy.getComponentInChildren<Zipline>(true))
        zipline->index = firstZiplineIndex + placement.ZiplineIndex;
    return laneObjectOn(copy);
  }

  void position(Transform& object, const LaneObjectPlacement& placement) const {
    const Block& block = *MyBlockPromise->Block;
    // Lane and layer decide x and y, and only z is taken from the placement. The rotation is
    // reset, but the scale of the template is kept.
    if (!placement.CustomPosition) {
      object.setLocalPosition(
          block.ModifyLaneobjectPosition({LevelController::GetLaneXPos(placement.Lane, placement.Width),
              LevelController::GetObjectYPos(placement.Layer),
              placement.Position.z}));
      object.setLocalRotation({});
      return;
    }
    const bool generated = placement.GroupType == LaneObjectGroupType::Group;
    object.setLocalPosition(block.ModifyLaneobjectPosition(placement.Position));
    // The rotation of a group is used as authored, while that of other objects first goes through
    // the block's adjustment. The position is adjusted for both.
    object.setLocalEulerAngles(
        generated ? placement.Rotation : block.ModifyLaneobjectRotationEuler(placement.Rotation));
    object.setLocalScale(placement.Scale);
  }

  void queueChildren(
      JobQueue& queue, const LaneObjectPlacement& placement, Ref<LaneObject> parent, Ref<Transform> model) const {
    // The parent stays in the block without children if their template is missing.
    if (!model)
      return Log::WriteError("Chid laneObject not found with type: " + engine::nameOf(placement.ChildObjectType));
    const auto job = std::make_shared<Block_InstantiateLaneObjectChilds>(parent, model);
    // The children share the random index of this job, so `SetupLaneObject` gets the same value
    // for them as for their parent.
    job->RandomIndex = RandomIndex;
    queue.AddToQueue(job, true);
  }

  void reportMissing(const LaneObjectPlacement& missing) const {
    // Builds the path from the same values as `loadOwn`, to show which template was looked for.
    const std::string path = ResLoad::GetLaneObjectPath(
        layout.Site, missing.ObjectType, missing.UsesSharedAsset, missing.ObjectAssetIndex, missing.AssetName);
    Log::WriteError("LaneObject not found with type: " + engine::nameOf(missing.ObjectType) +
                    ". Creating empty object. site " + engine::nameOf(layout.Site) + " AssetIndex " +
                    std::to_string(missing.ObjectAssetIndex) + " shared " +
                    (missing.UsesSharedAsset ? "True" : "False") + " path " + path + " groupType " +
                    engine::nameOf(missing.GroupType) + ". BlockName: " + MyBlockPromise->Block->name());
  }

  // The order of these members matters: `layout` is initialized from `MyBlockPromise`, and
  // `multiLoader` from `layout`.
  const std::shared_ptr<BlockPromise> MyBlockPromise;
  BlockTemplate& layout;
  const bool forEditing;
  MultiTemplateLoader multiLoader;
  // Start of the block's range of zipline numbers. A statistic of 2 gives 100 * (2 + 1) = 300, so
  // ranges of different blocks stay apart while the statistic differs and `ZiplineIndex` is below
  // 100. Editing starts at 0.
  const std::int32_t firstZiplineIndex;
};

}  // namespace

// The promise and its template must exist now, because the constructor reads them. The block
// itself is first needed when the job runs.
JobQueue::Job InstantiateLaneObjects(std::shared_ptr<BlockPromise> blockPromise, bool forEditing) {
  return std::make_shared<Block_InstantiateLaneObjects>(std::move(blockPromise), forEditing);
}

}  // namespace JobQueueJobs
