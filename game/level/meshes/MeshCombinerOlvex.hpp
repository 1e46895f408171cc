#pragma once

#include "game/level/meshes/MeshCombiner.hpp"

class BlockPromise;
class LaneObject;

// The mesh combiner of the level. It does not merge objects tagged "NoAtlas" or "NoBatching", nor lane objects that
// move, break or can be destroyed. A moving group becomes one mesh that moves with it.
class MeshCombinerOlvex : public MeshCombiner {
public:
  using MeshCombiner::AddMeshToCombineList;
  // Adds the mesh of a template's renderer at this place in the block. Returns false if the renderer, its mesh or its
  // material is missing.
  static bool AddMeshToCombineList(const engine::Vector3& position,
      const engine::Quaternion& rotation,
      const engine::Vector3& scale,
      const BlockPromise& blockPromise,
      engine::Ref<engine::MeshRenderer> renderer);

  void HandleMeshFilter(engine::MeshRenderer& renderer, CombineGroupList& groupList) override;
  // Also returns true if the output is too long to be culled well.
  bool BeginNewOutput_Threaded(const MeshMerger::Result& output, std::size_t vertsNext) const override;

private:
  static void addMovingGroup(const LaneObject& parent, engine::MeshRenderer& renderer, CombineGroupList& groupList);
};
