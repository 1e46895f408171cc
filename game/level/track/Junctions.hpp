#pragma once

#include "game/framework/core/JobQueue.hpp"

#include <limits>
#include <memory>

class Block;
class BlockPromise;

namespace JobQueueJobs {

// Switches off the ways that the player has not taken, one block a step; they stay in the route until they are
// released. After a turn it also makes the branch the road and lets the track go on.
class JunctionRotationDone : public JobQueue::JobBase {
public:
  // The junction at which the track has turned; none when the player has gone straight on.
  explicit JunctionRotationDone(std::shared_ptr<BlockPromise> blockPromise);
  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  static void DisableBlock(Block& block);
  void tidyAfterTurn(BlockPromise& promise);
  static void tidyAfterPassing(BlockPromise& promise);
  void goOn() const;

  const std::shared_ptr<BlockPromise> blockPromise;
  const float playerPosZ;  // when it was made
  // Of the blocks that stay.
  float zMin = std::numeric_limits<float>::infinity();
  float zMax = -std::numeric_limits<float>::infinity();
};

}  // namespace JobQueueJobs
