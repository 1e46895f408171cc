#pragma once

#include "engine/graphics/Material.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

#include <cstdint>
#include <vector>

namespace engine {

class DrawQueue;

// The base of all that is drawn at its object's place while it is active and enabled.
class Renderer : public Behaviour, private TransformListener {
public:
  // One for each submesh; the last serves the rest.
  const std::vector<Asset<Material>>& sharedMaterials() const { return materials_; }
  void setSharedMaterials(std::vector<Asset<Material>> materials);
  Asset<Material> sharedMaterial() const { return materials_.empty() ? nullptr : materials_.front(); }
  void setSharedMaterial(const Asset<Material>& material);
  // Its own: copied from the shared one on first use. None without one.
  Asset<Material> material();
  void setMaterial(const Asset<Material>& material) { setSharedMaterial(material); }

  // In the world.
  const Bounds& bounds() const;
  // In the own space, in place of what the shape gives; for shapes that move by themselves.
  void setLocalBounds(const Bounds& bounds);
  // Whether a camera had it in view in this frame or the last.
  bool isVisible() const;

  // Among transparent things of one queue the higher order comes in front.
  std::int32_t sortingOrder = 0;
  // Where the light has shadows; only solid things do.
  bool castsShadow = true;

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { shapeChanged(); }

  FIELDS(materials_, sortingOrder, castsShadow)

protected:
  Renderer() = default;
  // Of the shape in its own space.
  virtual Bounds shapeBounds() const = 0;
  // The same in the world, for shapes that don't simply follow the transform.
  virtual Bounds worldBounds() const;
  // Adds what is to be drawn; once a frame for each camera that sees it, and for its shadows.
  virtual void draw(DrawQueue& queue) = 0;
  // Once a frame before drawing, for restless ones.
  virtual void advanceFrame() { shapeChanged(); }
  void shapeChanged() { boundsOld_ = true; }
  // The material for a part of the shape; the standard one where none was given.
  const Material& materialFor(int part, std::string_view standardShader = "Lit") const;

  // Its shape changes from frame to frame.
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
  std::int32_t seenInFrame_ = -2;
};

}  // namespace engine
