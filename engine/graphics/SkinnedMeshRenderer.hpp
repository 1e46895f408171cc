#pragma once

#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Renderer.hpp"

#include <vector>

namespace engine {

// A mesh whose vertices follow bones. Without bones it is drawn like any other mesh.
class SkinnedMeshRenderer : public Renderer {
public:
  SkinnedMeshRenderer() { restless_ = true; }

  const Asset<Mesh>& sharedMesh() const { return mesh_; }
  void setSharedMesh(const Asset<Mesh>& mesh);

  // In the order of the mesh's bind poses.
  std::vector<Ref<Transform>> bones;

  // From 0 to 100. For a shape that the mesh does not have, reading returns 0 and setting does nothing.
  float blendShapeWeight(int index) const;
  void setBlendShapeWeight(int index, float weight);

  FIELDS(mesh_, bones, blendShapeWeights_)

  void onFieldsWritten() override {
    shapesOld_ = true;
    shapeChanged();
  }

protected:
  Bounds shapeBounds() const override;
  Bounds worldBounds() const override;
  void draw(DrawQueue& queue) override;

private:
  void applyShapes();

  Asset<Mesh> mesh_;
  std::vector<float> blendShapeWeights_;
  Asset<Mesh> shaped_;  // the mesh with its blend shapes applied
  bool shapesOld_ = true;
};

}  // namespace engine
