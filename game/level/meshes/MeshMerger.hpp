#pragma once

#include "engine/graphics/Mesh.hpp"
#include "game/framework/core/ThreadedJob.hpp"

#include <functional>
#include <memory>
#include <vector>

// The arithmetic of the MeshCombiner, on a thread of its own. It owns copies of all it reads, so that the scene may
// change or go meanwhile. Fill `groups`, start it, and read them again when it is done.
class MeshMerger : public ThreadedJob {
public:
  // A mesh that holds more takes no further source.
  static constexpr std::size_t maxVertices = 20000;

  struct Source {
    std::shared_ptr<const engine::MeshData> mesh;
    engine::SubMesh part;
    engine::Matrix4 placement;  // in the space of the result
  };
  struct Result {
    std::vector<std::int32_t> ListMeshIndexesToCombine;  // of its sources
    std::size_t VertexCount = 0;
    engine::MeshData mesh;
  };
  struct Group {
    std::vector<Source> MeshDatas;
    std::vector<Result> ListOutput;  // none when the work has failed before its end
  };
  // Called on the thread of the work; each may be left out.
  struct Hooks {
    // For the source at this place of the result, where it lacks a set that others have.
    std::function<engine::Vector2(const Result&, std::int32_t listIndex)> defaultUv;
    std::function<void(Result&)> outputDone;
  };
  static constexpr engine::Vector2 missingUv{-1, -1};

  std::vector<Group> groups;
  Hooks hooks;
  // The work for one group. Who cannot wait calls it at once, on any thread.
  static std::vector<Result> Thread_CombineMeshes(const std::vector<Source>& sources, const Hooks& hooks = {});

  ~MeshMerger() override { stop(); }

private:
  void ThreadFunction() override;
};
