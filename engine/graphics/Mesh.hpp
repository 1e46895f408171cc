#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Color32.hpp"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// Up to four bones that move a vertex; weights add up to 1.
struct BoneWeight {
  std::array<std::int32_t, 4> bones{};
  std::array<float, 4> weights{};
  FIELDS(bones, weights)
  bool operator==(const BoneWeight&) const = default;
};

// A part of the triangles with a material of its own.
struct SubMesh {
  std::uint32_t firstIndex = 0;
  std::uint32_t indexCount = 0;
  FIELDS(firstIndex, indexCount)
};

// Offsets that are added to the vertices, with a weight from 0 to 100.
struct BlendShape {
  std::string name;
  std::vector<Vector3> vertices;
  std::vector<Vector3> normals;
  FIELDS(name, vertices, normals)
};

// The lists of a mesh. This is no engine object, so a worker thread may fill it. A list with fewer entries than
// vertices counts as absent. Triangles are clockwise when seen from the front.
struct MeshData {
  std::vector<Vector3> vertices;
  std::vector<Vector3> normals;
  std::vector<Vector4> tangents;  // w is 1 or -1, the side of the bitangent
  std::vector<Color32> colors;
  std::array<std::vector<Vector2>, 5> uv;
  std::vector<BoneWeight> boneWeights;
  std::vector<Matrix4> bindPoses;
  std::vector<std::uint32_t> triangles;
  std::vector<SubMesh> subMeshes;  // empty: all triangles form one
  std::vector<BlendShape> blendShapes;
  Bounds bounds;

  void recalculateBounds();

  FIELDS(vertices, normals, tangents, colors, uv, boneWeights, bindPoses, triangles, subMeshes, blendShapes, bounds)
};

// After changing the lists call `upload`. A new mesh is uploaded when it is first drawn.
class Mesh : public AssetObject, public MeshData {
public:
  Mesh() = default;
  explicit Mesh(MeshData data) : MeshData(std::move(data)) {}
  ~Mesh() override;
  Asset<Mesh> copy() const;

  // Call it after changing the lists. Without `keepReadable`, they are emptied once the graphics device has them.
  void upload(bool keepReadable = true);
  bool isReadable() const { return readable_; }
  int vertexCount() const { return readable_ ? static_cast<int>(vertices.size()) : vertexCount_; }
  int subMeshCount() const { return subMeshes.empty() ? 1 : static_cast<int>(subMeshes.size()); }
  // Returns the bounds, and computes them first if they are not known.
  const Bounds& safeBounds();
  // The triangles of a submesh. Also works after the lists have been emptied.
  SubMesh part(int subMesh) const;

  static Asset<Mesh> box(const Vector3& size = Vector3::one);
  static Asset<Mesh> quad(Vector2 size = {1, 1});

  FIELDS(vertices, normals, tangents, colors, uv, boneWeights, bindPoses, triangles, subMeshes, blendShapes, bounds)

private:
  friend struct GpuMeshes;
  bool readable_ = true;
  int vertexCount_ = 0;
  std::uint32_t indexCount_ = 0;
  std::uint32_t version_ = 1;
  std::uint32_t gpuVersion_ = 0;  // the version that the device has
  std::uint32_t vertexArray_ = 0;
  std::uint32_t buffers_[2] = {};
};

}  // namespace engine
