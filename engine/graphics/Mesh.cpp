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

void MeshData::recalculateNormals() {
  normals.assign(vertices.size(), Vector3());
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const std::uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
    // As long as the triangle is large, so that slivers hardly count.
    const Vector3 normal = (vertices[b] - vertices[a]).cross(vertices[c] - vertices[a]);
    normals[a] += normal;
    normals[b] += normal;
    normals[c] += normal;
  }
  for (Vector3& normal : normals) {
    const float length = normal.length();
    normal = length > 0 ? normal / length : Vector3::up;
  }
}

void MeshData::recalculateTangents() {
  if (normals.size() < vertices.size() || uv[0].size() < vertices.size()) return;
  std::vector<Vector3> right(vertices.size()), up(vertices.size());
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const std::uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
    const Vector3 e1 = vertices[b] - vertices[a], e2 = vertices[c] - vertices[a];
    const Vector2 t1 = uv[0][b] - uv[0][a], t2 = uv[0][c] - uv[0][a];
    const float area = t1.x * t2.y - t2.x * t1.y;
    if (area == 0) continue;
    const Vector3 u = (e1 * t2.y - e2 * t1.y) / area, v = (e2 * t1.x - e1 * t2.x) / area;
    for (const std::uint32_t vertex : {a, b, c}) {
      right[vertex] += u;
      up[vertex] += v;
    }
  }
  tangents.resize(vertices.size());
  for (std::size_t i = 0; i < vertices.size(); ++i) {
    const Vector3& normal = normals[i];
    Vector3 tangent = (right[i] - normal * normal.dot(right[i])).normalized();
    if (tangent == Vector3()) tangent = Vector3::right;
    tangents[i] = {tangent, normal.cross(tangent).dot(up[i]) < 0 ? -1.0f : 1.0f};
  }
}

Mesh::~Mesh() { GpuMeshes::release(*this); }

Asset<Mesh> Mesh::copy() const {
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
  const bool current = gpuVersion_ == version_ || !readable_;
  const std::uint32_t all = current ? indexCount_ : static_cast<std::uint32_t>(triangles.size());
  if (subMeshes.empty()) return {0, subMesh == 0 ? all : 0};
  if (subMesh < 0 || subMesh >= static_cast<int>(subMeshes.size())) return {};
  const SubMesh& named = subMeshes[static_cast<std::size_t>(subMesh)];
  const std::uint32_t first = std::min(named.firstIndex, all);
  return {first, std::min(named.indexCount, all - first)};
}

Asset<Mesh> Mesh::box(const Vector3& size) {
  MeshData data;
  const Vector3 half = size * 0.5f;
  // Each side by its normal and the direction that is up on it.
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
