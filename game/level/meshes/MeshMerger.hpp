#pragma once

#include "engine/graphics/Mesh.hpp"
#include "game/framework/core/ThreadedJob.hpp"

#include <functional>
#include <memory>
#include <vector>

// The calculations of the `MeshCombiner`, on a separate thread. It owns copies of everything it reads, so the scene may
// change or be destroyed meanwhile. Fill `groups`, start the thread, and read `groups` again when it is done.
class MeshMerger : public ThreadedJob {
public:
  // A merged mesh with more vertices than this takes no further source.
  static constexpr std::size_t maxVertices = 20000;

  struct Source {
    std::shared_ptr<const engine::MeshData> mesh;
    engine::SubMesh part;
    engine::Matrix4 placement;  // in the coordinates of the merged mesh
  };
  struct Result {
    std::vector<std::int32_t> ListMeshIndexesToCombine;  // indexes of its sources
    std::size_t VertexCount = 0;
    engine::MeshData mesh;
  };
  struct Group {
    std::vector<Source> MeshDatas;
    std::vector<Result> ListOutput;  // empty if the work failed
  };
  // Called on the worker thread. Each may be empty.
  struct Hooks {
    // Returns the texture coordinates for the source at `listIndex` if it lacks a set that other sources have.
    std::function<engine::Vector2(const Result&, std::int32_t listIndex)> defaultUv;
    std::function<void(Result&)> outputDone;
  };
  static constexpr engine::Vector2 missingUv{-1, -1};

  std::vector<Group> groups;
  Hooks hooks;
  // Merges one group. May also be called directly, on any thread, by code that cannot wait.
  static std::vector<Result> Thread_CombineMeshes(const std::vector<Source>& sources, const Hooks& hooks = {});

  ~MeshMerger() override { stop(); }

private:
  void ThreadFunction() override;
};
