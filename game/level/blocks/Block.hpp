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

// One built stretch of the track. It is filled by jobs while its object is still inactive.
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

  bool Combined = false;  // its meshes were handed to the combiner
  bool CombineOngoing = false;
  bool ContainsRandomizedObjects = false;
  bool AlternativeRoute = false;  // it lies on the side route of a junction

  // One for each placement of its template; none for a pick-up or a missing template.
  std::vector<engine::Ref<LaneObject>> MyLaneObjects;
  std::vector<ObjectPool::ItemReference> ExtraCollectables;
  std::vector<engine::Asset<engine::AssetObject>> ExtraResources;  // they go with the block
  std::vector<engine::Ref<LaneObject>> HidableCollectables;
  std::vector<engine::Ref<LaneAsset>> stuntAreas;
  // What UpdateManual steps; lane objects add themselves and their animators.
  std::vector<engine::Ref<LaneObject>> updateLaneObjects;
  std::vector<engine::Ref<engine::Animator>> updateAnimators;

  float LaneObjectPosMult = 1;          // -1: mirrored
  std::uint8_t PlayerVisitedBlock = 0;  // 1: the player has been on it; 2: and has left it through a transition
  std::shared_ptr<CombineGroupList> meshCombineGroupList;
  static inline std::int32_t LaneObjectCounter = 0;  // numbers the parents of groups

  // --- building

  // Right after it is instantiated: it becomes Ready.
  void SetData(std::shared_ptr<BlockPromise> blockPromise);
  // Queues the jobs that build floors and terrain, props, lane objects and holes. The caller then raises the statistic
  // BlockZiplineIndex by one: that value sets the ropes of this block apart.
  static void SetupWithTemplate(JobQueue& jobQueue,
      std::uint8_t RandomIndex,
      bool insertAfterCurrent,
      const std::shared_ptr<BlockPromise>& blockPromise,
      bool forEditing,
      Site nextSite);
  // Takes the draw of a random lane, and gives a child its place in its group.
  void SetupLaneObject(engine::Ref<engine::Transform> objTrans,
      const LaneObjectPlacement& laneObject,
      std::uint8_t randomGenIndex,
      float speed,
      bool groupChild,
      std::int32_t groupChildIndex);
  // meshCombineGroupList, made at the first call.
  const std::shared_ptr<CombineGroupList>& CombineRequest();
  // When the request is done: its meshes become ExtraResources, and CombineOngoing ends.
  void KeepCombinedMeshes();

  // From authored places to those in this block, which may be mirrored.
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
  // Its side route has become the road.
  void SetAsDefaultRoute();
  // For those of its objects that come from pools, after the track has turned.
  void FixAllItemPositionsInPool();
  void RotateCollectables();
  // Switches the object that a terrain keeps for this piece and lane: on with `removeObstacle`.
  void SetTerrainObstacle(std::int32_t pieceIndex, LANE lane, bool removeObstacle);
  // The level's; a type without one is logged.
  static ObjectPool* GetObjectPool(LaneObjectType type);

  void onDestroy() override;

  FIELDS(LaneHolder, TerrainHolder, PropsHolder, LaneObjectsHolder, LevelTriggersHolder)

private:
  void leavePromise();
};
