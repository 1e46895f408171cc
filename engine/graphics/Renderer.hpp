#pragma once

#include "engine/graphics/Material.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

#include <cstdint>
#include <vector>

namespace engine {

class DrawQueue;

// The base of everything that is drawn at the place of its object while it is active and enabled.
class Renderer : public Behaviour, private TransformListener {
public:
  // One material for each submesh; the last one serves all further submeshes.
  const std::vector<Asset<Material>>& sharedMaterials() const { return materials_; }
  void setSharedMaterials(std::vector<Asset<Material>> materials);
  Asset<Material> sharedMaterial() const { return materials_.empty() ? nullptr : materials_.front(); }
  void setSharedMaterial(const Asset<Material>& material);
  // The renderer's own material, which is copied from the shared one at the first call. Null if there is no shared one.
  Asset<Material> material();
  void setMaterial(const Asset<Material>& material) { setSharedMaterial(material); }

  // In world space.
  const Bounds& bounds() const;
  // Sets bounds in local space that replace those of the shape, for shapes that move by themselves.
  void setLocalBounds(const Bounds& bounds);

  // Of transparent objects in the same render queue, the one with the higher order is in front.
  std::int32_t sortingOrder = 0;
  // Whether it casts a shadow if the light has shadows. Only solid objects do.
  bool castsShadow = true;

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { shapeChanged(); }

  FIELDS(materials_, sortingOrder, castsShadow)

protected:
  Renderer() = default;
  // The bounds of the shape in local space.
  virtual Bounds shapeBounds() const = 0;
  // The bounds in world space. Override it for a shape that does not simply follow the transform.
  virtual Bounds worldBounds() const;
  // Adds the shape to a queue. Called once a frame for each camera that sees it, and for its shadow.
  virtual void draw(DrawQueue& queue) = 0;
  // Called once a frame before drawing if `restless_` is set.
  virtual void advanceFrame() { shapeChanged(); }
  void shapeChanged() { boundsOld_ = true; }
  // The material for a part of the shape, or the standard one if none was set.
  const Material& materialFor(int part, std::string_view standardShader = "Lit") const;

  // Set by shapes that change from frame to frame.
  bool restless_ = false;

private:
  friend class RenderWorld;
  friend class LodGroup;
  void onPlacementChanged() override { boundsOld_ = true; }

  std::vector<Asset<Material>> materials_;
  mutable Bounds bounds_;
  Bounds fixedBounds_;
  bool hasFixedBounds_ = false;
  mutable bool boundsOld_ = true;
  bool ownsMaterial_ = false;
  std::int32_t worldIndex_ = -1;
  bool hiddenByLod_ = false;
};

}  // namespace engine
