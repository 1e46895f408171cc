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

// The triangles of a graphic in its local space. They are kept until its look changes, so that moving it costs little.
struct GraphicMesh {
  struct Part {
    Asset<Texture> texture;
    std::uint32_t firstIndex = 0;
    std::uint32_t indexCount = 0;
  };
  std::vector<UiVertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<Part> parts;
  // Whether the vertices already contain the graphic's colour. Otherwise they are multiplied with it.
  bool colored = false;

  void clear();
  // What is added from now on has this texture.
  void use(const Asset<Texture>& texture);
  void addQuad(const Rect& area, const Rect& uv, const Color& color);
  // Adds a fan of triangles around the first corner.
  void addPolygon(const UiVertex* corners, std::size_t count);
};

// The base of everything that a canvas shows or that can be hit. It is hit anywhere in its rectangle, also where it is
// transparent.
class Graphic : public Behaviour, private TransformListener {
public:
  const Color& color() const { return color_; }
  void setColor(const Color& color);
  void setAlpha(float alpha) { setColor(color_.withAlpha(alpha)); }
  bool raycastTarget() const { return raycastTarget_; }
  void setRaycastTarget(bool on);
  // Null: the standard material.
  const Asset<Material>& material() const { return material_; }
  void setMaterial(Asset<Material> material);

  // Multiplies the graphic with a second colour, which reaches `target` after `seconds`, or at once for 0. `color()`
  // stays the same.
  void crossFadeColor(const Color& target, float seconds, bool ignoreTimeScale = true, bool withAlpha = true);

  RectTransform* rectTransform() const;
  // The nearest canvas above, or null.
  Ref<Canvas> canvas() const;
  // The graphic's rectangle in local space. Without a RectTransform it is empty.
  Rect area() const;

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { changeLook(true); }

  FIELDS(color_, raycastTarget_, material_)

protected:
  // Fills the empty `mesh` for the rectangle `area()`. `pixelsPerUnit` decides the resolution of text.
  virtual void fill(GraphicMesh& mesh, float pixelsPerUnit) = 0;
  // Lets the next frame call `fill` again. With `changesSize`, layouts are arranged again, too.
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
  Ref<Canvas> canvas_;  // the canvas that draws it; null until it is looked up
  GraphicMesh mesh_;
  Rect meshArea_;
  float meshPixelsPerUnit_ = 0;
};

}  // namespace engine
