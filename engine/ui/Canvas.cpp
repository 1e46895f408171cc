/*
 * Holds the settings of canvases, groups and raycasters and reports their changes to
 * CanvasContents. Most setters store a value and mark the canvases above as changed; the graphics
 * are gathered again later, when CanvasContents next needs them. A topmost canvas is also fitted
 * to the screen at once.
 */
#include "engine/ui/Canvas.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/CanvasContents.hpp"
#include "engine/ui/Screen.hpp"

#include <cmath>

namespace engine {

Canvas::Canvas() : contents_(std::make_unique<CanvasContents>()) {}
// Defined here because the header only declares CanvasContents, and unique_ptr needs the whole
// type to delete it.
Canvas::~Canvas() = default;

RectTransform* Canvas::rectTransform() const {
  return transform().isA<RectTransform>() ? static_cast<RectTransform*>(&transform()) : nullptr;
}

// Climbs up to the root of the tree and does not stop at the first canvas found, so the last one
// found is the topmost.
Canvas& Canvas::rootCanvas() {
  Canvas* topmost = this;
  for (Transform* at = transform().parent().get(); at; at = at->parent().get())
    if (auto* const canvas = static_cast<Canvas*>(at->object().findComponent(engine::classInfo<Canvas>())))
      topmost = canvas;
  return *topmost;
}

float Canvas::scaleFactor() const {
  if (referenceResolution_.x <= 0 || referenceResolution_.y <= 0) return 1;
  // If the screen has twice the reference width but exactly the reference height, match 0.5 gives
  // 2^0.5 = 1.41.
  const float byWidth = static_cast<float>(Screen::width()) / referenceResolution_.x;
  const float byHeight = static_cast<float>(Screen::height()) / referenceResolution_.y;
  // Interpolates on a logarithmic scale: half way between the factors 2 and 1/2 lies 1.
  return std::exp2(lerp(std::log2(byWidth), std::log2(byHeight), match_));
}

void Canvas::onFieldsWritten() {
  if (&rootCanvas() == this) CanvasContents::fit(*this);
  CanvasContents::changeStructure(transform());
}

void Canvas::setMode(Mode mode) {
  mode_ = mode;
  onFieldsWritten();
}
void Canvas::setCamera(Ref<Camera> camera) {
  camera_ = camera;
  onFieldsWritten();
}
void Canvas::setPlaneDistance(float metres) {
  planeDistance_ = metres;
  onFieldsWritten();
}
// Needs no mark, because the order is read afresh whenever the canvases are sorted.
void Canvas::setSortingOrder(int order) { sortingOrder_ = order; }
void Canvas::setOverrideOrder(bool on) {
  // The search for canvases above stops at one with an order of its own. Marking before and after
  // the change reaches the outer canvases in both directions: they lose these graphics or get them
  // back.
  CanvasContents::changeStructure(transform());
  overrideOrder_ = on;
  CanvasContents::changeStructure(transform());
}
void Canvas::setReferenceResolution(Vector2 units) {
  referenceResolution_ = units;
  onFieldsWritten();
}
void Canvas::setMatch(float match) {
  match_ = match;
  onFieldsWritten();
}

void Canvas::onCreate() {
  if (&rootCanvas() == this) CanvasContents::fit(*this);
}
void Canvas::onEnable() {
  CanvasContents::add(*this);
  // Set directly, because changeStructure does nothing for templates or while layouts are
  // arranged.
  contents_->structureChanged = true;
  CanvasContents::changeStructure(transform());
}
void Canvas::onDisable() {
  CanvasContents::remove(*this);
  CanvasContents::changeStructure(transform());
}

void CanvasGroup::setAlpha(float alpha) {
  // An equal value must not cost anything: a real change makes the canvas gather all its graphics
  // again, since each entry stores its final alpha.
  if (alpha_ == alpha) return;
  alpha_ = alpha;
  onFieldsWritten();
}
void CanvasGroup::setBlocksHits(bool blocks) {
  if (blocksHits_ == blocks) return;
  blocksHits_ = blocks;
  onFieldsWritten();
}
void CanvasGroup::onEnable() { onFieldsWritten(); }
void CanvasGroup::onDisable() { onFieldsWritten(); }
void CanvasGroup::onFieldsWritten() { CanvasContents::changeStructure(transform()); }

// The entries store which raycaster applies to them, and none if it is disabled.
void GraphicRaycaster::onEnable() { CanvasContents::changeStructure(transform()); }
void GraphicRaycaster::onDisable() { CanvasContents::changeStructure(transform()); }

COMPONENT(Canvas, Behaviour);
COMPONENT(CanvasGroup, Behaviour);
COMPONENT(GraphicRaycaster, Behaviour);

}  // namespace engine
