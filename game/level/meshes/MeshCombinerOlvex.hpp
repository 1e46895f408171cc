#pragma once

#include "game/level/meshes/MeshCombiner.hpp"

class BlockPromise;
class LaneObject;

// The level's combiner. It leaves alone what is tagged "NoAtlas" or "NoBatching" and lane objects that move, break or
// can be destroyed; a moving group becomes one mesh that moves with it.
class MeshCombinerOlvex : public MeshCombiner {
public:
  using MeshCombiner::AddMeshToCombineList;
  // What a template's renderer shows, at this place in the block. False without renderer, mesh or material.
  static bool AddMeshToCombineList(const engine::Vector3& position,
      const engine::Quaternion& rotation,
      const engine::Vector3& scale,
      const BlockPromise& blockPromise,
      engine::Ref<engine::MeshRenderer> renderer);

  void HandleMeshFilter(engine::MeshRenderer& renderer, CombineGroupList& groupList) override;
  // Also when it is too long to be culled well.
  bool BeginNewOutput_Threaded(const MeshMerger::Result& output, std::size_t vertsNext) const override;

private:
  static void addMovingGroup(const LaneObject& parent, engine::MeshRenderer& renderer, CombineGroupList& groupList);
};
