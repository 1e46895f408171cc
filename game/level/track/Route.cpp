// The route: the blocks from behind the slowest runner to the horizon, and the player's place on them.

#include "engine/base/Reversed.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/track/GenerationJobs.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/util/bytes/DataUtils.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/text/ValueText.hpp"

#include <algorithm>
#include <cmath>

// --- adding blocks

std::int32_t LevelController::CheckPlayerPosition() {
  // The job's step is called directly instead of being queued, so the promise is at hand when the
  // call returns. Without a promise nothing is counted and the result is 0.
  const Promise promise = JobQueueJobs::LevelController_ActivateNextBlock::Update(
      MyJobQueue, RANDOMGENS::Update_CheckPlayerPosition, *CurrentSiteTemplate, {}, true);
  return promise ? countQueued(*promise) : 0;
}

// Both counters run down by the same whole number of metres, so a block of 24.8 metres takes 24
// from each. Once `siteDistanceTimer` reaches 0, CheckChangeSiteTimer may act.
std::int32_t LevelController::countQueued(const BlockPromise& promise) {
  const auto metres = static_cast<std::int32_t>(promise.Distance());
  checkPlayerPosDistanceCounter -= metres;
  siteDistanceTimer -= static_cast<float>(metres);
  return metres;
}

// `distanceAdded` is the length of track that is already queued, such as a new starting block. It
// shortens the distance that is still to be generated.
void LevelController::ResetCheckPosDistanceCounter(float distanceAdded) {
  checkPlayerPosDistanceCounter = engine::toInt32(Gval::MinimumBlockGenerationDistance - distanceAdded);
  checkSiteChangeDistanceCounter = 0;
}

void LevelController::NewBlockQueued(const Promise& blockPromise, MovementDirection direction) {
  ActiveBlocks.push_back(blockPromise);
  lastBlockPromise = blockPromise;
  if (direction != MovementDirection::Forward) return;
  const BlockTemplate& block = *blockPromise->Template;
  // The site switches as soon as its entrance is queued, not when the player gets there, so that
  // the blocks chosen next already come from the target site.
  if (block.TransitionBlock && block.BlockType == BlockType::SiteEntrance)
    ChangeCurrentSiteTemplate(GetSiteTemplate(block.TargetSite));
  // A change of site takes the length of the blocks it removes off this counter again.
  speedUpDistanceCounter += static_cast<std::int32_t>(blockPromise->Distance());
}

LevelController::Promise LevelController::SpawnEnergyCheckpoint(SiteTemplate& siteTemplate) {
  // This is set before the test below, so it is nonzero even if the site has no checkpoint block.
  // CheckEnergyCheckpointMissed then tries again with the next site.
  checkpointSpawned = 2;
  if (siteTemplate.CheckpointBlockIndex < 0) return nullptr;
  const Promise promise = JobQueueJobs::QueueBlock(
      MyJobQueue, RANDOMGENS::Default, siteTemplate.TransitionBlocks->Blocks.at(siteTemplate.CheckpointBlockIndex));
  countQueued(*promise);
  return promise;
}

// Called at the end of a change of site that replaced the track, because a checkpoint that was
// already placed may have been among the removed blocks.
void LevelController::CheckEnergyCheckpointMissed() {
  if (checkpointSpawned != 0) SpawnEnergyCheckpoint(*CurrentSiteTemplate);
}

// --- length of the route

float LevelController::LastActiveBlockPosZ() const {
  // Walks from the far end and skips promises without a block object, blocks of the alternative
  // route and blocks that are not active. The result is 0 if nothing is left.
  for (const Promise& promise : engine::reversed(ActiveBlocks))
    if (const Block* const block = promise->Block.get();
        block && !block->AlternativeRoute && block->MyStatus == ObjectStatus::Active)
      return promise->EndZ();
  return 0;
}

// Unlike LastActiveBlockPosZ, this also counts promises whose block does not exist yet. Those with
// a `MyJunctionRoot` are skipped.
float LevelController::LastBlockPosZ() const {
  for (const Promise& promise : engine::reversed(ActiveBlocks))
    if (!promise->MyJunctionRoot) return promise->EndZ();
  return 0;
}

// In multiplayer the last character counts: with the player at 120 and the smallest position at
// 95, the result is 95.
float LevelController::slowestRunnerZ() const {
  return multiplayerController ? std::min(playerPosition().z, smallestCharacterPosZ) : playerPosition().z;
}

