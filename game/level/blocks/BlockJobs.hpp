#pragma once

#include "game/framework/core/JobQueue.hpp"

#include <memory>

class BlockPromise;

// The jobs that fill a block, one small thing a call. A template that is missing never stops them, and they end when
// their block is gone. With batching on, and not `forEditing`, what needs no object of its own only goes into the
// block's request to the mesh combiner.
namespace JobQueueJobs {

bool batchingIsOn();

// Floors, then terrain.
JobQueue::Job BuildLanes(std::shared_ptr<BlockPromise> blockPromise, bool forEditing);
JobQueue::Job InstantiateProps(std::shared_ptr<BlockPromise> blockPromise, bool forEditing);
// The children of groups follow in jobs of their own. Unless `forEditing`, pick-ups are only offered to their manager.
JobQueue::Job InstantiateLaneObjects(std::shared_ptr<BlockPromise> blockPromise, bool forEditing);
// The holes.
JobQueue::Job InstantiateLevelTriggers(std::shared_ptr<BlockPromise> blockPromise);

}  // namespace JobQueueJobs
