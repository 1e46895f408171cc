#pragma once

#include "engine/graphics/Color32.hpp"
#include "engine/graphics/ShaderSource.hpp"

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

class Material;
class Mesh;
class Texture;
struct UiLayer;

// What one camera draws in a frame. Renderers fill it in any order; it is drawn by render queue, solid things from
// front to back, transparent ones from back to front.
class DrawQueue {
public:
  struct Vertex {
    Vector3 position;
    Vector2 uv;
    Color32 color;
  };

  // Where the camera stands, for shapes that turn towards it.
  Vector3 eye, right, up, forward;
  // What is added from now on reaches into the shadow map.
  bool shadowed = false;

  // `center` decides the order; with bones the placement is theirs.
  void addMesh(const Mesh& mesh,
      int subMesh,
      const Matrix4& placement,
      const Material& material,
      const Vector3& center,
      int order = 0);
  // Three rows for each bone: bone placement times bind pose. Returns where to write them.
  std::span<Vector4> addBones(int count);
  // Moved by bones that addBones has just returned.
  void addSkinnedMesh(const Mesh& mesh,
      int subMesh,
      std::span<const Vector4> bones,
      const Material& material,
      const Vector3& center,
      int order = 0);
  // Four corners each, around their edge, in world space. Returns where to write them.
  std::span<Vertex> addQuads(
      int count, const Material& material, const Texture* picture, const Vector3& center, int order = 0);
  void addUi(const UiLayer& layer);

  void clear();
  // Drops what is transparent, or behind everything like the sky.
  void keepSolid();

  struct Item {
    const Mesh* mesh;
    const Material* material;
    const Texture* picture;
    const UiLayer* ui;
    std::uint32_t subMesh;
    std::uint32_t placement;  // of `placements`; for quads the first of `vertices`
    std::int32_t firstBone;   // below 0: not skinned
    std::uint32_t quadCount;
    bool mirrored;
    bool shadowed;
  };
  struct Placement {
    Vector4 rows[3];
  };
  struct Order {
    std::uint64_t key;
    std::uint32_t item;
    bool operator<(const Order& o) const { return key != o.key ? key < o.key : item < o.item; }
  };

  std::vector<Item> items;
  std::vector<Order> order;
  std::vector<Placement> placements;
  std::vector<Vector4> boneRows;
  std::vector<Vertex> vertices;

private:
  Item& add(const Material* material, const Mesh* mesh, const Vector3& center, int order);
};

}  // namespace engine
