/*
 * Computes merged meshes from copied mesh data, without touching the scene. For each group it
 * finds the vertices that every source uses, distributes the sources over outputs, and then
 * appends them one after the other. All attribute lists of an output stay aligned with its
 * vertices, because sources that lack an attribute get a default value. An invalid index raises an
 * exception, which the thread function logs but a direct caller of `Thread_CombineMeshes`
 * receives.
 */
#include "game/level/meshes/MeshMerger.hpp"

#include "game/framework/core/Log.hpp"

#include <algorithm>
#include <span>
#include <stdexcept>

namespace {

// The range of vertices that one part of a mesh uses.
struct VertexRange {
  std::size_t first = 0, count = 0;
};

std::span<const std::uint32_t> trianglesOf(const MeshMerger::Source& source) {
  // Drops an incomplete last triangle, since the indexes are later read in threes: 11 indexes
  // become 9.
  return std::span(source.mesh->triangles).subspan(source.part.firstIndex, source.part.indexCount / 3 * 3);
}

VertexRange verticesOf(const MeshMerger::Source& source) {
  const auto triangles = trianglesOf(source);
  if (triangles.empty()) return {};
  // The range also includes unused vertices between the two ends: indexes from 10 to 25 give
  // `first` 10 and `count` 16. An empty list must not get here, as it has no minimum.
  const auto [lowest, highest] = std::ranges::minmax(triangles);
  if (highest >= source.mesh->vertices.size()) throw std::out_of_range("a triangle names a vertex that is not there");
  return {lowest, highest - lowest + 1u};
}

template <class T> bool covers(const std::vector<T>& attribute, VertexRange range) {
  // An attribute list that is too short counts as missing. An empty range covers nothing, so a
  // source without triangles adds no attribute to the output.
  return range.count > 0 && attribute.size() >= range.first + range.count;
}

// Allocates the lists of a merged mesh. It has an attribute if at least one of its sources has it.
void allocate(engine::MeshData& to, const engine::MeshData& from, VertexRange range, std::size_t vertexCount) {
  const auto offer = [&](auto& merged, const auto& attribute) {
    if (covers(attribute, range)) merged.resize(vertexCount);
  };
  to.vertices.reserve(vertexCount);
  to.normals.reserve(vertexCount);
  offer(to.tangents, from.tangents);
  offer(to.colors, from.colors);
  for (std::size_t set = 0; set < to.uv.size(); ++set) offer(to.uv[set], from.uv[set]);
}

template <class T>
void CopyArrayOrFill(
    const std::vector<T>& from, VertexRange range, std::vector<T>& to, std::size_t offsetNewArr, T absent) {
  // An empty target means that no source of this output has the attribute. Otherwise it already
  // has its full size and is overwritten from the offset.
  if (to.empty()) return;
  if (covers(from, range))
    std::copy_n(from.data() + range.first, range.count, to.data() + offsetNewArr);
  else
    std::fill_n(to.data() + offsetNewArr, range.count, absent);
}

void appendSource(
    engine::MeshData& to, const MeshMerger::Source& source, VertexRange range, engine::Vector2 defaultUv) {
  using engine::Vector3;
  const engine::MeshData& from = *source.mesh;
  const engine::Matrix4& placement = source.placement;
  // Must be read before the vertices are appended, because it is the offset of this source in all
  // other lists.
  const std::size_t written = to.vertices.size();
  const bool hasNormals = covers(from.normals, range);

  for (std::size_t i = range.first; i < range.first + range.count; ++i) {
    to.vertices.push_back(placement.point(from.vertices[i]));
    to.normals.push_back(placement.direction(hasNormals ? from.normals[i] : Vector3::up).normalized());
  }
  // The default is filled in before the loop, which turns copied and default tangents alike. The w
  // component is kept.
  CopyArrayOrFill(from.tangents, range, to.tangents, written, {Vector3::forward, 0});
  if (!to.tangents.empty())
    for (engine::Vector4& tangent : std::span(to.tangents).subspan(written, range.count))
      tangent = {placement.direction(tangent.xyz()).normalized(), tangent.w};
  CopyArrayOrFill(from.colors, range, to.colors, written, engine::Color32());
  for (std::size_t set = 0; set < to.uv.size(); ++set)
    CopyArrayOrFill(from.uv[set], range, to.uv[set], written, defaultUv);

  const auto triangles = trianglesOf(source);
  // A mirroring placement, such as a scale of (-1, 1, 1), reverses the winding. The corners 0, 1,
  // 2 are written as 2, 1, 0, so that the triangle keeps its front side.
  const bool mirrored = placement.determinant() < 0;
  // May wrap around if `first` is larger than `written`, and the unsigned addition below wraps
  // back: with 0 written and `first` 10, index 12 becomes 2.
  const auto shift = static_cast<std::uint32_t>(written - range.first);
  for (std::size_t i = 0; i < triangles.size(); i += 3)
    for (std::size_t corner = 0; corner < 3; ++corner)
      to.triangles.push_back(triangles[i + (mirrored ? 2 - corner : corner)] + shift);
}

// Distributes the sources over the merged meshes, in their order. The meshes are still empty.
std::vector<MeshMerger::Result> Thread_GenerateOutputs(const std::vector<VertexRange>& ranges) {
  std::vector<MeshMerger::Result> results(1);
  for (std::int32_t i = 0; i < std::ssize(ranges); ++i) {
    // Tested before a source is added, and a source is never split. An output with 19,000 vertices
    // still takes 5,000 more and is closed at 24,000.
    if (results.back().VertexCount > MeshMerger::maxVertices) results.emplace_back();
    results.back().ListMeshIndexesToCombine.push_back(i);
    results.back().VertexCount += ranges[i].count;
  }
  return results;
}

}  // namespace

std::vector<MeshMerger::Result> MeshMerger::Thread_CombineMeshes(
    const std::vector<Source>& sources, const Hooks& hooks) {
  std::vector<VertexRange> ranges;
  for (const Source& source : sources) ranges.push_back(verticesOf(source));

  std::vector<Result> results = Thread_GenerateOutputs(ranges);
  for (Result& result : results) {
    // All sources must be seen before the first is appended, since a later one may bring an
    // attribute for which earlier ones need defaults.
    for (const std::int32_t i : result.ListMeshIndexesToCombine)
      allocate(result.mesh, *sources[i].mesh, ranges[i], result.VertexCount);
    // `listIndex` is the position in this output's list, whereas `i` is the index in `sources`.
    for (std::int32_t listIndex = 0; const std::int32_t i : result.ListMeshIndexesToCombine) {
      const engine::Vector2 defaultUv = hooks.defaultUv ? hooks.defaultUv(result, listIndex++) : missingUv;
      appendSource(result.mesh, sources[i], ranges[i], defaultUv);
    }
    result.mesh.recalculateBounds();
    if (hooks.outputDone) hooks.outputDone(result);
  }
  return results;
}

void MeshMerger::ThreadFunction() {
  try {
    // An abort takes effect between groups; a group that was begun is computed to its end. After
    // an exception, finished groups keep their outputs, and the failed group and those after it
    // have none.
    for (Group& group : groups)
      if (!aborted) group.ListOutput = Thread_CombineMeshes(group.MeshDatas, hooks);
  } catch (const std::exception& error) {
    Log::WriteError(std::string("ThreadFunc_Combine exception ") + error.what());
  }
}
