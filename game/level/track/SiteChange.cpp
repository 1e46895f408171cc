// Decides when the site changes, and replaces the track ahead if it has to change at once.

#include "engine/base/Reversed.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/track/GenerationJobs.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/level/track/Transitions.hpp"
#include "game/runner/paths/PathSliceBuilder.hpp"
#include "game/util/text/ValueText.hpp"

namespace JobQueueJobs {
namespace {

// Removes the blocks of other sites, one in each step, beginning with the last one. Then lets the track continue in the
// new site.
class LevelController_ChangeSite : public JobQueue::JobBase {
public:
  Site newSite{};
  // Lifts the hold on block generation. It also asks for a starting block, unless the new site
  // uses predefined blocks.
  bool resetBlockGenerationLimit = false;
  bool trackStays = false;  // the track already leads to the new site
  bool insertAfterCurrent = false;
  UsingPredefinedBlocks usingPredefinedBlocks{};
  // A drop of more than 0.1 sets `forceInstantiateLanePieces` when the track restarts.
  float heightChange = 0;

  // The first call looks up the last transition, the following ones handle one block each, and the
  // last one restarts the track. If `trackStays` is set, one call is enough: it only adapts the
  // path height and ends the job.
  UPDATE_STATUS Update(JobQueue* queue) override {
    LevelController& level = *LevelController::instance;
    if (State == Begin && !trackStays) {
      lastTransitionBlock = findLastTransition(level);
      // With an empty route this is -1, so the next call goes straight to the final step.
      Index = static_cast<std::int16_t>(std::ssize(level.ActiveBlocks) - 1);
      State = Remove;
      return UPDATE_STATUS::CallAgain;
    }
    // The oldest block is never removed.
    if (State == Remove && Index > 0) {
      // Going from the back to the front means that removing an entry does not shift those still
      // to be visited.
      removeIfForeign(level, static_cast<std::size_t>(Index--));
      return UPDATE_STATUS::CallAgain;
    }
    if (State == Remove) {
      // NewBlockQueued had added the length of these blocks when they were queued.
      level.speedUpDistanceCounter -= static_cast<std::int32_t>(distanceDestroyed);
      // The template changes only now, after the old blocks are gone and before restartTrack takes
      // the new starting block from it.
      level.ChangeCurrentSiteTemplate(LevelController::GetSiteTemplate(newSite));
    }
    const bool goesOn = !trackStays && !level.RunEnding;
    if (goesOn) restartTrack(level, *queue);
    // Needed even if the track stays, because the new site may lie at another height.
    PathSliceBuilder::Instance->ResetToNewYHeight(level.CurrentGroundY);
    if (goesOn) level.ResetPowerUpLimits();
    if (!trackStays) level.CheckEnergyCheckpointMissed();
    // Balances the increment in ChangeSite, so the count stays above 0 as long as a change is
    // queued or running.
    --level.ChangeSiteOngoingCount;
    return UPDATE_STATUS::Done;
  }

private:
  enum Step : std::uint8_t { Begin, Remove };

  // Searches from the far end for the nearest transition at or behind the player. A block flagged
  // as end of road counts even without its object, any other only once the object exists. The
  // result is null if no transition has been reached.
  static std::shared_ptr<BlockPromise> findLastTransition(const LevelController& level) {
    const float z = level.playerPosition().z;
    for (const auto& promise : engine::reversed(level.ActiveBlocks))
      if (promise->Position.z <= z &&
          (promise->Template->GetFlag(BlockFlags::EndOfRoad) || (promise->Block && promise->Template->TransitionBlock)))
        return promise;
    return nullptr;
  }

  void removeIfForeign(const LevelController& level, std::size_t index) {
    BlockPromise& promise = *level.ActiveBlocks.at(index);
    if (!promise.Block) {
      Log::WriteError("Block not activated yet? " + toText(promise.Position));
      promise.Position = {100, 100, 0};
      return;
    }
    // Blocks that already belong to the new site stay, and so does the transition on which the
    // player may still be.
    if (promise.Template->Site == newSite || &promise == lastTransitionBlock.get()) return;
    // Bots may still need this block. It is released when the last of them has passed it.
    if (level.multiplayerController && promise.Position.z <= level.playerPosition().z) return;
    const bool ahead = !lastTransitionBlock || promise.Position.z > lastTransitionBlock->Position.z;
    // Only main route blocks beyond the last transition count towards the distance that Update
    // takes back. The length is read before RemoveFromRoute, which may release the promise.
    if (ahead && !promise.Block->AlternativeRoute) distanceDestroyed += promise.Distance();
    RemoveFromRoute(index);
  }

  void restartTrack(LevelController& level, JobQueue& queue) const {
    // The new track joins the last block that is left. With an empty route the old position
    // remains in use.
    if (!level.ActiveBlocks.empty()) level.zPosForNextBlock = level.ActiveBlocks.back()->EndZ();
    level.zPosFarActivated = level.LastActiveBlockPosZ();
    // Has to be set before the starting block is loaded, so that the block is placed at the height
    // of the player's ground.
    level.BlockGenYPosition = level.CurrentGroundY;
    float added = 0;
    if (resetBlockGenerationLimit && usingPredefinedBlocks != UsingPredefinedBlocks::Yes)
      if (const auto start = LoadAndActivateStartingBlock::Update(
              queue, RandomIndex, *level.CurrentSiteTemplate, 0, {}, insertAfterCurrent))
        added = start->Distance();
    // Both distances are shortened by the starting block, which is already part of the new track.
    // Without one, `added` is 0 and they begin at full length.
    level.ResetCheckPosDistanceCounter(added);
    level.SetSiteDistanceTimer(newSite, added);
    // Minus infinity lies behind any position, so generation is no longer held back.
    if (resetBlockGenerationLimit) level.BlockGenerationOnHoldUntil = -LevelController::infinity;
    if (heightChange < -0.1f) level.forceInstantiateLanePieces = 2;
  }

