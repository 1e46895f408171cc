/*
 * Draws a mesh that follows bones and whose shape depends on weights. A new mesh or weight only
 * sets `shapesOld_`; the next `draw` has `applyShapes` rebuild `shaped_`, so several changes
 * before it cost one rebuild. `draw` uses `shaped_` if there is one and otherwise the shared
 * `mesh_`.
 */
#include "engine/graphics/SkinnedMeshRenderer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/DrawQueue.hpp"

#include <algorithm>

namespace engine {

COMPONENT(SkinnedMeshRenderer, Renderer);

void SkinnedMeshRenderer::setSharedMesh(const Asset<Mesh>& mesh) {
  mesh_ = mesh;
  // `applyShapes` reuses an existing copy, so the copy of the old mesh must go. The weights stay
  // and count by index for the new mesh.
  shaped_ = nullptr;
  shapesOld_ = true;
  shapeChanged();
}

float SkinnedMeshRenderer::blendShapeWeight(int index) const {
  return index >= 0 && index < static_cast<int>(blendShapeWeights_.size())
             ? blendShapeWeights_[static_cast<std::size_t>(index)]
             : 0;
}

void SkinnedMeshRenderer::setBlendShapeWeight(int index, float weight) {
  if (!mesh_ || index < 0 || index >= static_cast<int>(mesh_->blendShapes.size()) || blendShapeWeight(index) == weight)
    return;
  // Fits the list to the mesh; shapes that had no weight so far get 0.
  blendShapeWeights_.resize(mesh_->blendShapes.size());
  blendShapeWeights_[static_cast<std::size_t>(index)] = weight;
  shapesOld_ = true;
}

Bounds SkinnedMeshRenderer::shapeBounds() const { return mesh_ ? mesh_->safeBounds() : Bounds(); }

Bounds SkinnedMeshRenderer::worldBounds() const {
  const Bounds rest = Renderer::worldBounds();
  bool any = false;
  Bounds box;
  for (const Ref<Transform>& bone : bones) {
    if (!bone) continue;
    const Vector3 position = bone->position();
    // The first bone sets the box outright, so the box's initial value does not count.
    any ? box.include(position) : void(box = {position, position});
    any = true;
  }
  if (!any) return rest;
  // The skin reaches further than the bones. Half the figure's size at rest is more than enough.
  const float reach = rest.size().length() * 0.5f;
  // Example: a size at rest of 3 by 4 by 0 has the length 5, so each side moves out by 2.5.
  return {box.min - Vector3(reach, reach, reach), box.max + Vector3(reach, reach, reach)};
}

void SkinnedMeshRenderer::draw(DrawQueue& queue) {
  if (!mesh_) return;
  if (shapesOld_) {
    shapesOld_ = false;
    applyShapes();
  }
  const Mesh& mesh = shaped_ ? *shaped_ : *mesh_;
  const Vector3 center = bounds().center();
  // A bone needs its bind pose, so the shorter list decides.
  const std::size_t boneCount = std::min(bones.size(), mesh_->bindPoses.size());
  if (boneCount == 0) {
    for (int part = 0; part < mesh.subMeshCount(); ++part)
      queue.addMesh(mesh, part, transform().localToWorld(), materialFor(part), center, sortingOrder);
    return;
  }
  const auto rows = queue.addBones(static_cast<int>(boneCount));
  for (std::size_t i = 0; i < boneCount; ++i) {
    const Transform& bone = bones[i] ? *bones[i] : transform();
    // The bind pose takes a vertex into the bone's space, and the bone's matrix takes it from
    // there into the world.
    const Matrix4 placement = bone.localToWorld() * mesh_->bindPoses[i];
    const float* m = placement.m;
    // The matrix is stored in columns, but the vertex program takes dot products with rows, and
    // only three of them.
    for (std::size_t row = 0; row < 3; ++row) rows[i * 3 + row] = {m[row], m[4 + row], m[8 + row], m[12 + row]};
  }
  for (int part = 0; part < mesh.subMeshCount(); ++part)
    queue.addSkinnedMesh(mesh, part, rows, materialFor(part), center, sortingOrder);
}

// Applies the blend shapes to a copy of the mesh, because the original is shared.
void SkinnedMeshRenderer::applyShapes() {
  // An empty list counts as all zero too, so no copy is made.
  if (std::ranges::all_of(blendShapeWeights_, [](float weight) { return weight == 0; })) {
    shaped_ = nullptr;
    return;
  }
  if (!shaped_) shaped_ = mesh_->copy();
  // Starts from the original each time, or offsets would add up from one change to the next.
  shaped_->vertices = mesh_->vertices;
  shaped_->normals = mesh_->normals;
  const std::size_t count = std::min(blendShapeWeights_.size(), mesh_->blendShapes.size());
  for (std::size_t shape = 0; shape < count; ++shape) {
    const float share = blendShapeWeights_[shape] / 100;
    if (share == 0) continue;
    const BlendShape& offsets = mesh_->blendShapes[shape];
    for (std::size_t i = 0; i < std::min(offsets.vertices.size(), shaped_->vertices.size()); ++i)
      shaped_->vertices[i] += offsets.vertices[i] * share;
    for (std::size_t i = 0; i < std::min(offsets.normals.size(), shaped_->normals.size()); ++i)
      shaped_->normals[i] += offsets.normals[i] * share;
  }
  shaped_->upload();
}

}  // namespace engine
