#pragma once

#include "game/framework/core/JobQueue.hpp"
#include "game/level/objects/MovementDirection.hpp"

#include <memory>

class Block;
class BlockPromise;
namespace engine {
class Transform;
}

// The first and the last job of a block. The jobs that fill the block run between them.
namespace JobQueueJobs {

// Creates the empty, inactive block of a promise. Every second block of one template is mirrored, if the template
// allows it.
class LevelController_InstantiateBlock : public JobQueue::JobBase {
public:
  LevelController_InstantiateBlock(std::shared_ptr<BlockPromise> blockPromise, bool alternativeRoute)
      : blockPromise(std::move(blockPromise)),
        AlternativeRoute(alternativeRoute) {}
  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  const std::shared_ptr<BlockPromise> blockPromise;
  const bool AlternativeRoute;
};

// Shows a filled block, waits until its meshes are combined, and activates its objects.
class LevelController_ActivateBlock : public JobQueue::JobBase {
public:
  LevelController_ActivateBlock(std::shared_ptr<BlockPromise> blockPromise, MovementDirection direction)
      : blockPromise(std::move(blockPromise)),
        direction(direction) {}
  UPDATE_STATUS Update(JobQueue* queue) override;

  // Places the block at the end of the route in `direction`, and extends that route by the block's length.
  static void PositionBlock(BlockPromise& blockPromise, MovementDirection direction);

private:
  enum Step : std::uint8_t { Show, Combine, Finish };
  UPDATE_STATUS show(Block& block);
  void randomizeObjects(Block& block) const;
  void randomizeAndSetTransformLanePosition(engine::Transform& transform, std::uint8_t objectWidth) const;
  void finish(Block& block, JobQueue& queue) const;

  const std::shared_ptr<BlockPromise> blockPromise;
  const MovementDirection direction;
};

}  // namespace JobQueueJobs
