#pragma once

#include "engine/scene/Ref.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/util/collections/Array.hpp"

#include <cstdint>
#include <deque>
#include <memory>
#include <string>

class AsyncLoad;
enum class LaneObjectType : std::int16_t;
namespace engine {
class Transform;
}
namespace Quennet::Base {
class ObjectPool;
}

namespace JobQueueJobs {

// Loads the templates "01", "02" and so on of a folder, several at a time, until one is missing. `targetArray` must
// outlive the job.
class LoadIndexedTemplates : public JobQueue::JobBase {
public:
  using Templates = Array<engine::Ref<engine::Transform>>;

  // `folder` ends with a slash.
  LoadIndexedTemplates(std::int32_t countMaxQueue, std::string folder, Templates& targetArray)
      : countMaxQueue(countMaxQueue),
        folder(std::move(folder)),
        targetArray(targetArray) {}
  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  const std::int32_t countMaxQueue;
  const std::string folder;
  Templates& targetArray;
  std::deque<std::shared_ptr<AsyncLoad>> ListOngoingLoads;  // the last one loads the template with number `Index`
};

// Adds `count` pick-ups to the level's pool of their type, one in each step. Creates the pool if it is missing.
class CreateCollectablePool : public JobQueue::JobBase {
public:
  CreateCollectablePool(LaneObjectType collectableType,
      std::int32_t count,
      engine::Ref<engine::Transform> parent,
      std::uint8_t assetIndex,
      std::uint8_t type)
      : collectableType(collectableType),
        count(count),
        parent(parent),
        assetIndex(assetIndex),
        type(type) {}
  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  std::shared_ptr<Quennet::Base::ObjectPool> makePool() const;

  const LaneObjectType collectableType;
  const std::int32_t count;
  const engine::Ref<engine::Transform> parent;
  const std::uint8_t assetIndex;
  const std::uint8_t type;  // type of the items in the pool
  std::shared_ptr<Quennet::Base::ObjectPool> pool;
};

}  // namespace JobQueueJobs
