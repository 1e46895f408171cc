/*
 * Builds the triangles of a graphic and keeps them until an input changes. Setters, fades and
 * transform changes do no drawing: they raise flags in the graphic and in the contents of its
 * canvas. When currentMesh is asked for the triangles, it compares those flags, the rectangle and
 * the resolution with the last ones, and calls the subclass's fill only on a difference. The
 * colour is usually multiplied in afterwards by shownColor, so that a fade needs no new triangles.
 */
#include "engine/ui/Graphic.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/CanvasContents.hpp"

namespace engine {

void GraphicMesh::clear() {
  vertices.clear();
  indices.clear();
  parts.clear();
  colored = false;
}

// Neighbours with the same texture share one part. Because a part starts at the current end of the
// indices, parts follow each other without gaps.
void GraphicMesh::use(const Asset<Texture>& texture) {
  if (parts.empty() || parts.back().texture != texture)
    parts.push_back({texture, static_cast<std::uint32_t>(indices.size()), 0});
}

void GraphicMesh::addPolygon(const UiVertex* corners, std::size_t count) {
  // The last line needs a part to extend, so a polygon added before any `use` gets one without
  // texture.
  if (parts.empty()) use(nullptr);
  const auto first = static_cast<std::uint32_t>(vertices.size());
  vertices.insert(vertices.end(), corners, corners + count);
  // Indices count from the start of the whole mesh. Four corners added after 8 vertices give the
  // triangles 8, 9, 10 and 8, 10, 11.
  for (std::uint32_t i = 2; i < count; ++i) indices.insert(indices.end(), {first, first + i - 1, first + i});
  parts.back().indexCount = static_cast<std::uint32_t>(indices.size()) - parts.back().firstIndex;
}

void GraphicMesh::addQuad(const Rect& area, const Rect& uv, const Color& color) {
  const UiVertex corners[] = {
      {{area.x, area.y, 0}, {uv.x, uv.y}, {0, 0}, color},
      {{area.x, area.top(), 0}, {uv.x, uv.top()}, {0, 1}, color},
      {{area.right(), area.top(), 0}, {uv.right(), uv.top()}, {1, 1}, color},
      {{area.right(), area.y, 0}, {uv.right(), uv.y}, {1, 0}, color},
  };
  addPolygon(corners, 4);
}

RectTransform* Graphic::rectTransform() const {
  return transform().isA<RectTransform>() ? static_cast<RectTransform*>(&transform()) : nullptr;
}
Rect Graphic::area() const {
  const RectTransform* const rect = rectTransform();
  return rect ? rect->rect() : Rect();
}
Ref<Canvas> Graphic::canvas() const { return getComponentInParents<Canvas>(); }

CanvasContents* Graphic::contents() {
  // A disabled graphic reports to no canvas. Otherwise the canvas is looked up once and kept until
  // onEnable forgets it.
  if (!listening_) return nullptr;
  if (!canvas_) canvas_ = CanvasContents::ownerOf(transform());
  return canvas_ ? &CanvasContents::of(*canvas_) : nullptr;
}

void Graphic::changeLook(bool changesSize) {
  lookChanged_ = true;
  CanvasContents* const canvas = contents();
  if (!canvas) return;
  canvas->looksChanged = true;
  // `|=` keeps a change that was noted earlier in the frame.
  canvas->structureChanged |= changesSize && canvas->hasLayout;
}

void Graphic::onPlacementChanged() {
  if (CanvasContents* const canvas = contents()) canvas->looksChanged = true;
}

void Graphic::onEnable() {
  transform().addListener(*this);
  listening_ = true;
  canvas_ = nullptr;
  CanvasContents::changeStructure(transform());
}

void Graphic::onDisable() {
  transform().removeListener(*this);
  listening_ = false;
  CanvasContents::changeStructure(transform());
  // The canvas that has been drawing this graphic is marked directly, whatever now lies above the
  // transform.
  if (canvas_) CanvasContents::of(*canvas_).structureChanged = true;
}

const GraphicMesh& Graphic::currentMesh(float pixelsPerUnit) {
  const Rect area = this->area();
  if (lookChanged_ || area != meshArea_ || pixelsPerUnit != meshPixelsPerUnit_) {
    // Cleared before `fill`, so that a change made during it is still noticed next time.
    lookChanged_ = false;
    meshArea_ = area;
    meshPixelsPerUnit_ = pixelsPerUnit;
    mesh_.clear();
    fill(mesh_, pixelsPerUnit);
  }
  return mesh_;
}

Color Graphic::shownColor(float groupAlpha) const {
  // A coloured mesh already contains `color_`; multiplying by it again would apply it twice.
  const Color color = mesh_.colored ? tint_ : color_ * tint_;
  return color.withAlpha(color.a * groupAlpha);
}

void Graphic::setColor(const Color& color) {
  if (color_ == color) return;
  color_ = color;
  // Only a mesh with the colour in its vertices must be filled again.
  if (mesh_.colored) lookChanged_ = true;
  onPlacementChanged();
}
void Graphic::setRaycastTarget(bool on) { raycastTarget_ = on; }
void Graphic::setMaterial(Asset<Material> material) {
  material_ = std::move(material);
  onPlacementChanged();
}

void Graphic::crossFadeColor(const Color& target, float seconds, bool ignoreTimeScale, bool withAlpha) {
  fade_.cancel();
  // Starting from the present tint lets a fade that interrupts another go on without a jump.
  const Color from = tint_;
  const Color to = withAlpha ? target : target.withAlpha(tint_.a);
  const auto show = [this, from, to](float t) {
    tint_ = lerp(from, to, t);
    onPlacementChanged();
  };
  if (seconds <= 0) return show(1);
  fade_ = tweenValue(this, 0, 1, seconds, show, {.ease = Ease::Linear, .unscaled = ignoreTimeScale, .onDone = {}});
}

COMPONENT(Graphic, Behaviour);

}  // namespace engine
