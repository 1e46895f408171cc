#include "game/level/meshes/MeshMerger.hpp"

#include "game/framework/core/Log.hpp"

#include <algorithm>
#include <functional>
#include <span>
#include <stdexcept>

namespace {

// The vertices that one part of a mesh uses.
struct VertexRange {
  std::size_t first = 0, count = 0;
};

std::span<const std::uint32_t> trianglesOf(const MeshMerger::Source& source) {
  return std::span(source.mesh->triangles).subspan(source.part.firstIndex, source.part.indexCount / 3 * 3);
}

VertexRange verticesOf(const MeshMerger::Source& source) {
  const auto triangles = trianglesOf(source);
  if (triangles.empty()) return {};
  const auto [lowest, highest] = std::ranges::minmax(triangles);
  if (highest >= source.mesh->vertices.size()) throw std::out_of_range("a triangle names a vertex that is not there");
  return {lowest, highest - lowest + 1u};
}

// An attribute that only some sources have: the others get `absent`. Nothing is stored until the first one has it.
template <class T, class Convert>
void appendAttribute(std::vector<T>& to,
    std::size_t written,
    const std::vector<T>& from,
    VertexRange range,
    const T& absent,
    Convert convert) {
  if (from.size() < range.first + range.count) {
    if (!to.empty()) to.resize(written + range.count, absent);
    return;
  }
  to.resize(written, absent);
  for (const T& value : std::span(from).subspan(range.first, range.count)) to.push_back(convert(value));
}

void appendSource(engine::MeshData& to, const MeshMerger::Source& source) {
  using engine::Vector3;
  const engine::MeshData& from = *source.mesh;
  const engine::Matrix4& placement = source.placement;
  const VertexRange range = verticesOf(source);
  const std::size_t written = to.vertices.size();
  const bool hasNormals = from.normals.size() >= from.vertices.size();

  for (std::size_t i = range.first; i < range.first + range.count; ++i) {
    to.vertices.push_back(placement.point(from.vertices[i]));
    to.normals.push_back(placement.direction(hasNormals ? from.normals[i] : Vector3::up).normalized());
  }
  const auto turned = [&](const engine::Vector4& tangent) {
    return engine::Vector4(placement.direction(tangent.xyz()).normalized(), tangent.w);
  };
  appendAttribute(to.tangents, written, from.tangents, range, turned({Vector3::forward, 0}), turned);
  appendAttribute(to.colors, written, from.colors, range, engine::Color32(), std::identity());
  for (std::size_t set = 0; set < to.uv.size(); ++set)
    appendAttribute(to.uv[set], written, from.uv[set], range, engine::Vector2(-1, -1), std::identity());

  const auto triangles = trianglesOf(source);
  const bool mirrored = placement.determinant() < 0;
  const auto shift = static_cast<std::uint32_t>(written - range.first);
  for (std::size_t i = 0; i < triangles.size(); i += 3)
    for (std::size_t corner = 0; corner < 3; ++corner)
      to.triangles.push_back(triangles[i + (mirrored ? 2 - corner : corner)] + shift);
}

}  // namespace

std::vector<MeshMerger::Result> MeshMerger::mergeSources(const std::vector<Source>& sources) {
  std::vector<MeshMerger::Result> results(1);
  for (std::size_t i = 0; i < sources.size(); ++i) {
    if (results.back().mesh.vertices.size() > MeshMerger::maxVertices) results.emplace_back();
    results.back().sources.push_back(static_cast<std::int32_t>(i));
    appendSource(results.back().mesh, sources[i]);
  }
  for (MeshMerger::Result& result : results) result.mesh.recalculateBounds();
  return results;
}

void MeshMerger::ThreadFunction() {
  try {
    for (Group& group : groups)
      if (!aborted) group.results = mergeSources(group.sources);
  } catch (const std::exception& error) {
    Log::WriteError(std::string("ThreadFunc_Combine exception ") + error.what());
  }
}
