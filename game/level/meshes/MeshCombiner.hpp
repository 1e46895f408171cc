#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/level/meshes/CombineGroupList.hpp"
#include "game/level/meshes/MeshMerger.hpp"

#include <memory>

// Merges many small meshes into a few large ones for each material. It reads and uploads in small steps of its own job
// queue; the arithmetic of each request runs on a thread of its own, which sees nothing of the scene.
class MeshCombiner : public engine::Behaviour {
public:
  using CombineFlags = ::CombineFlags;
  using CombineGroupList = ::CombineGroupList;
  using CombineGroup = ::CombineGroup;
  using SceneObjectDatas = ::SceneObjectDatas;
  using MeshCombineOutput = ::MeshCombineOutput;

  // Of each frame.
  float fractionOfDeltaTimeAllowed = 0.2f;
  float minSecondsPerFrame = 0.003f;
  float maxSecondsPerFrame = 0.01f;

  // Once for a request; ask it whether it is Done. The renderers of the sources are switched off then.
  void CombineMeshes(const std::shared_ptr<CombineGroupList>& groupList);

  // A mesh that needs no object, at this place below `parent`. False without mesh or material.
  static bool AddMeshToCombineList(CombineGroupList& groupList,
      const engine::Vector3& position,
      const engine::Quaternion& rotation,
      const engine::Vector3& scale,
      engine::Ref<engine::Transform> parent,
      const engine::Asset<engine::Mesh>& mesh,
      const engine::Asset<engine::Material>& material,
      std::int32_t subMesh = 0);
  // All meshes below `source` as they stand now; their renderers are left alone.
  static void AddMeshesToCombineList(CombineGroupList& groupList, engine::Ref<engine::Transform> source);
  static void DestroyCombinedMeshes(CombineGroupList& groupList);

  // The steps of the upload: one more output of a group, and its object with this mesh.
  static MeshCombineOutput& AddNewMeshHolder(CombineGroup& group) { return group.ListOutput.emplace_back(); }
  static void InstantiateMeshOutput(MeshCombineOutput& output, const CombineGroup& group, engine::MeshData mesh);

  // --- for subclasses, on the main thread

  virtual void OnCreated() {}
  // Decides what becomes of a renderer that was found below the request's parent.
  virtual void HandleMeshFilter(engine::MeshRenderer& renderer, CombineGroupList& groupList);
  virtual void SortCombineGroup(CombineGroup& group);
  virtual void OutputDoneMeshDataSet(MeshCombineOutput&, CombineGroupList&) {}

  // --- and on the worker, where they must touch nothing of the scene

  // Whether an output is full, for who cuts outputs by themselves: the worker goes by MeshMerger::maxVertices.
  virtual bool BeginNewOutput_Threaded(const MeshMerger::Result& output, std::size_t vertsNext) const;
  // For the source at this place of the output, where it lacks texture coordinates that others have.
  virtual engine::Vector2 GetDefaultUv_Threaded(const MeshMerger::Result& output, std::int32_t listIndex) const;
  // The last chance to change the lists before the upload.
  virtual void OutputDone_Threaded(MeshMerger::Result&) const {}

  void onCreate() override { OnCreated(); }
  void onFrame() override;
  void onDestroy() override;

  FIELDS(fractionOfDeltaTimeAllowed, minSecondsPerFrame, maxSecondsPerFrame)

protected:
  // Logs what it lacks.
  static bool hasMeshAndMaterial(const engine::MeshRenderer& renderer);
  static void addToGroup(CombineGroup& group, const engine::MeshRenderer& renderer, std::int32_t subMesh = 0);
  // The last of a renderer's materials serves all further parts of its mesh.
  static const engine::Asset<engine::Material>& materialOf(const engine::MeshRenderer& renderer, std::int32_t subMesh);

private:
  std::int32_t CombineGroupIdCounter = 0;
  JobQueue jobQueue;
};