// An empty route counts as activated. `Activated()` is tested first, so `Block` is read only after
// it has returned true.
bool LevelController::AllBlocksActivated() const {
  return std::ranges::all_of(
      ActiveBlocks, [](const Promise& promise) { return promise->Activated() && !promise->Block->CombineOngoing; });
}

// --- the block under the player

engine::Ref<Block> LevelController::GetBlockFromPositionZ(float posZ, bool alternativeRoute) const {
  for (const Promise& promise : ActiveBlocks) {
    const Block* const block = promise->Block.get();
    if (!block || !block->object().activeInHierarchy()) continue;
    const float start = block->transform().position().z;
    // The main route also accepts a block of the alternative route if its promise has a
    // `MyJunction`. The alternative route accepts only its own blocks.
    const bool onRoute = alternativeRoute ? block->AlternativeRoute : !block->AlternativeRoute || promise->MyJunction;
    // The end is excluded, so a shared edge belongs to the later block: a block of 20 metres at z
    // 100 holds 119.9, but not 120.
    if (onRoute && start <= posZ && posZ < start + promise->Distance()) return block;
  }
  return {};
}

void LevelController::CheckCurrentBlockChanged() {
  const engine::Ref<Block> block = GetBlockFromPositionZ(playerPosition().z, false);
  // The current block is kept in a gap between blocks and while the player turns with a junction.
  if (block && block != currentBlock && !RotatingWithJunction) SetCurrentBlock(block);
}

void LevelController::SetCurrentBlock(engine::Ref<Block> block) {
  const Vector3 position = block->transform().position();
  if (currentBlock) {
    const BlockType left = currentBlock->MyBlockTemplate->BlockType;
    const bool changesHeight = left == BlockType::LowLaneEntrance || left == BlockType::HighLaneEntrance;
    // A block that leads to another height must leave `CurrentGroundY` at the height of the block
    // after it, give or take 0.01.
    if (changesHeight && std::abs(position.y - CurrentGroundY) > 0.01f) {
      Log::WriteError("CurrentGroundY does not match block position " + toText(CurrentGroundY) + " vs " +
                      toText(position.y) + " warping player back to start of block");
      const Vector3 start = currentBlock->transform().position();
      // The player goes back to the start of the old block but keeps the x position. The early
      // return leaves `currentBlock` unchanged, so that the entrance is run through again.
      MainCharacterController_->transform().setPosition({playerPosition().x, start.y, start.z});
      CurrentGroundY = start.y;
      MainCharacterController_->ActiveController->ForceStopAllMovement();
      return;
    }
    if (block->MyBlockTemplate->IdentifierName.find("FINISH") != std::string::npos) finishBlockPosition = position;
  }
  currentBlock = block;
  CurrentLaneCount = block->MyBlockTemplate->LaneCount;
  // Only 0 becomes 1. ExitingBlockBecauseOfTransition sets 2, and entering the block again must
  // not lower that.
  if (block->PlayerVisitedBlock == 0) block->PlayerVisitedBlock = 1;
}

static std::string describeBlock(const Block& block) {
  const engine::Vector3 position = block.transform().position();
  const auto number = [](float value) { return DataUtils::floatToString(value, 1); };
  return block.object().name() + " z" + number(position.z) + "->" +
         number(position.z + block.MyBlockPromise->Distance()) + " y" + number(position.y) +
         (block.MyBlockTemplate->TransitionBlock ? " tr" : "") + (block.AlternativeRoute ? " alt" : "");
}

std::string LevelController::GetCurrentBlockString() {
  const LevelController* const level = instance.get();
  if (!level || !level->MainCharacterController_) return {};
  const float z = level->playerPosition().z;
  const engine::Ref<Block> here = level->GetBlockFromPositionZ(z, level->RotatingWithJunction);
  if (!here) return {};
  // Takes the first block in route order that starts at or beyond the player and lies on the
  // player's route. The text names only the block under the player if there is none.
  for (const Promise& next : level->ActiveBlocks)
    if (next->Position.z >= z && next->Block && next->Block != here && level->isOnPlayersRoute(*next))
      return describeBlock(*here) + " " + describeBlock(*next->Block);
  return describeBlock(*here);
}

// The promise must already have its block object. GetCurrentBlockString tests for it before
// calling.
bool LevelController::isOnPlayersRoute(const BlockPromise& promise) const {
  return promise.Block->AlternativeRoute == RotatingWithJunction || promise.MyJunction;
}

// The curve reaches from the start of the block to the place of the next block as known now.
// Blocks queued later do not extend it.
void LevelController::SetTunnelCurve(engine::Ref<Block> block) {
  curveController->VCurve1Range = {engine::toInt32(block->transform().position().z), engine::toInt32(zPosForNextBlock)};
  curveController->VCurve1Strength = -10;
}

