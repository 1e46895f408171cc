#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/level/meshes/CombineGroupList.hpp"
#include "game/level/meshes/MeshMerger.hpp"

#include <memory>

// Merges many small meshes into a few large ones for each material. It reads and uploads meshes in small steps of its
// own job queue. The calculations of each request run on a separate thread, which does not access the scene.
class MeshCombiner : public engine::Behaviour {
public:
  using CombineFlags = ::CombineFlags;
  using CombineGroupList = ::CombineGroupList;
  using CombineGroup = ::CombineGroup;
  using SceneObjectDatas = ::SceneObjectDatas;
  using MeshCombineOutput = ::MeshCombineOutput;

  // The time that the job queue may use in a frame.
  float fractionOfDeltaTimeAllowed = 0.2f;
  float minSecondsPerFrame = 0.003f;
  float maxSecondsPerFrame = 0.01f;

  // Starts a request. Call it once for each request, and wait for `CombineGroupList::Done`. The renderers of the merged
  // meshes are switched off then.
  void CombineMeshes(const std::shared_ptr<CombineGroupList>& groupList);

  // Adds a mesh that needs no object, at a place relative to `parent`. Returns false if `mesh` or `material` is null.
  static bool AddMeshToCombineList(CombineGroupList& groupList,
      const engine::Vector3& position,
      const engine::Quaternion& rotation,
      const engine::Vector3& scale,
      engine::Ref<engine::Transform> parent,
      const engine::Asset<engine::Mesh>& mesh,
      const engine::Asset<engine::Material>& material,
      std::int32_t subMesh = 0);
  // Adds all meshes below `source` at their current places. Their renderers stay as they are.
  static void AddMeshesToCombineList(CombineGroupList& groupList, engine::Ref<engine::Transform> source);
  static void DestroyCombinedMeshes(CombineGroupList& groupList);

  // The steps of the upload: `AddNewMeshHolder` adds an output to a group, `InstantiateMeshOutput` creates its object
  // with the merged mesh.
  static MeshCombineOutput& AddNewMeshHolder(CombineGroup& group) { return group.ListOutput.emplace_back(); }
  static void InstantiateMeshOutput(MeshCombineOutput& output, const CombineGroup& group, engine::MeshData mesh);

  // --- for subclasses, called on the main thread

  virtual void OnCreated() {}
  // Decides whether and how a renderer found below the request's parent is merged.
  virtual void HandleMeshFilter(engine::MeshRenderer& renderer, CombineGroupList& groupList);
  virtual void SortCombineGroup(CombineGroup& group);
  virtual void OutputDoneMeshDataSet(MeshCombineOutput&, CombineGroupList&) {}

  // --- for subclasses, called on the worker thread: they must not access the scene

  // Returns true if `output` is full. For code that splits outputs itself; the worker uses `MeshMerger::maxVertices`.
  virtual bool BeginNewOutput_Threaded(const MeshMerger::Result& output, std::size_t vertsNext) const;
  // Returns the texture coordinates for the source at `listIndex` if it has none and other sources of the output do.
  virtual engine::Vector2 GetDefaultUv_Threaded(const MeshMerger::Result& output, std::int32_t listIndex) const;
  // Allows a last change of the lists before the upload.
  virtual void OutputDone_Threaded(MeshMerger::Result&) const {}

  void onCreate() override { OnCreated(); }
  void onFrame() override;
  void onDestroy() override;

  FIELDS(fractionOfDeltaTimeAllowed, minSecondsPerFrame, maxSecondsPerFrame)

protected:
  // Returns false and logs an error if the mesh or the material is missing.
  static bool hasMeshAndMaterial(const engine::MeshRenderer& renderer);
  static void addToGroup(CombineGroup& group, const engine::MeshRenderer& renderer, std::int32_t subMesh = 0);
  // Returns the material of a part of the mesh. Parts beyond the last material use the last one.
  static const engine::Asset<engine::Material>& materialOf(const engine::MeshRenderer& renderer, std::int32_t subMesh);

private:
  std::int32_t CombineGroupIdCounter = 0;
  JobQueue jobQueue;
};
