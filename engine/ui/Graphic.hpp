#pragma once

#include "engine/graphics/Material.hpp"
#include "engine/graphics/UiDrawList.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Tween.hpp"

#include <vector>

namespace engine {

class Canvas;
class RectTransform;
struct CanvasContents;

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
  // The vertices hold the graphic's own colour already; otherwise they are multiplied with it.
  bool colored = false;

  void clear();
  // What is added next belongs to this texture.
  void use(const Asset<Texture>& texture);
  void addQuad(const Rect& area, const Rect& uv, const Color& color);
  // A fan around the first corner.
  void addPolygon(const UiVertex* corners, std::size_t count);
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

  RectTransform* rectTransform() const;
  // The nearest above; none outside of every canvas.
  Ref<Canvas> canvas() const;
  // Its rectangle in its own space; empty at the origin without a RectTransform.
  Rect area() const;

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { changeLook(true); }

  FIELDS(color_, raycastTarget_, material_)

protected:
  // Fills the empty mesh for `area()`; `pixelsPerUnit` tells how fine the text must be.
  virtual void fill(GraphicMesh& mesh, float pixelsPerUnit) = 0;
  // The next frame asks `fill` again; a layout group may want to know what else changed.
  void changeLook(bool changesSize = false);

private:
  friend struct CanvasContents;
  void onPlacementChanged() override;
  CanvasContents* contents();
  const GraphicMesh& currentMesh(float pixelsPerUnit);
  Color shownColor(float groupAlpha) const;

  Color color_;
  Color tint_;
  Asset<Material> material_;
  bool raycastTarget_ = true;
  bool lookChanged_ = true;
  bool listening_ = false;
  TweenHandle fade_;
  Ref<Canvas> canvas_;  // that draws it, as far as known
  GraphicMesh mesh_;
  Rect meshArea_;
  float meshPixelsPerUnit_ = 0;
};

}  // namespace engine
