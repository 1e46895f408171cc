#pragma once

#include "engine/graphics/Material.hpp"
#include "engine/graphics/UiDrawList.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

#include <vector>

namespace engine {

class Canvas;
class RectTransform;

// What a graphic looks like in its own space: kept until its look changes, so that moving it costs little.
struct GraphicMesh {
  struct Part {
    Asset<Texture> texture;
    std::uint32_t firstIndex = 0;
    std::uint32_t indexCount = 0;
  };
  std::vector<UiVertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<Part> parts;

  void clear();
  // What is added next belongs to this texture.
  void use(const Asset<Texture>& texture);
  void addQuad(const Rect& area, const Rect& uv, const Color& color);
  void addTriangle(const UiVertex& a, const UiVertex& b, const UiVertex& c);
};

// Something that a canvas shows or that takes hits. It is hit anywhere in its rectangle, however transparent it is.
class Graphic : public Behaviour, private TransformListener {
public:
  const Color& color() const { return color_; }
  void setColor(const Color& color);
  void setAlpha(float alpha) { setColor(color_.withAlpha(alpha)); }
  bool raycastTarget() const { return raycastTarget_; }
  void setRaycastTarget(bool on);
  // None: the standard one.
  const Asset<Material>& material() const { return material_; }
  void setMaterial(Asset<Material> material);

  // Colours it over its own colour: at once for 0 seconds. The colour itself stays as it is.
  void crossFadeColor(const Color& target, float seconds, bool ignoreTimeScale = true, bool withAlpha = true);
  void crossFadeAlpha(float alpha, float seconds, bool ignoreTimeScale = true);

  RectTransform* rectTransform() const;
  // The nearest above; none outside of every canvas.
  Ref<Canvas> canvas() const;
  // Its rectangle in its own space; empty at the origin without a RectTransform.
  Rect area() const;

  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;
  void onFieldsWritten() override { changeLook(); }

  FIELDS(color_, raycastTarget_, material_)

protected:
  // Fills the empty mesh for `area()`; `pixelsPerUnit` tells how fine the text must be.
  virtual void fill(GraphicMesh& mesh, float pixelsPerUnit) = 0;
  // The next frame asks `fill` again.
  void changeLook();
  Color shownColor() const { return color_ * tint_; }

private:
  friend struct CanvasContents;
  void onPlacementChanged() override;
  void fade(const Color& target, float seconds, bool ignoreTimeScale);
  void markCanvas() const;

  Color color_;
  Color tint_;
  Asset<Material> material_;
  bool raycastTarget_ = true;
  bool lookChanged_ = true;
  bool listening_ = false;
  std::uint32_t fadeNumber_ = 0;
  float meshPixelsPerUnit_ = 0;
  Vector2 meshSize_;
  mutable Ref<Canvas> canvas_;
  GraphicMesh mesh_;
};

}  // namespace engine