  std::shared_ptr<BlockPromise> lastTransitionBlock;  // the last transition block that the player has reached
  float distanceDestroyed = 0;
};

}  // namespace
}  // namespace JobQueueJobs

// The rows begin with the first real site, so the site with value 6 has row 5. Site::None has no
// row and must not be passed.
static const GeneralConfigsAsset::SiteValues::SiteValue& siteValueOf(Site site) {
  return ResLoad::instance->GeneralConfigs->siteValues.sites.at(engine::toInt(site) - 1);
}

// Unlike the configuration rows, the templates are indexed by the site value itself, with slot 0
// for Site::None.
engine::Asset<SiteTemplate> LevelController::GetSiteTemplate(Site site) {
  return ResLoad::instance->SiteTemplates.at(engine::toInt(site));
}

Site LevelController::CurrentSite() const { return CurrentSiteTemplate ? CurrentSiteTemplate->site : Site::None; }

// Site::None stands for the current site here.
UsingPredefinedBlocks LevelController::UsingPredefinedBlocks(Site site) const {
  return (site == Site::None ? CurrentSiteTemplate : GetSiteTemplate(site))->predefinedBlocksUsed;
}

// An early try splits the distance in two. With a distance of 1000 and a quick distance of 300,
// the timer starts at 300 and 700 are put on hold. A starting block of 40 metres lowers the timer
// to 260.
void LevelController::SetSiteDistanceTimer(Site site, float distanceUsed) {
  const auto& value = siteValueOf(site);
  const bool early = value.tryQuickOptionalSiteChangeFirst;
  if (early) siteDistanceTimerOnHold = static_cast<float>(value.distance - value.quickChangeDistance);
  siteDistanceTimer = static_cast<float>(early ? value.quickChangeDistance : value.distance) - distanceUsed;
}

void LevelController::CheckChangeSiteTimer() {
  if (WaitingToEnterJunctionNoActiveCheck() || siteDistanceTimer > 0) return;
  const bool early = siteDistanceTimerOnHold > 0;
  // Moves the held part into the timer and empties the hold, so that the next expiry is the full
  // one. A timer at -5 with 700 on hold goes on from 695, which keeps the overshoot counted.
  if (early) siteDistanceTimer += std::exchange(siteDistanceTimerOnHold, 0);
  JobQueueJobs::LevelController_CheckChangeSite::Update(MyJobQueue, RANDOMGENS::Update_CheckChangeSite, !early);
}

bool LevelController::AlwaysTryOptionalSiteChangeFirst(Site site) {
  return ResLoad::instance->GeneralConfigs->CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::NoRandomizeTransitionOrder) &&
         siteValueOf(site).tryQuickOptionalSiteChangeFirst;
}

JobQueue::Job LevelController::ChangeSite(Site newSite,
    bool resetBlockGenerationLimit,
    bool endOfRoad,
    float heightChange,
    engine::Ref<Block> block,
    bool insertAfterCurrent) {
  // The fog changes at once, while the track waits for its turn in the queue.
  ChangeFogSiteTemplate(GetSiteTemplate(newSite), newSite);
  const auto job = std::make_shared<JobQueueJobs::LevelController_ChangeSite>();
  job->newSite = newSite;
  job->resetBlockGenerationLimit = resetBlockGenerationLimit;
  // At the end of a road the next blocks already belong to the new site. A teleport is the
  // exception: its track is replaced.
  job->trackStays = endOfRoad && !(block && block->MyBlockTemplate->BlockType == BlockType::TeleportTransition);
  job->insertAfterCurrent = insertAfterCurrent;
  job->usingPredefinedBlocks = UsingPredefinedBlocks(newSite);
  job->heightChange = heightChange;
  job->RandomIndex = RANDOMGENS::BasicRunnerController;
  ++ChangeSiteOngoingCount;
  MyJobQueue.AddToQueue(job);
  ExitingBlockBecauseOfTransition(block);
  return job;
}

void LevelController::ChangeCurrentSiteTemplate(const engine::Asset<SiteTemplate>& siteTemplate) {
  // Clears the accumulated transition weights of the old and the new site, so that earlier draws
  // do not affect the next choice. Nothing is cleared if the site stays the same.
  if (AlwaysTryOptionalSiteChangeFirst(siteTemplate->site) && siteTemplate != CurrentSiteTemplate)
    for (SiteTemplate* const site : {siteTemplate.get(), CurrentSiteTemplate.get()})
      if (site)
        site->WeightOptionalTransition().WeightAccumulated = site->WeightForcedTransition().WeightAccumulated = 0;
  CurrentSiteTemplate = siteTemplate;
}

void LevelController::ExitingBlockBecauseOfTransition(engine::Ref<Block> block) {
  if (block) {
    // SetCurrentBlock comes first because it marks a new block as entered with 1, which the next
    // line raises to 2.
    if (block != currentBlock) SetCurrentBlock(block);
    block->PlayerVisitedBlock = 2;
  }
  clearForcedTransition();
}
