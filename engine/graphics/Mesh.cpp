/*
 * Keeps the lists of a mesh in step with what the graphics device needs, and builds simple shapes.
 * After the lists change, `upload` raises the version number and records the counts; `part` then
 * takes its ranges from those counts or from the lists themselves. The shape builders fill a
 * MeshData first and hand it over whole.
 */
#include "engine/graphics/Mesh.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/GpuDevice.hpp"

#include <algorithm>

namespace engine {

ASSET(Mesh, AssetObject);

void MeshData::recalculateBounds() {
  bounds = vertices.empty() ? Bounds() : Bounds(vertices.front(), vertices.front());
  for (const Vector3& vertex : vertices) bounds.include(vertex);
}

Mesh::~Mesh() { GpuMeshes::release(*this); }

Asset<Mesh> Mesh::copy() const {
  // Only the MeshData part is taken over, so the new mesh starts with its own version and without
  // device buffers.
  Asset<Mesh> mesh(new Mesh(static_cast<const MeshData&>(*this)));
  mesh->setName(name());
  return mesh;
}

void Mesh::upload(bool keepReadable) {
  ++version_;
  readable_ = keepReadable;
  vertexCount_ = static_cast<int>(vertices.size());
  indexCount_ = static_cast<std::uint32_t>(triangles.size());
  if (bounds == Bounds()) recalculateBounds();
}

const Bounds& Mesh::safeBounds() {
  if (bounds == Bounds() && !vertices.empty()) recalculateBounds();
  return bounds;
}

SubMesh Mesh::part(int subMesh) const {
  // After `upload(false)` the triangle list may already be empty, so the recorded count is used. A
  // readable mesh whose version the device lacks is counted from its list.
  const bool current = gpuVersion_ == version_ || !readable_;
  const std::uint32_t all = current ? indexCount_ : static_cast<std::uint32_t>(triangles.size());
  if (subMeshes.empty()) return {0, subMesh == 0 ? all : 0};
  if (subMesh < 0 || subMesh >= static_cast<int>(subMeshes.size())) return {};
  const SubMesh& named = subMeshes[static_cast<std::size_t>(subMesh)];
  // With 36 indices in all, a range of 12 from 30 shrinks to 6, and one from 40 becomes {36, 0}.
  // The subtraction cannot wrap.
  const std::uint32_t first = std::min(named.firstIndex, all);
  return {first, std::min(named.indexCount, all - first)};
}

Asset<Mesh> Mesh::box(const Vector3& size) {
  MeshData data;
  const Vector3 half = size * 0.5f;
  // The normal of each side, and the direction that is up on it.
  constexpr Vector3 sides[6][2] = {{{0, 0, -1}, {0, 1, 0}},
      {{0, 0, 1}, {0, 1, 0}},
      {{-1, 0, 0}, {0, 1, 0}},
      {{1, 0, 0}, {0, 1, 0}},
      {{0, 1, 0}, {0, 0, 1}},
      {{0, -1, 0}, {0, 0, -1}}};
  for (const auto& [normal, up] : sides) {
    const Vector3 right = normal.cross(up);
    const auto first = static_cast<std::uint32_t>(data.vertices.size());
    for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
      // Corner values 0 and 1 become -1 and 1. For size (2, 4, 6) the first corner is (-1, -1, -1)
      // times (1, 2, 3).
      const Vector3 unit = normal + right * (corner.x * 2 - 1) + up * (corner.y * 2 - 1);
      data.vertices.push_back(unit * half);
      data.normals.push_back(normal);
      data.uv[0].push_back(corner);
    }
    for (const std::uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) data.triangles.push_back(first + index);
  }
  data.recalculateBounds();
  return new Mesh(std::move(data));
}

Asset<Mesh> Mesh::quad(Vector2 size) {
  MeshData data;
  for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
    data.vertices.emplace_back((corner - Vector2(0.5f, 0.5f)) * size);
    data.normals.emplace_back(0, 0, -1);
    data.uv[0].push_back(corner);
  }
  data.triangles = {0, 1, 2, 0, 2, 3};
  data.recalculateBounds();
  return new Mesh(std::move(data));
}

}  // namespace engine
