#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/level/objects/LaneObjectType.hpp"

#include <memory>
#include <vector>

class JobQueue;

// Blocks only offer places for pick-ups; this one chooses among them, so that a few of each type are out at a time,
// well ahead of the player and apart from each other. The first one outlives its scene; later ones go.
class CollectableManager : public engine::Behaviour {
public:
  static inline engine::Ref<CollectableManager> instance;

  struct CollectablePool {
    LaneObjectType type{};
    std::vector<engine::Vector3> positions;  // offered and still free
    std::shared_ptr<ObjectPool> pool;        // none for a type that the tuning asset lacks
    std::int32_t maxCount = 0;
    float minDistance = 0;
  };
  std::vector<CollectablePool> collectablePools;

  // Makes the pools that are missing, filled by jobs in `jobQueue`; only their types stay in the list.
  void InitPools(std::vector<LaneObjectType>& types, JobQueue& jobQueue);
  // Offers a place in the world; ignored for a type without a pool.
  void AddCollectable(const engine::Vector3& pos, LaneObjectType type);
  // Takes back those that the player has passed, and puts out new ones.
  void GenerateCollectables();
  void DestroyCollectables();

  void onStart() override;
};
