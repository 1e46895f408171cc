/*
 * Extends the track block by block and releases old blocks from its front. A chosen template
 * becomes a promise, which is placed at once and then handed to jobs that instantiate, fill and
 * activate its block. Position and length can therefore be read from a promise before its block
 * exists. The route is kept in the LevelController singleton, which must exist before anything
 * here is called. Release takes the front of that route and stops at a block that is not yet
 * activated.
 */
#include "game/level/track/GenerationJobs.hpp"

#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/track/BlockActivation.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/level/track/Transitions.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/text/ValueText.hpp"

#include <algorithm>

namespace JobQueueJobs {

namespace {

// The template kind decides between a junction and a site entrance. A site that does not use
// predefined blocks only causes a log entry; the transition is still built.
void showTransition(JobQueue& jobQueue, std::uint8_t stream, const SiteTemplate& site, BlockTemplate& transition) {
  if (site.predefinedBlocksUsed != UsingPredefinedBlocks::Yes)
    Log::WriteError("unexpected transition block " + transition.IdentifierName);
  if (transition.IsJunction())
    LevelController_CheckChangeSite::showJunction(jobQueue, stream, transition, false);
  else
    LevelController_CheckChangeSite::showSiteEntrance(jobQueue, stream, transition, false);
}

// Finds a standard block on the track to repeat, for a site that has no blocks left. Returns null if there is none.
BlockTemplate* findBlockToRepeat(std::uint8_t stream) {
  const LevelController& level = *LevelController::instance;
  const std::int32_t count = level.Level->childCount();
  if (count == 0) {
    Log::WriteError("No blocks active?\?!");
    return nullptr;
  }
  // A lone child needs index 0, because the range from 1 to count - 1 would be empty.
  const std::int32_t first = count == 1 ? 0 : LevelController::RandomInt(1, count - 1, stream);
  // The search wraps around, so each child is tried once. With count 5 and first 3 the order is 3,
  // 4, 0, 1, 2.
  for (std::int32_t i = 0; i < count; ++i) {
    const engine::Ref<Block> block = level.Level->child((first + i) % count)->getComponent<Block>();
    if (!block) continue;
    BlockTemplate& candidate = *block->MyBlockTemplate;
    const BlockType type = candidate.BlockType;
    const bool ordinary = type == BlockType::Default || type == BlockType::Corridor || type == BlockType::Plug;
    if (ordinary && candidate.Site == level.CurrentSite() && !candidate.DontPool) return &candidate;
  }
  Log::WriteError("No blocks available!");
  return nullptr;
}

}  // namespace

// --- adding blocks

std::shared_ptr<BlockPromise> QueueBlock(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    BlockTemplate& blockTemplate,
    const Road& road,
    bool insertAfterCurrent) {
  const auto promise = std::make_shared<BlockPromise>(&blockTemplate);
  // The root is set before the promise is placed and announced to the level, so neither step sees
  // it without its branch.
  promise->MyJunctionRoot = road.junctionRoot;
  QueuePromise(jobQueue, RandomIndex, promise, road.direction, insertAfterCurrent);
  return promise;
}

void QueuePromise(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    const std::shared_ptr<BlockPromise>& promise,
    MovementDirection direction,
    bool insertAfterCurrent) {
  // Placing comes before queueing, so a caller can use the promise's position as soon as this
  // returns, although no block has been created.
  LevelController_ActivateBlock::PositionBlock(*promise, direction);
  // A junction block turns together with its branches.
  const bool alternativeRoute = direction != MovementDirection::Forward || promise->MyJunction;
  const auto instantiate = std::make_shared<LevelController_InstantiateBlock>(promise, alternativeRoute);
  instantiate->RandomIndex = RandomIndex;
  jobQueue.AddToQueue(instantiate, insertAfterCurrent);
  // This call runs now and only queues further jobs. A fresh promise has no block at this point,
  // so the filling is queued as well.
  LevelController_LoadAndActivateBlock::Update(
      jobQueue, RandomIndex, insertAfterCurrent, promise, false, Site::None, direction);
  LevelController::instance->NewBlockQueued(promise, direction);
}

float QueueBlocksOutOfSight(float metres,
    int mostTries,
    const std::function<std::shared_ptr<BlockPromise>()>& queueNext,
    std::string_view complaint) {
  // A null result adds no length but still uses up a try, so a callback that delivers nothing
  // cannot keep the loop running. With mostTries 3 the third call is the last. If metres already
  // reaches the minimum, nothing is called.
  for (int tries = 1; metres < Gval::MinimumBlockGenerationDistance; ++tries) {
    if (const std::shared_ptr<BlockPromise> promise = queueNext()) metres += promise->Distance();
    if (tries < mostTries) continue;
    Log::WriteError(complaint);
    break;
  }
  return metres;
}

// The site is asked first, and a block already on the track is repeated only if the site offers
// none. Null does not mean that nothing was queued: a transition may have been built, but its
// length is not reported to the caller.
std::shared_ptr<BlockPromise> LevelController_ActivateNextBlock::Update(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    SiteTemplate& siteTemplate,
    const Road& road,
    bool allowTransitionBlock) {
  BlockTemplate* const next = siteTemplate.GetNextBlock(RandomIndex, LevelController::instance->BlockGenSpeedIncrease);
  if (next && next->TransitionBlock) {
    if (allowTransitionBlock)
      showTransition(jobQueue, RandomIndex, siteTemplate, *next);
    else
      Log::WriteError("Not allowing transition block " + next->IdentifierName);
    return nullptr;
  }
  if (next) return QueueBlock(jobQueue, RandomIndex, *next, road);

  BlockTemplate* const repeated = findBlockToRepeat(RandomIndex);
  if (!repeated) return nullptr;
  const std::shared_ptr<BlockPromise> promise = QueueBlock(jobQueue, RandomIndex, *repeated, road);
  Log::WriteError("Taking from ELSE blocks 2! Type was: " + engine::nameOf(repeated->BlockType) + " " +
                  engine::nameOf(repeated->Site) + " pos " + toText(promise->Position));
  return promise;
}

std::shared_ptr<BlockPromise> LoadAndActivateStartingBlock::Update(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    SiteTemplate& siteTemplate,
    std::int32_t startingBlockIndex,
    const Road& road,
    bool insertAfterCurrent,
    std::uint8_t criticalOrder) {
  BlockTemplate* const starting = siteTemplate.GetSiteStartingBlock(startingBlockIndex);
  if (!starting) {
    Log::WriteError("No starting block found for site " + engine::nameOf(siteTemplate.site));
    return nullptr;
  }
  const std::shared_ptr<BlockPromise> promise = QueueBlock(jobQueue, RandomIndex, *starting, road, insertAfterCurrent);
  // The order is written after the block was placed and its jobs were queued, so only code that
  // runs later can depend on it.
  promise->criticalOrder = criticalOrder;
  return promise;
}

void LevelController_LoadAndActivateBlock::Update(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    bool insertAfterCurrent,
    const std::shared_ptr<BlockPromise>& blockPromise,
    bool onlyLoad,
    Site nextSite,
    MovementDirection direction) {
  // Filling is skipped only if the block exists and has the status Pooled. A promise still waiting
  // for its block gets the filling jobs.
  if (!blockPromise->Block || blockPromise->Block->MyStatus != ObjectStatus::Pooled) {
    Block::SetupWithTemplate(jobQueue, RandomIndex, insertAfterCurrent, blockPromise, false, nextSite);
    RuntimeStatisticsBase::Add(RUNTIMESTAT::BlockZiplineIndex, 1);
  }
  if (onlyLoad) return;
  const auto activate = std::make_shared<LevelController_ActivateBlock>(blockPromise, direction);
  activate->RandomIndex = RandomIndex;
  jobQueue.AddToQueue(activate, insertAfterCurrent);
}

// --- releasing blocks

void RemoveFromRoute(std::size_t index) {
  std::vector<std::shared_ptr<BlockPromise>>& route = LevelController::instance->ActiveBlocks;
  // An index past the end makes at() throw before anything has changed. A promise without a block
  // is simply erased.
  if (const engine::Ref<Block> block = route.at(index)->Block) {
    block->object().setActive(false);
    // findBlockToRepeat searches the children of Level, so a detached block can no longer be
    // picked there.
    block->transform().setParent({});
    engine::destroy(&block->object());
  }
  route.erase(route.begin() + static_cast<std::ptrdiff_t>(index));
}

bool LevelController_CheckActivesForPooling::CouldPoolFirst() {
  const LevelController& level = *LevelController::instance;
  if (!level.MainCharacterController_ || level.ActiveBlocks.empty()) return false;
  const BlockPromise& first = *level.ActiveBlocks.front();
  // A block that ends at z 100 may go once the slowest runner is beyond z 150. Using the slowest
  // runner keeps the ground under those who lag behind.
  return first.Activated() && level.slowestRunnerZ() > first.EndZ() + minDistanceBackwards;
}

JobQueue::JobBase::UPDATE_STATUS LevelController_CheckActivesForPooling::Update(JobQueue*) {
  // One block goes per call. The job ends when the route is empty or the first block has to stay.
  if (releaseFirst() && !LevelController::instance->ActiveBlocks.empty()) return UPDATE_STATUS::CallAgain;
  State = 0;
  return UPDATE_STATUS::Done;
}

// Returns true only if a block was removed. ForcePoolEverything skips the distance test but not
// the activation test, so even a forced release stops at the first block that is not activated.
// That case is logged unless the creator of the job expected it.
bool LevelController_CheckActivesForPooling::releaseFirst() const {
  const LevelController& level = *LevelController::instance;
  if (!level.CurrentSiteTemplate || !level.MainCharacterController_ || level.ActiveBlocks.empty()) return false;
  if (!ForcePoolEverything && !CouldPoolFirst()) return false;
  if (!level.ActiveBlocks.front()->Activated()) {
    if (!ExpectNotActivatedBlocks) Log::WriteError("First block not instantiated. ForcePoolEverything True");
    return false;
  }
  RemoveFromRoute(0);
  return true;
}

}  // namespace JobQueueJobs
