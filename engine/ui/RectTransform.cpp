/*
 * Derives a rectangle from anchors, pivot, anchored position and size delta each time it is read,
 * asking the parent for its own on the way. The setters for anchors, pivot and size delta share
 * one path: an actual change invalidates the transform, is reported to the canvas and runs an
 * aspect ratio fitter on the same object. A new anchored position just invalidates, since it
 * leaves the size alone.
 */
#include "engine/ui/RectTransform.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/CanvasContents.hpp"
#include "engine/ui/Layout.hpp"

namespace engine {
namespace {

const RectTransform* asRect(Ref<Transform> transform) {
  const Transform* const found = transform.get();
  return found && found->isA<RectTransform>() ? static_cast<const RectTransform*>(found) : nullptr;
}

Rect parentRect(const Transform& transform) {
  const RectTransform* const parent = asRect(transform.parent());
  return parent ? parent->rect() : Rect();
}

}  // namespace

Vector2 RectTransform::size() const {
  // If both anchors are the same, the size of the parent does not matter.
  if (anchorMin_ == anchorMax_) return sizeDelta_;
  // Climbs until it meets equal anchors or a parent that is no RectTransform. A parent 200 wide,
  // anchors at 0 and 1 and a size delta of -20 give 180.
  const RectTransform* const above = asRect(parent());
  return above ? above->size() * (anchorMax_ - anchorMin_) + sizeDelta_ : sizeDelta_;
}

Rect RectTransform::rect() const {
  const Vector2 own = size();
  // The pivot is the origin, so a width of 100 with a pivot of 0.25 reaches from -25 to 75.
  return {-own.x * pivot_.x, -own.y * pivot_.y, own.x, own.y};
}

std::array<Vector3, 4> RectTransform::worldCorners() const {
  const Rect own = rect();
  const Matrix4& toWorld = localToWorld();
  return {toWorld.point({own.x, own.y, 0}),
      toWorld.point({own.x, own.top(), 0}),
      toWorld.point({own.right(), own.top(), 0}),
      toWorld.point({own.right(), own.y, 0})};
}

// The pivot's place if the anchored position is zero.
Vector2 RectTransform::anchorPoint() const {
  const Rect above = parentRect(*this);
  const Vector2 between = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_;
  return Vector2(above.x, above.y) + above.size() * between;
}

Vector3 RectTransform::followedPosition() const {
  return {anchorPoint() + anchoredPosition_, Transform::followedPosition().z};
}
// The inverse of `followedPosition`, so that a position set directly survives the next computation
// from the anchors.
void RectTransform::onLocalPositionSet(const Vector3& position) { anchoredPosition_ = position.xy() - anchorPoint(); }
void RectTransform::onChildrenChanged() { CanvasContents::changeStructure(*this); }

void RectTransform::onFieldsWritten() {
  invalidate();
  CanvasContents::changeStructure(*this);
  if (auto* const fitter = object().findComponent(engine::classInfo<AspectRatioFitter>()))
    static_cast<AspectRatioFitter*>(fitter)->apply();
}

void RectTransform::change(Vector2& value, Vector2 to) {
  if (value == to) return;
  value = to;
  onFieldsWritten();
}

void RectTransform::setAnchorMin(Vector2 fraction) { change(anchorMin_, fraction); }
void RectTransform::setAnchorMax(Vector2 fraction) { change(anchorMax_, fraction); }
void RectTransform::setPivot(Vector2 fraction) { change(pivot_, fraction); }
void RectTransform::setSizeDelta(Vector2 size) { change(sizeDelta_, size); }

void RectTransform::setAnchoredPosition(Vector2 position) {
  if (anchoredPosition_ == position) return;
  anchoredPosition_ = position;
  invalidate();
}

void RectTransform::setOffsetMin(Vector2 offset) {
  const Vector2 moved = offset - offsetMin();
  setSizeDelta(sizeDelta_ - moved);
  // Keeps the upper right corner in place. With pivot 0.5, size delta 100 and position 0, moving
  // the offset from -50 to -30 gives size delta 80 and position 10, and `offsetMax` stays 50.
  setAnchoredPosition(anchoredPosition_ + moved * (Vector2(1, 1) - pivot_));
}

void RectTransform::setOffsetMax(Vector2 offset) {
  const Vector2 moved = offset - offsetMax();
  setSizeDelta(sizeDelta_ + moved);
  setAnchoredPosition(anchoredPosition_ + moved * pivot_);
}

// The part that comes from the anchors cancels out: size delta -20 at size 180 becomes -50 for a
// size of 150.
void RectTransform::setSize(Vector2 size) { setSizeDelta(sizeDelta_ + size - this->size()); }

COMPONENT(RectTransform, Transform);

}  // namespace engine