// --- leaving the track

void LevelController::CheckPlayerOutOfBounds(std::int32_t moved) {
  constexpr float toleratedMetres = 20;
  if (!MainCharacterController_ || MainCharacterController_->MyState != MainCharacterController::CharacterState::Alive)
    return;
  const Vector3 player = playerPosition();
  const engine::Ref<Block> block = GetBlockFromPositionZ(player.z, RotatingWithJunction);
  // Sums up the metres run outside the bounds over several calls. Minus infinity means that a move
  // back is already on its way.
  float& outside = PlayerOutsideOfBoundsDistance;
  const auto bringBack = [&](const std::string& why, bool resetLimit, bool changeSite) {
    // Adding metres to minus infinity changes nothing, so no limit can be exceeded again until the
    // queued move sets the value back to 0.
    outside = -infinity;
    Log::WriteError(why);
    PlayerOutsideOfBounds(block ? block->MyBlockTemplate->Site : CurrentSite(), resetLimit, changeSite);
  };

  if (player.z >= forcedTransitionBlockFarZ) {
    // One metre past the forced transition is enough here, whereas leaving the surface is
    // tolerated for 20 metres.
    if ((outside += static_cast<float>(moved)) >= 1)
      bringBack("Player past forcedTransitionBlockFarZ " + toText(forcedTransitionBlockFarZ) + " playerPos " +
                    toText(player) + " Warping backward to before " + toText(forcedTransitionBlockNearZ),
          false,
          false);
  } else if (block && !block->MyBlockTemplate->TransitionBlock && block->MyBlockPromise->MyJunction) {
    // The ground may lie up to 0.1 above the player or 10 below. At a player height of 2, surfaces
    // from -8 to 2.1 are in bounds. Being in bounds clears the metres summed so far, but keeps
    // minus infinity.
    const float surface = block->transform().position().y;
    if (surface <= player.y + 0.1f && surface >= player.y - 10)
      outside = std::min(outside, 0.0f);
    else if ((outside += static_cast<float>(moved)) > toleratedMetres)
      bringBack("Player out of bounds " + toText(player) + " Warping to ground", false, true);
  } else if (ActiveBlocks.empty() && outside != -infinity) {
    // There is no block to take the site from, so the track restarts in the current site. The test
    // for minus infinity keeps this from being requested again in the next call.
    bringBack("No active blocks", true, true);
  }
}

void LevelController::PlayerOutsideOfBounds(Site site, bool resetBlockGenerationLimit, bool changeSite) {
  // The change of site is queued before the move, so that the player is put on the new track.
  if (changeSite) ChangeSite(site, resetBlockGenerationLimit, /*endOfRoad=*/false, 0, {}, /*insertAfterCurrent=*/true);
  const auto MovePlayerBackToBounds = [this](JobQueue*) {
    // Makes CheckPlayerOutOfBounds count again after the pause set by minus infinity.
    PlayerOutsideOfBoundsDistance = 0;
    MainCharacterController_->MoveToSafeContinueSpot(20);
    return JobQueue::JobBase::UPDATE_STATUS::Done;
  };
  MyJobQueue.AddToQueue(MovePlayerBackToBounds);
}

// --- difficulty

BlockDifficulty LevelController::CurrentMaxBlockDifficulty() const {
  // The statistic is a plain number, so it is checked before the cast. A value outside the enum is
  // logged and read as None.
  const std::int32_t value = RuntimeStatisticsBase::Get(RUNTIMESTAT::CurrentBlockDifficulty);
  if (value >= 0 && value <= engine::toInt(BlockDifficulty::VeryHard)) return static_cast<BlockDifficulty>(value);
  Log::WriteError("RuntimeStatistics value out of bound for block difficulty");
  return BlockDifficulty::None;
}

void LevelController::TryIncreaseCurrentMaxBlockDifficultyByOneStep() {
  if (CurrentMaxBlockDifficulty() < BlockDifficulty::VeryHard)
    RuntimeStatisticsBase::Add(RUNTIMESTAT::CurrentBlockDifficulty, 1);
}

void LevelController::SetCurrentMaxBlockDifficulty(BlockDifficulty difficulty) {
  // A difficulty outside VeryEasy to VeryHard leaves the stored value as it is.
  if (difficulty >= BlockDifficulty::VeryEasy && difficulty <= BlockDifficulty::VeryHard)
    RuntimeStatisticsBase::Set(RUNTIMESTAT::CurrentBlockDifficulty, engine::toInt(difficulty));
}
