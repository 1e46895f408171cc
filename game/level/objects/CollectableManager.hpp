#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/level/objects/LaneObjectType.hpp"

#include <memory>
#include <vector>

class JobQueue;

// Places the pick-ups. Blocks only offer positions; this class chooses among them, so that there are a few pick-ups of
// each type at a time, well ahead of the player and apart from each other. The first instance survives a change of
// scene; later ones destroy themselves.
class CollectableManager : public engine::Behaviour {
public:
  static inline engine::Ref<CollectableManager> instance;

  struct CollectablePool {
    LaneObjectType type{};
    std::vector<engine::Vector3> positions;  // offered and not used yet
    std::shared_ptr<ObjectPool> pool;        // null if the tuning asset does not list the type
    std::int32_t maxCount = 0;
    float minDistance = 0;
  };
  std::vector<CollectablePool> collectablePools;

  // Creates the missing pools, which jobs in `jobQueue` fill. Removes the types that already have a pool from `types`.
  void InitPools(std::vector<LaneObjectType>& types, JobQueue& jobQueue);
  // Offers a world position. Ignored if the type has no pool.
  void AddCollectable(const engine::Vector3& pos, LaneObjectType type);
  // Returns the pick-ups that the player has passed to their pools, and places new ones.
  void GenerateCollectables();
  void DestroyCollectables();

  void onStart() override;
};
