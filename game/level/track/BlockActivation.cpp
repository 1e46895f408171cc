/*
 * Turns block promises, each with a template and a place on the track, into active blocks in the
 * scene. PositionBlock settles the place and moves the end of the track on before any object
 * exists. The instantiate job then copies the common block object into the promise, where the
 * activate job looks for it, so that one has to run later. Activation shows the block, waits over
 * several frames if its meshes are combined, and then starts its lane objects. The LevelController
 * singleton holds the shared state, such as the next position and the hold on generation.
 */
#include "game/level/track/BlockActivation.hpp"

#include "engine/graphics/MeshRenderer.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/framework/resources/ResourceJobs.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/blocks/BlockJobs.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/meshes/CombineGroupList.hpp"
#include "game/level/meshes/MeshCombinerOlvex.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "game/util/scene/TransformExtensions.hpp"

#include <algorithm>

namespace JobQueueJobs {

namespace {

using TuningFlags = GeneralConfigsAsset::BOOLEANFLAGS;

// Starts the combining of the block's meshes. Returns false if there is nothing to wait for.
bool startCombining(Block& block) {
  // A block that is already combined, or any block with batching off, goes straight on to the
  // finish.
  if (block.Combined || !batchingIsOn()) return false;
  const GeneralConfigsAsset& tuning = *ResLoad::instance->GeneralConfigs;
  block.Combined = block.CombineOngoing = true;
  const std::shared_ptr<CombineGroupList>& request = block.CombineRequest();
  request->flagSet(CombineFlags::IncludeColor, tuning.CheckFlag(TuningFlags::ObjectBatchingColors));
  LevelController::instance->MyMeshCombiner->CombineMeshes(request);
  return true;
}

// Stops the generation at a transition block until the player has chosen a way.
void holdGenerationAt(const Block& block) {
  constexpr std::int32_t usualLength = 8;
  LevelController& level = *LevelController::instance;
  const BlockTemplate& transition = *block.MyBlockTemplate;
  const bool entrance = transition.BlockType == BlockType::SiteEntrance;
  const bool endOfRoad = transition.GetFlag(BlockFlags::EndOfRoad);
  const float start = block.transform().position().z;
  const float end = start + block.MyBlockPromise->Distance();

  // A way that the player may ignore, or a teleport, holds the generation until the end of the
  // block: from 400 with a distance of 64, until 464. On a site with predefined blocks only an
  // entrance does so; other transitions just lift a provisional hold.
  if (!endOfRoad || transition.BlockType == BlockType::TeleportTransition) {
    if (entrance || level.UsingPredefinedBlocks(transition.Site) != UsingPredefinedBlocks::Yes) {
      if (transition.BlockLength > usualLength && !transition.GetFlag(BlockFlags::AllowLongTransitionBlock))
        Log::WriteError("Transition block length > 8. This might need checking. Block: " + transition.IdentifierName);
      level.BlockGenerationOnHoldUntil = end;
      level.nextOptionalSiteEntrance = transition.TargetSite;
    } else if (level.BlockGenerationOnHoldUntil == LevelController::provisionalHold) {
      level.BlockGenerationOnHoldUntil = -LevelController::infinity;
    }
  }
  // At the end of the road there is no choice, so the stretch of the block is stored as a forced
  // transition. A teleport there can set both this and the hold.
  if (endOfRoad && !entrance) {
    level.forcedTransitionBlockNearZ = start;
    level.forcedTransitionBlockFarZ = end;
  }
}

// Gives a teleport the image of the site that it leads to.
void dressPortal(const LaneObject& portal, Site target, JobQueue& queue) {
  // A portal with a missing part is only reported. Its block is activated all the same, without
  // the picture.
  const auto complain = [&](const std::string& text) {
    Log::WriteError(text + " " + Tools::getFullPath(&portal.transform()));
  };
  const auto trigger = portal.getComponentInChildren<LevelTrigger>();
  if (!trigger) return complain("LevelTrigger not found");
  // Other kinds of trigger may stand in the same block, so they are passed over without a message.
  if (trigger->GlobalType != GLOBALTYPE::Trigger_SiteChangeTeleport) return;
  if (!portal.LaneObjectGraphics) return complain("graphics not linked");
  if (portal.LaneObjectGraphics->childCount() == 0) return complain("bad child count for teleport trigger 0");
  const auto renderer = portal.LaneObjectGraphics->child(0)->getComponent<engine::MeshRenderer>();
  if (!renderer) return complain("MeshRenderer not found");

  const AsyncLoadPtr picture = ResLoad::LoadBundleAssetAsync<engine::Texture>(
      "textures/portal images/" + engine::nameOf(target), ResLoad::ImageExtension);
  // Both loads become jobs of their own, and the activation does not wait for them.
  queue.AddToQueue(std::make_shared<LoadAndSetTexture>(
                       picture, renderer->material(), engine::Graphics::propertyId("_PortalThemeTex")),
      true);
  const AsyncLoadPtr wormhole = ResLoad::LoadBundleAssetAsync<engine::Transform>(
      ResLoad::GetEffectTemplatePath(ResLoad::EffectTemplates::WormholeCanvas), ResLoad::TemplateExtension);
  queue.AddToQueue(
      InstantiateTemplate::LoadAndInstantiate(wormhole, &portal.transform(), portal.transform().position(), {}), true);
}

}  // namespace

JobQueue::JobBase::UPDATE_STATUS LevelController_InstantiateBlock::Update(JobQueue*) {
  LevelController& level = *LevelController::instance;
  BlockTemplate* const blockTemplate = blockPromise->Template;
  if (!blockTemplate) {
    Log::WriteError("BlockTemplate was null!");
    return UPDATE_STATUS::Done;
  }
  // Each failure ends the job instead of trying again, so the queue is not blocked. The promise
  // then has no block, and the activate job ends early as well.
  if (!level.BlockObjectTemplate) return UPDATE_STATUS::Done;
  if (!level.BlockObjectTemplate->getComponent<Block>()) {
    Log::WriteError("Block template not found");
    return UPDATE_STATUS::Done;
  }

  Block& block = *engine::instantiate(&level.BlockObjectTemplate->object(), level.Level)->getComponent<Block>();
  blockPromise->Block = block;
  block.AlternativeRoute = AlternativeRoute;
  if (blockTemplate->CanBeMirrored() &&
      !ResLoad::instance->GeneralConfigs->CheckFlag(TuningFlags::DisableMirroredBlocks)) {
    // The flag lives in the template, which its blocks share, so mirroring alternates: the first
    // block of an unmirrored template is mirrored with -1, the next one is not. It is settled
    // before SetData fills the block.
    blockTemplate->Mirrored = !blockTemplate->Mirrored;
    if (blockTemplate->Mirrored) block.LaneObjectPosMult = -1;
  }
  block.SetData(blockPromise);
  block.transform().setLocalPosition(blockPromise->Position);
  block.transform().setLocalEulerAngles({0, blockPromise->RotationY, 0});
  return UPDATE_STATUS::Done;
}

void LevelController_ActivateBlock::PositionBlock(BlockPromise& promise, MovementDirection direction) {
  LevelController& level = *LevelController::instance;
  if (direction == MovementDirection::Forward) {
    promise.Position = {0, level.BlockGenYPosition, level.zPosForNextBlock};
    // With the next position at 100 and a distance of 64, this block stands at 100 and the
    // following one at 164.
    level.zPosForNextBlock += promise.Distance();
    return;
  }
  BlockPromise::Junction* const junction = promise.MyJunctionRoot ? promise.MyJunctionRoot->MyJunction.get() : nullptr;
  // Without an active side route the promise keeps its old position, and only an error is logged.
  if (!junction || junction->AlternativeRouteStatus(direction) != ObjectStatus::Active) {
    Log::WriteError(std::string("No alternative route found. Should be done when junction is created. null ") +
                    (promise.MyJunctionRoot ? "False" : "True"));
    return;
  }
  promise.Position = {junction->AlternativeRouteEndXPos(direction),
      junction->AlternativeRouteBlockGenY(direction),
      junction->AlternativeRouteStartZPos(direction)};
  promise.RotationY = junction->AlternativeRouteDirectionYAngle(direction);
  // Comes last because it extends the route: the position above must be read while it still points
  // to the start of this block.
  junction->AlternativeRouteExtended(direction, promise.Distance());
}

JobQueue::JobBase::UPDATE_STATUS LevelController_ActivateBlock::Update(JobQueue* queue) {
  Block* const block = blockPromise->Block.get();
  if (!block) return UPDATE_STATUS::Done;
  switch (State) {
    case Show: return show(*block);
    case Combine:
      // Asks again in the next frame until the combiner is done. CallAgain, in contrast, lets the
      // job go on without waiting for a frame.
      if (!block->meshCombineGroupList->Done()) return UPDATE_STATUS::YieldFrame;
      block->KeepCombinedMeshes();
      State = Finish;
      return UPDATE_STATUS::CallAgain;
    default: finish(*block, *queue); return UPDATE_STATUS::Done;
  }
}

JobQueue::JobBase::UPDATE_STATUS LevelController_ActivateBlock::show(Block& block) {
  // Ending here also skips finish, so the lane objects are not initialized a second time.
  if (block.MyStatus == ObjectStatus::Active) {
    Log::WriteError("block already active " + Tools::getFullPath(&block.transform()));
    return UPDATE_STATUS::Done;
  }
  if (direction != MovementDirection::Forward) {
    // Sets the mark and logs only if it was missing. finish needs it to tell the lane objects
    // whether they are on the main road.
    if (!std::exchange(block.AlternativeRoute, true))
      Log::WriteError("Force mark block as AlternativeRoute " + Tools::getFullPath(&block.transform()) + " direction " +
                      engine::nameOf(direction));
    if (const auto& root = blockPromise->MyJunctionRoot; root && root->MyJunction)
      TransformExtensions::SetY(&block.transform(), root->MyJunction->AlternativeRouteBlockGenY(direction));
  }
  block.transform().setAsLastSibling();
  // Must come before the combining, because combined meshes would not follow objects that are
  // moved afterwards.
  randomizeObjects(block);
  block.object().setActive(true);
  State = startCombining(block) ? Combine : Finish;
  return State == Combine ? UPDATE_STATUS::YieldFrame : UPDATE_STATUS::CallAgain;
}

void LevelController_ActivateBlock::randomizeObjects(Block& block) const {
  const std::vector<LaneObjectPlacement>& placements = block.MyBlockTemplate->LaneObjects;
  const std::vector<engine::Transform*>& objects = block.LaneObjectsHolder->children();
  // Objects and placements are matched by index, so with different counts no object is moved.
  if (objects.size() != placements.size()) return;
  for (std::size_t i = 0; i < objects.size(); ++i)
    if (placements[i].RandomizeLane) randomizeAndSetTransformLanePosition(*objects[i], placements[i].Width);
}

void LevelController_ActivateBlock::randomizeAndSetTransformLanePosition(
    engine::Transform& transform, std::uint8_t objectWidth) const {
  TransformExtensions::SetLocalX(
      &transform, LevelController::GetLaneXPos(LevelController::GetRandomLane(RandomIndex), objectWidth));
}

void LevelController_ActivateBlock::finish(Block& block, JobQueue& queue) const {
  const BlockTemplate& blockTemplate = *block.MyBlockTemplate;
  // The index also pairs each object with its placement in the template, so empty entries are
  // skipped and not removed. Coins get no Init call here.
  for (std::size_t i = 0; i < block.MyLaneObjects.size(); ++i)
    if (block.MyLaneObjects[i] && blockTemplate.LaneObjects[i].ChildObjectType != LaneObjectType::Collectable_Coin)
      block.MyLaneObjects[i]->Init(!block.AlternativeRoute);
  if (blockTemplate.TransitionBlock) holdGenerationAt(block);
  if (blockTemplate.BlockType == BlockType::TeleportTransition)
    for (const engine::Ref<LaneObject> object : block.MyLaneObjects)
      if (object && object->ObjectType == LaneObjectType::Obstacle_Trigger)
        dressPortal(*object, blockTemplate.TargetSite, queue);

  float& far = LevelController::instance->zPosFarActivated;
  // A side block may end nearer than the main road: with 464 reached, an end at 430 changes
  // nothing.
  far = std::max(far, blockPromise->EndZ());
  block.MyStatus = ObjectStatus::Active;
}

}  // namespace JobQueueJobs
