/*
 * Declares a renderer that holds one mesh; changing it through `setMesh` also reports the new
 * shape to the base class.
 */
#pragma once

#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Renderer.hpp"

namespace engine {

class MeshRenderer : public Renderer {
public:
  const Asset<Mesh>& mesh() const { return mesh_; }
  void setMesh(const Asset<Mesh>& mesh);

  FIELDS(mesh_)

protected:
  Bounds shapeBounds() const override;
  void draw(DrawQueue& queue) override;

private:
  Asset<Mesh> mesh_;
};

}  // namespace engine
