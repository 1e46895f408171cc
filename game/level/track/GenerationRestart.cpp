// The hero's landing: removes the whole track and starts the site that the player sees from the beginning.

#include "game/level/LevelController.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/objects/PowerupSpawnGroup.hpp"
#include "game/level/track/GenerationJobs.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/runner/paths/PathSliceBuilder.hpp"

#include <limits>

namespace JobQueueJobs {
namespace {

// The starting height is counted in layers and converted to world units here. The first block and
// the paths both take their height from this function, so SiteTemplateForFog must not be null in
// either step.
float fogSiteHeight(const LevelController& level) {
  return level.SiteTemplateForFog->startingHeight * LevelController::LayerHeight;
}

// Runs after the jobs of the new blocks.
class RestartLevelGenerationDone : public JobQueue::JobBase {
public:
  UPDATE_STATUS Update(JobQueue*) override {
    LevelController& level = *LevelController::instance;
    PathSliceBuilder& paths = *PathSliceBuilder::Instance;
    // The paths get their new height and z before they are enabled. The level's done flag is set
    // last, so code that waits for it finds the paths ready.
    paths.ResetToNewYHeightAndZPos(fogSiteHeight(level), 0);
    paths.setEnabled(true);
    paths.DelaySeconds = LevelController::infinity;
    paths.FollowTargetZOverride = followTargetZOverride;
    level.CheckEnablePathSliceBuilder();
    level.RestartLevelGenerationDone = true;
    return UPDATE_STATUS::Done;
  }

private:
  static constexpr float followTargetZOverride = 0;  // z at which the player will land
};

// Works in two steps: Clear empties the track, and Build fills it once generation is no longer
// paused. Each step runs in its own job, so jobs queued in between get their turn.
class RestartLevelGeneration : public JobQueue::JobBase {
public:
  enum Step : std::uint8_t { Clear, Build };
  RestartLevelGeneration(Step step, std::uint8_t stream) {
    State = step;
    RandomIndex = stream;
  }

  UPDATE_STATUS Update(JobQueue* queue) override {
    // While this job waits, it lets the jobs behind it run once a second.
    constexpr std::int16_t framesToWait = 60;
    LevelController& level = *LevelController::instance;
    if (State == Clear) {
      // After clearing, control goes on to the end of the method, where the Build job is queued
      // behind the release job.
      clear(level, *queue);
    } else if (!level.LevelGenerationPausedState1) {
      build(level, *queue);
      return UPDATE_STATUS::Done;
    } else if (Index++ <= framesToWait) {
      // Counting from 0, the test holds for 0 to 60, which gives 61 yields. Then a new Build job
      // with its own count takes over at the back of the queue.
      return UPDATE_STATUS::YieldFrame;
    }
    queue->AddToQueue(std::make_shared<RestartLevelGeneration>(Build, RandomIndex));
    return UPDATE_STATUS::Done;
  }

private:
  void clear(LevelController& level, JobQueue& queue) const {
    // The new track starts just behind z 0, where the player will land.
    level.zPosForNextBlock = level.zPosFarActivated = -5;
    level.clearForcedTransition();
    level.BlockGenYPosition = fogSiteHeight(level);
    // The build step reads its blocks from the current site, so the site must change before that
    // step runs.
    level.ChangeCurrentSiteTemplate(level.SiteTemplateForFog);
    // The release is forced because the runners may still be close to the old blocks. A block that
    // is not activated is reported as an error.
    const auto release = std::make_shared<LevelController_CheckActivesForPooling>(true, false);
    release->RandomIndex = RandomIndex;
    queue.AddToQueue(release);
    level.PowerupSpawnLimits.fill({100, 0});
    // This follows the fill, which would overwrite it. A random value of 0 gives 800, 0.5 gives
    // 1000 and 1 gives 1200.
    level.PowerupSpawnLimits[engine::toInt(POWERUPSPAWNGROUP::CannonCollectable)].LimitWorldPosZ =
        (2 * LevelController::RandomFloat(RandomIndex) - 1) * 200 + 1000;
  }

  void build(LevelController& level, JobQueue& queue) const {
    constexpr int mostBlocks = 22;
    const auto start = LoadAndActivateStartingBlock::Update(queue, RandomIndex, *level.CurrentSiteTemplate, 0);
    // Minus infinity lifts any hold, such as the endless one set on entering a junction.
    level.BlockGenerationOnHoldUntil = -LevelController::infinity;
    const auto next = [&] {
      return LevelController_ActivateNextBlock::Update(queue, RandomIndex, *level.CurrentSiteTemplate, {}, true);
    };
    // A missing starting block counts as length 0. The starting block is not one of the 22 tries.
    const float added = QueueBlocksOutOfSight(start ? start->Distance() : 0, mostBlocks, next, "block spawning failed");
    level.ResetCheckPosDistanceCounter(added);
    level.SetSiteDistanceTimer(level.CurrentSite(), added);
    level.SiteTemplateForFog = level.NextSiteTemplateForFog = level.CurrentSiteTemplate;
    level.SiteCustomColorEffect = 1;
    const auto done = std::make_shared<RestartLevelGenerationDone>();
    done->RandomIndex = RandomIndex;
    // Queued last, so that the new blocks are ready before the paths are switched on.
    queue.AddToQueue(done);
  }
};

class SuperHeroLanding : public JobQueue::JobBase {
public:
  UPDATE_STATUS Update(JobQueue* queue) override {
    queue->AddToQueue(std::make_shared<RestartLevelGeneration>(
        RestartLevelGeneration::Clear, LevelController::RANDOMGENS::Update_CheckPlayerPosition));
    LevelController::instance->RestartLevelGenerationDone = false;
    return UPDATE_STATUS::Done;
  }
};

}  // namespace
}  // namespace JobQueueJobs

// Pauses generation and returns the queued job. The jobs started from here do not clear the pause
// themselves, and Build waits until it is off.
JobQueue::Job LevelController::StartSuperHeroLanding() {
  LevelGenerationPausedState1 = true;
  const auto job = std::make_shared<JobQueueJobs::SuperHeroLanding>();
  job->RandomIndex = RANDOMGENS::BasicRunnerController;
  MyJobQueue.AddToQueue(job);
  return job;
}

void LevelController::ResetPowerUpLimits() { PowerupSpawnLimits.fill({-infinity, playerPosition().z}); }
