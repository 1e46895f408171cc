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

// Everything that one camera draws in a frame. Renderers add to it in any order. It is drawn by render queue: solid
// objects from front to back, transparent ones from back to front.
class DrawQueue {
public:
  struct Vertex {
    Vector3 position;
    Vector2 uv;
    Color32 color;
  };

  // Position and axes of the camera, for shapes that turn towards it.
  Vector3 eye, right, up, forward;
  // Set it while adding items that lie in the area of the shadow map.
  bool shadowed = false;

  // `center` decides the drawing order.
  void addMesh(const Mesh& mesh,
      int subMesh,
      const Matrix4& placement,
      const Material& material,
      const Vector3& center,
      int order = 0);
  // Adds three matrix rows for each bone and returns them. The caller writes the bone's placement times its bind pose.
  std::span<Vector4> addBones(int count);
  // `bones` must be the rows that addBones has just returned.
  void addSkinnedMesh(const Mesh& mesh,
      int subMesh,
      std::span<const Vector4> bones,
      const Material& material,
      const Vector3& center,
      int order = 0);
  // Adds quads and returns their vertices, which the caller writes: four for each quad, around its edge, in world
  // space.
  std::span<Vertex> addQuads(
      int count, const Material& material, const Texture* picture, const Vector3& center, int order = 0);
  void addUi(const UiLayer& layer);

  void clear();
  // Removes transparent items, and those that are drawn behind everything, such as the sky.
  void keepSolid();

  struct Item {
    const Mesh* mesh;
    const Material* material;
    const Texture* picture;
    const UiLayer* ui;
    std::uint32_t subMesh;
    std::uint32_t placement;  // index in `placements`; for quads the index of the first of `vertices`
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
