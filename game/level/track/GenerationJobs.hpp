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

// The life of a block: it is chosen, placed and added to the level's route at once. Jobs then instantiate, fill and
// activate it, and another job releases it behind the runners. All of them use the random stream `RandomIndex`.
namespace JobQueueJobs {

// Where blocks are added: on the main route, or on a branch of a junction.
struct Road {
  MovementDirection direction = MovementDirection::Forward;
  std::shared_ptr<BlockPromise> junctionRoot;
};

// Places a new block at the end of the road and queues all its jobs.
std::shared_ptr<BlockPromise> QueueBlock(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    BlockTemplate& blockTemplate,
    const Road& road = {},
    bool insertAfterCurrent = false);
// Does the same for an existing promise.
void QueuePromise(JobQueue& jobQueue,
    std::uint8_t RandomIndex,
    const std::shared_ptr<BlockPromise>& promise,
    MovementDirection direction,
    bool insertAfterCurrent = false);

// Calls `queueNext` until the track is longer than the visible distance, and returns `metres` plus the lengths of the
// new blocks. Stops after `mostTries` calls and logs `complaint`.
float QueueBlocksOutOfSight(float metres,
    int mostTries,
    const std::function<std::shared_ptr<BlockPromise>()>& queueNext,
    std::string_view complaint = "activating too many blocks");

// Queues the next block of a site. Returns null if the site has no block, and also if the block is a transition; the
// transition is built only if `allowTransitionBlock` is true.
struct LevelController_ActivateNextBlock {
  static std::shared_ptr<BlockPromise> Update(JobQueue& jobQueue,
      std::uint8_t RandomIndex,
      SiteTemplate& siteTemplate,
      const Road& road,
      bool allowTransitionBlock);
};

// Queues a starting block of the site. Logs an error and returns null if the site has none.
struct LoadAndActivateStartingBlock {
  static std::shared_ptr<BlockPromise> Update(JobQueue& jobQueue,
      std::uint8_t RandomIndex,
      SiteTemplate& siteTemplate,
      std::int32_t startingBlockIndex,
      const Road& road = {},
      bool insertAfterCurrent = false,
      std::uint8_t criticalOrder = 0);
};

// Queues the jobs that fill the block of a promise and, unless `onlyLoad`, the job that activates it.
struct LevelController_LoadAndActivateBlock {
  static void Update(JobQueue& jobQueue,
      std::uint8_t RandomIndex,
      bool insertAfterCurrent,
      const std::shared_ptr<BlockPromise>& blockPromise,
      bool onlyLoad,
      Site nextSite,
      MovementDirection direction);
};

// Destroys the oldest blocks, one in each step, while every runner is well past them.
class LevelController_CheckActivesForPooling : public JobQueue::JobBase {
public:
  LevelController_CheckActivesForPooling(bool forcePoolEverything, bool expectNotActivatedBlocks)
      : ForcePoolEverything(forcePoolEverything),
        ExpectNotActivatedBlocks(expectNotActivatedBlocks) {}
  // Sets `State` to 0 at the end. The job may then be queued again.
  UPDATE_STATUS Update(JobQueue* queue) override;
  static bool CouldPoolFirst();

  static constexpr float minDistanceBackwards = 50;

private:
  bool releaseFirst() const;

  const bool ForcePoolEverything;
  const bool ExpectNotActivatedBlocks;
};

// Removes the promise at `index` from the route and destroys its block.
void RemoveFromRoute(std::size_t index);

}  // namespace JobQueueJobs
