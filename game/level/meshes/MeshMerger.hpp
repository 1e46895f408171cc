#pragma once

#include "engine/graphics/Mesh.hpp"
#include "game/framework/core/ThreadedJob.hpp"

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
    std::vector<std::int32_t> sources;  // indexes
    engine::MeshData mesh;
  };
  struct Group {
    std::vector<Source> sources;
    std::vector<Result> results;  // none when the work has failed before its end
  };
  std::vector<Group> groups;
  // The same work at once, for who cannot wait.
  static std::vector<Result> mergeSources(const std::vector<Source>& sources);

  ~MeshMerger() override { stop(); }

private:
  void ThreadFunction() override;
};
