#pragma once

#include "game/framework/core/JobQueue.hpp"
#include "game/level/objects/MovementDirection.hpp"
#include "game/level/track/Site.hpp"

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>

class BlockPromise;
class SiteTemplate;
struct BlockTemplate;

// The life of a block. It is chosen, placed and added to the level's route at once; jobs then instantiate, build and
// activate it, and one more releases it behind the runners. All of them draw from the stream `RandomIndex`.
namespace JobQueueJobs {

// Where blocks are added: straight on, or on a branch of a junction.
struct Road {
  MovementDirection direction = MovementDirection::Forward;
  std::shared_ptr<BlockPromise> junctionRoot;
};

// Places this block at the end of the road and queues all its jobs.
std::shared_ptr<BlockPromise> QueueBlock(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    BlockTemplate& blockTemplate,
    const Road& road = {},
    bool insertAfterCurrent = false);
// The same for a promise that is made already.
void QueuePromise(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    const std::shared_ptr<BlockPromise>& promise,
    MovementDirection direction,
    bool insertAfterCurrent = false);

// Adds to `metres` the blocks that `queueNext` gives until the track reaches out of sight, and returns the sum. The
// last of `mostTries` logs the complaint.
float QueueBlocksOutOfSight(float metres,
    int mostTries,
    const std::function<std::shared_ptr<BlockPromise>()>& queueNext,
    std::string_view complaint = "activating too many blocks");

// The next block of a site. None when it has none, and when that is a transition, which is laid out if it is allowed.
struct LevelController_ActivateNextBlock {
  static std::shared_ptr<BlockPromise> Update(JobQueue& jobQueue,
      std::uint8_t RandomIndex,
      SiteTemplate& siteTemplate,
      const Road& road,
      bool allowTransitionBlock);
};

// None for a site without a starting block, which is logged.
struct LoadAndActivateStartingBlock {
  static std::shared_ptr<BlockPromise> Update(JobQueue& jobQueue,
      std::uint8_t RandomIndex,
      SiteTemplate& siteTemplate,
      std::int32_t startingBlockIndex,
      const Road& road = {},
      bool insertAfterCurrent = false,
      std::uint8_t criticalOrder = 0);
};

// Queues the jobs that fill the block of a promise and, unless `onlyLoad`, its activation.
struct LevelController_LoadAndActivateBlock {
  static void Update(JobQueue& jobQueue,
      std::uint8_t RandomIndex,
      bool insertAfterCurrent,
      const std::shared_ptr<BlockPromise>& blockPromise,
      bool onlyLoad,
      Site nextSite,
      MovementDirection direction);
};

// Destroys the oldest blocks, one a step, as long as every runner is well past them.
class LevelController_CheckActivesForPooling : public JobQueue::JobBase {
public:
  LevelController_CheckActivesForPooling(bool forcePoolEverything, bool expectNotActivatedBlocks)
      : ForcePoolEverything(forcePoolEverything),
        ExpectNotActivatedBlocks(expectNotActivatedBlocks) {}
  // Ends with State 0, and may then be queued again.
  UPDATE_STATUS Update(JobQueue* queue) override;
  static bool CouldPoolFirst();

  static constexpr float minDistanceBackwards = 50;

private:
  bool releaseFirst() const;

  const bool ForcePoolEverything;
  const bool ExpectNotActivatedBlocks;
};

// Takes the promise at this place out of the route, and destroys its block.
void RemoveFromRoute(std::size_t index);

}  // namespace JobQueueJobs
