#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/level/blocks/ObjectStatus.hpp"
#include "game/level/track/Lane.hpp"
#include "game/level/track/Site.hpp"

#include <cstdint>
#include <memory>
#include <vector>

class BlockPromise;
class CombineGroupList;
class JobQueue;
class LaneAsset;
class LaneObject;
struct BlockTemplate;
struct LaneObjectPlacement;
enum class LaneObjectType : std::int16_t;
namespace engine {
class Animator;
}

// One built section of the track. Jobs fill it while its object is still inactive.
class Block : public engine::Behaviour {
public:
  ~Block() override;

  ObjectStatus MyStatus = ObjectStatus::None;
  BlockTemplate* MyBlockTemplate = nullptr;
  std::shared_ptr<BlockPromise> MyBlockPromise;

  engine::Ref<engine::Transform> LaneHolder;
  engine::Ref<engine::Transform> TerrainHolder;
  engine::Ref<engine::Transform> PropsHolder;
  engine::Ref<engine::Transform> LaneObjectsHolder;  // its children are in the order of the placements
  engine::Ref<engine::Transform> LevelTriggersHolder;
  engine::Ref<engine::Transform> MyTransform;

  bool Combined = false;  // its meshes have been given to the combiner
  bool CombineOngoing = false;
  bool ContainsRandomizedObjects = false;
  bool AlternativeRoute = false;  // lies on the side route of a junction

  // One entry for each placement of the template; null for a pick-up or a missing template.
  std::vector<engine::Ref<LaneObject>> MyLaneObjects;
  std::vector<ObjectPool::ItemReference> ExtraCollectables;
  std::vector<engine::Asset<engine::AssetObject>> ExtraResources;  // assets that are released with the block
  std::vector<engine::Ref<LaneObject>> HidableCollectables;
  std::vector<engine::Ref<LaneAsset>> stuntAreas;
  // The objects that `UpdateManual` updates. Lane objects add themselves and their animators.
  std::vector<engine::Ref<LaneObject>> updateLaneObjects;
  std::vector<engine::Ref<engine::Animator>> updateAnimators;

  float LaneObjectPosMult = 1;  // -1 if the block is mirrored
  // 1: the player has been on the block; 2: the player has left it through a transition
  std::uint8_t PlayerVisitedBlock = 0;
  std::shared_ptr<CombineGroupList> meshCombineGroupList;
  static inline std::int32_t LaneObjectCounter = 0;  // numbers the parents of groups

  // --- building

  // Called right after the block is instantiated. Sets its status to `Ready`.
  void SetData(std::shared_ptr<BlockPromise> blockPromise);
  // Queues the jobs that build floors and terrain, props, lane objects and holes. The caller then raises the statistic
  // `BlockZiplineIndex` by one, because its value keeps the zipline indexes of different blocks apart.
  static void SetupWithTemplate(JobQueue& jobQueue,
      std::uint8_t RandomIndex,
      bool insertAfterCurrent,
      const std::shared_ptr<BlockPromise>& blockPromise,
      bool forEditing,
      Site nextSite);
  // Makes the random draw that belongs to a random lane, and places a child within its group.
  void SetupLaneObject(engine::Ref<engine::Transform> objTrans,
      const LaneObjectPlacement& laneObject,
      std::uint8_t randomGenIndex,
      float speed,
      bool groupChild,
      std::int32_t groupChildIndex);
  // Returns `meshCombineGroupList`, which the first call creates.
  const std::shared_ptr<CombineGroupList>& CombineRequest();
  // Called when the combine request is done. Keeps the merged meshes in `ExtraResources` and clears `CombineOngoing`.
  void KeepCombinedMeshes();

  // These two convert an authored position or rotation to this block, which may be mirrored.
  engine::Vector3 ModifyLaneobjectPosition(const engine::Vector3& pos) const {
    return {pos.x * LaneObjectPosMult, pos.y, pos.z};
  }
  engine::Vector3 ModifyLaneobjectRotationEuler(const engine::Vector3& rot) const {
    return {rot.x, rot.y * LaneObjectPosMult, rot.z};
  }
  static LANE GetLaneWithLaneIndex(std::int32_t laneCount, std::int32_t laneIndex) {
    return static_cast<LANE>(laneIndex - laneCount / 2);
  }
  static engine::Vector3 PositionLaneObjectChild(float ParentZBounds,
      float ChildrenZBounds,
      std::int32_t groupChildIndex,
      float ChildObjectExtraOffset,
      std::int32_t add);

  // --- in the run

  void UpdateManual(float deltaTime);
  // Called when the block's side route has become the main route.
  void SetAsDefaultRoute();
  // Updates the pools after the track has turned, for those objects of this block that come from pools.
  void FixAllItemPositionsInPool();
  void RotateCollectables();
  // Switches the object that a terrain template keeps for this piece and lane. `removeObstacle` switches it on.
  void SetTerrainObstacle(std::int32_t pieceIndex, LANE lane, bool removeObstacle);
  // Returns the level's pool for `type`. Logs a type without a pool.
  static ObjectPool* GetObjectPool(LaneObjectType type);

  void onDestroy() override;

  FIELDS(LaneHolder, TerrainHolder, PropsHolder, LaneObjectsHolder, LevelTriggersHolder)

private:
  void leavePromise();
};
