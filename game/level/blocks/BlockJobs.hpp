#pragma once

#include "game/framework/core/JobQueue.hpp"

#include <memory>

class BlockPromise;

// The jobs that fill a block, one small step in each call. They skip a missing template and end when their block has
// been destroyed. With batching on, and without `forEditing`, a part that needs no object of its own is only added to
// the block's request to the mesh combiner.
namespace JobQueueJobs {

bool batchingIsOn();

// Builds the floors, then the terrain.
JobQueue::Job BuildLanes(std::shared_ptr<BlockPromise> blockPromise, bool forEditing);
JobQueue::Job InstantiateProps(std::shared_ptr<BlockPromise> blockPromise, bool forEditing);
// Queues further jobs for the children of groups. Unless `forEditing`, pick-ups are not created but offered to the
// `CollectableManager`.
JobQueue::Job InstantiateLaneObjects(std::shared_ptr<BlockPromise> blockPromise, bool forEditing);
// Creates the triggers of the holes.
JobQueue::Job InstantiateLevelTriggers(std::shared_ptr<BlockPromise> blockPromise);

}  // namespace JobQueueJobs
