#pragma once

#include "game/framework/core/JobQueue.hpp"

#include <limits>
#include <memory>

class Block;
class BlockPromise;

namespace JobQueueJobs {

// Switches off the branches that the player has not taken, one block in each step. They stay in the route until they
// are released. After a turn, this job also makes the chosen branch the main route and lets the track continue.
class JunctionRotationDone : public JobQueue::JobBase {
public:
  // `blockPromise` is the junction at which the track has turned, or null if the player has gone straight on.
  explicit JunctionRotationDone(std::shared_ptr<BlockPromise> blockPromise);
  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  static void DisableBlock(Block& block);
  void tidyAfterTurn(BlockPromise& promise);
  static void tidyAfterPassing(BlockPromise& promise);
  void goOn() const;

  const std::shared_ptr<BlockPromise> blockPromise;
  const float playerPosZ;  // when the job was created
  // The range of the blocks that stay.
  float zMin = std::numeric_limits<float>::infinity();
  float zMax = -std::numeric_limits<float>::infinity();
};

}  // namespace JobQueueJobs
