/*
 * Puts one entry into the draw queue for each submesh, all with the same placement, centre and
 * sorting order. Without a mesh it queues nothing and reports empty bounds.
 */
#include "engine/graphics/MeshRenderer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/DrawQueue.hpp"

namespace engine {

COMPONENT(MeshRenderer, Renderer);

void MeshRenderer::setMesh(const Asset<Mesh>& mesh) {
  mesh_ = mesh;
  shapeChanged();
}

Bounds MeshRenderer::shapeBounds() const { return mesh_ ? mesh_->safeBounds() : Bounds(); }

void MeshRenderer::draw(DrawQueue& queue) {
  if (!mesh_) return;
  const Matrix4& placement = transform().localToWorld();
  for (int part = 0; part < mesh_->subMeshCount(); ++part)
    queue.addMesh(*mesh_, part, placement, materialFor(part), bounds().center(), sortingOrder);
}

}  // namespace engine
