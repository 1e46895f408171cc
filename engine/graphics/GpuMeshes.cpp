/*
 * Copies a mesh into OpenGL buffers when it has changed, and binds it for drawing. `bind` compares
 * two version numbers and calls `upload` if they differ. `upload` discards the old buffers,
 * collects the attributes that the mesh really has and writes them into one vertex buffer. The
 * vertex array remembers that layout, so later binds need a single call; a vertex array of 0 means
 * that there is nothing to draw.
 */
#include "engine/base/Log.hpp"
#include "engine/graphics/GpuDevice.hpp"
#include "engine/graphics/Mesh.hpp"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

#include <algorithm>
#include <cstddef>

namespace engine {

namespace {

// One attribute of all vertices. The buffer holds one attribute after the other.
struct Part {
  GLuint attribute;
  // Not owned; it has to stay valid until `writeParts` has copied it.
  const void* data;
  std::size_t size;  // of one vertex
  GLint components;
  GLenum type;
  bool normalized;
  // The shader receives whole numbers instead of floats.
  bool integer;
};

// Indexes are cut to 16 bits, so they have to stay below 65536.
struct PackedBones {
  std::uint16_t bones[4];
};

// Fills the bound buffer, and tells the bound vertex array where each attribute lies.
void writeParts(const std::vector<Part>& parts, std::size_t count) {
  std::size_t size = 0;
  for (const Part& part : parts) size += part.size * count;
  // Only reserves the space. Three vertices with positions of 12 bytes and coordinates of 8 need
  // 60 bytes, and the coordinates start at 36.
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), nullptr, GL_STATIC_DRAW);
  std::size_t offset = 0;
  for (const Part& part : parts) {
    glBufferSubData(
        GL_ARRAY_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(part.size * count), part.data);
    glEnableVertexAttribArray(part.attribute);
    // While a buffer is bound, OpenGL takes this pointer as an offset in bytes.
    const void* start = reinterpret_cast<const void*>(offset);
    if (part.integer)
      glVertexAttribIPointer(part.attribute, part.components, part.type, static_cast<GLsizei>(part.size), start);
    else
      glVertexAttribPointer(
          part.attribute, part.components, part.type, part.normalized, static_cast<GLsizei>(part.size), start);
    offset += part.size * count;
  }
}

}  // namespace

bool GpuMeshes::bind(const Mesh& asked) {
  // An upload changes the mesh: it sets the device names and may drop the vertex data.
  Mesh& mesh = const_cast<Mesh&>(asked);
  if (mesh.gpuVersion_ != mesh.version_) upload(mesh);
  if (mesh.vertexArray_ == 0) return false;
  glBindVertexArray(mesh.vertexArray_);
  return true;
}

void GpuMeshes::upload(Mesh& mesh) {
  // Set before the early returns, so that a mesh that cannot be drawn is not tried and logged
  // again at each bind.
  mesh.gpuVersion_ = mesh.version_;
  release(mesh);
  const std::size_t count = mesh.vertices.size();
  if (count == 0 || mesh.triangles.empty()) return;
  // With 4 vertices, 3 is the highest index allowed.
  if (*std::ranges::max_element(mesh.triangles) >= count)
    return logError("The mesh " + mesh.name() + " has triangles without vertices.");

  // `parts` points into `bones` and `weights`, so both have to outlive `writeParts` and be
  // complete before they are added.
  std::vector<PackedBones> bones;
  std::vector<Part> parts;
  // Skips a list that is too short for all vertices; the shader then reads the constant value set
  // when the device was opened.
  const auto add = [&](GLuint attribute, const auto& list, GLint components, GLenum type, bool normalized = false) {
    if (list.size() >= count)
      parts.push_back({attribute, list.data(), sizeof list[0], components, type, normalized, false});
  };
  add(Position, mesh.vertices, 3, GL_FLOAT);
  add(Normal, mesh.normals, 3, GL_FLOAT);
  add(Color, mesh.colors, 4, GL_UNSIGNED_BYTE, true);
  for (int i = 0; i < 2; ++i) add(Uv + i, mesh.uv[i], 2, GL_FLOAT);  // no program reads the other three, or tangents
  std::vector<std::array<float, 4>> weights;
  if (mesh.boneWeights.size() >= count) {
    for (const BoneWeight& weight : mesh.boneWeights) {
      PackedBones packed;
      for (int i = 0; i < 4; ++i) packed.bones[i] = static_cast<std::uint16_t>(weight.bones[i]);
      bones.push_back(packed);
      weights.push_back(weight.weights);
    }
    parts.push_back({BoneIndexes, bones.data(), sizeof(PackedBones), 4, GL_UNSIGNED_SHORT, false, true});
    add(BoneWeights, weights, 4, GL_FLOAT);
  }

  glGenVertexArrays(1, &mesh.vertexArray_);
  glGenBuffers(2, mesh.buffers_);
  glBindVertexArray(mesh.vertexArray_);
  glBindBuffer(GL_ARRAY_BUFFER, mesh.buffers_[0]);
  writeParts(parts, count);
  for (int row = 0; row < 3; ++row) {
    glEnableVertexAttribArray(Placement + row);
    // Moves on once per instance, so all vertices of an instance share its placement.
    glVertexAttribDivisor(Placement + row, 1);
  }
  // The vertex array remembers this binding, so it has to be bound already.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.buffers_[1]);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER,
      static_cast<GLsizeiptr>(mesh.triangles.size() * sizeof(std::uint32_t)),
      mesh.triangles.data(),
      GL_STATIC_DRAW);
  mesh.indexCount_ = static_cast<std::uint32_t>(mesh.triangles.size());
  mesh.vertexCount_ = static_cast<int>(count);
  // The device now has the data, so an unreadable mesh gives up its own, except bounds and
  // sub-meshes. Another upload without new vertices would leave nothing to draw.
  if (!mesh.readable_) {
    const Bounds bounds = mesh.bounds;
    std::vector<SubMesh> subMeshes = std::move(mesh.subMeshes);
    static_cast<MeshData&>(mesh) = {};
    mesh.bounds = bounds;
    mesh.subMeshes = std::move(subMeshes);
  }
}

void GpuMeshes::release(Mesh& mesh) {
  GpuDevice::discard(GpuDevice::Kind::VertexArray, mesh.vertexArray_);
  for (std::uint32_t& buffer : mesh.buffers_) {
    GpuDevice::discard(GpuDevice::Kind::Buffer, buffer);
    buffer = 0;
  }
  mesh.vertexArray_ = 0;
}

}  // namespace engine
