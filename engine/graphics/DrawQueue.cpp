/*
 * Collects what a camera draws as items, with placements, bone rows and vertices in flat arrays
 * that the items refer to by index. Each item is paired with an Order entry, whose 64-bit key
 * decides the sequence, so the items themselves need not move. `eye`, `forward` and `shadowed`
 * must be set before adding, because they are used at that moment.
 */
#include "engine/graphics/DrawQueue.hpp"

#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/UiDrawList.hpp"

#include <algorithm>
#include <bit>

namespace engine {

namespace {

constexpr int firstTransparentQueue = 2500;

// The bits of a float that is not negative, taken as a whole number, have the same order as the floats.
std::uint64_t ordered(float distance) { return std::bit_cast<std::uint32_t>(std::max(0.0f, distance)); }

// The top 16 bits hold the render queue. Below it, transparent items have 16 bits of sorting order
// and 32 of distance; solid ones have 4 bits of distance step, 16 of material, 16 of mesh and 12
// of finer distance.
std::uint64_t sortKey(const Material* material, const Mesh* mesh, float distance, int order) {
  const int queue = material ? std::clamp(material->renderQueue(), 0, 0xffff) : 3000;
  const std::uint64_t first = static_cast<std::uint64_t>(queue) << 48;
  if (queue >= firstTransparentQueue) {
    // The shift keeps negative orders below positive ones without a sign: -1 becomes 0x7fff and 0
    // becomes 0x8000.
    const auto layer = static_cast<std::uint64_t>(std::clamp(order, -0x8000, 0x7fff) + 0x8000);
    // Subtracting the distance gives farther items the smaller key, so they come first.
    return first | layer << 32 | (0xffffffffu - ordered(distance));
  }
  // Roughly from front to back. Items at a similar distance are ordered by material and mesh, so that neighbours can be
  // drawn in one call.
  const auto step =
      static_cast<std::uint64_t>(std::bit_width(static_cast<std::uint32_t>(std::max(0.0f, distance) / 16)));
  const auto id = [](const Object* object) {
    return object ? static_cast<std::uint64_t>(object->instanceId()) & 0xffff : 0;
  };
  // The steps double in width: a distance of 10 gives 0, 20 gives 1, 40 gives 2 and 100 gives 3.
  return first | std::min<std::uint64_t>(step, 15) << 44 | id(material) << 28 | id(mesh) << 12 |
         (ordered(distance) >> 20 & 0xfff);
}

}  // namespace

DrawQueue::Item& DrawQueue::add(const Material* material, const Mesh* mesh, const Vector3& center, int sortingOrder) {
  const float distance = (center - eye).dot(forward);
  order.push_back({sortKey(material, mesh, distance, sortingOrder), static_cast<std::uint32_t>(items.size())});
  Item& item = items.emplace_back();
  item = {};
  item.mesh = mesh;
  item.material = material;
  item.firstBone = -1;
  item.shadowed = shadowed;
  return item;
}

void DrawQueue::addMesh(const Mesh& mesh,
    int subMesh,
    const Matrix4& placement,
    const Material& material,
    const Vector3& center,
    int sortingOrder) {
  Item& item = add(&material, &mesh, center, sortingOrder);
  item.subMesh = static_cast<std::uint32_t>(subMesh);
  // A negative determinant means that the placement mirrors the mesh, which reverses the winding
  // of its triangles.
  item.mirrored = placement.determinant() < 0;
  item.placement = static_cast<std::uint32_t>(placements.size());
  const float* m = placement.m;
  placements.push_back({{{m[0], m[4], m[8], m[12]}, {m[1], m[5], m[9], m[13]}, {m[2], m[6], m[10], m[14]}}});
}

std::span<Vector4> DrawQueue::addBones(int count) {
  const std::size_t first = boneRows.size();
  // Growing may move the rows, which invalidates spans returned earlier.
  boneRows.resize(first + static_cast<std::size_t>(count) * 3);
  return std::span(boneRows).subspan(first);
}

void DrawQueue::addSkinnedMesh(const Mesh& mesh,
    int subMesh,
    std::span<const Vector4> bones,
    const Material& material,
    const Vector3& center,
    int sortingOrder) {
  addMesh(mesh, subMesh, Matrix4(), material, center, sortingOrder);
  // Counts in bones, not rows: a span that starts at row 6 gives bone 2. This works only if
  // `bones` points into `boneRows`.
  items.back().firstBone = static_cast<std::int32_t>((bones.data() - boneRows.data()) / 3);
}

std::span<DrawQueue::Vertex> DrawQueue::addQuads(
    int count, const Material& material, const Texture* picture, const Vector3& center, int sortingOrder) {
  Item& item = add(&material, nullptr, center, sortingOrder);
  item.picture = picture;
  item.placement = static_cast<std::uint32_t>(vertices.size());
  item.quadCount = static_cast<std::uint32_t>(count);
  vertices.resize(vertices.size() + static_cast<std::size_t>(count) * 4);
  return std::span(vertices).subspan(item.placement);
}

// Only the address is kept, so the layer must outlive its item in the queue.
void DrawQueue::addUi(const UiLayer& layer) { add(nullptr, nullptr, layer.position, layer.order).ui = &layer; }

void DrawQueue::keepSolid() {
  constexpr std::uint64_t firstSolidQueue = 2000;
  // Only order entries go. The items stay, so that the indices in the remaining entries still fit.
  std::erase_if(order, [](const Order& entry) {
    const std::uint64_t queue = entry.key >> 48;
    return queue < firstSolidQueue || queue >= firstTransparentQueue;
  });
}

void DrawQueue::clear() {
  items.clear();
  order.clear();
  placements.clear();
  boneRows.clear();
  vertices.clear();
}

void UiDrawList::clear() {
  vertices.clear();
  indices.clear();
  batches.clear();
}

}  // namespace engine
