#pragma once

#include "engine/scene/Transform.hpp"

#include <array>

namespace engine {

// A rectangle on a screen. The anchors are fractions of the parent's rectangle, all other values are in canvas units.
// The placement is computed when it is read, so it is right in the same call in which a parent has changed.
class RectTransform : public Transform {
public:
  RectTransform() { positionFollows_ = true; }

  Vector2 anchorMin() const { return anchorMin_; }
  void setAnchorMin(Vector2 fraction);
  Vector2 anchorMax() const { return anchorMax_; }
  void setAnchorMax(Vector2 fraction);
  // The point, as a fraction of the rectangle, that has the transform's position and about which it rotates and scales.
  Vector2 pivot() const { return pivot_; }
  void setPivot(Vector2 fraction);
  // The pivot's distance from its place between the anchors.
  Vector2 anchoredPosition() const { return anchoredPosition_; }
  void setAnchoredPosition(Vector2 position);
  // The size of the rectangle minus that of the area between the anchors. If both anchors are the same, it is the size.
  Vector2 sizeDelta() const { return sizeDelta_; }
  void setSizeDelta(Vector2 size);
  // The distance of the lower left corner from `anchorMin`, and of the upper right corner from `anchorMax`.
  Vector2 offsetMin() const { return anchoredPosition_ - sizeDelta_ * pivot_; }
  void setOffsetMin(Vector2 offset);
  Vector2 offsetMax() const { return anchoredPosition_ + sizeDelta_ * (Vector2(1, 1) - pivot_); }
  void setOffsetMax(Vector2 offset);

  // In local space, whose origin is the pivot.
  Rect rect() const;
  Vector2 size() const;
  float width() const { return size().x; }
  float height() const { return size().y; }
  // Changes `sizeDelta` and leaves the anchors as they are.
  void setSize(Vector2 size);
  void setWidth(float width) { setSize({width, size().y}); }
  void setHeight(float height) { setSize({size().x, height}); }

  // Lower left, upper left, upper right, lower right.
  std::array<Vector3, 4> worldCorners() const;

  void onFieldsWritten() override;

  FIELDS(anchorMin_, anchorMax_, pivot_, anchoredPosition_, sizeDelta_)

protected:
  Vector3 followedPosition() const override;
  void onLocalPositionSet(const Vector3& position) override;
  void onChildrenChanged() override;

private:
  Vector2 anchorPoint() const;
  void change(Vector2& value, Vector2 to);

  Vector2 anchorMin_{0.5f, 0.5f};
  Vector2 anchorMax_{0.5f, 0.5f};
  Vector2 pivot_{0.5f, 0.5f};
  Vector2 anchoredPosition_;
  Vector2 sizeDelta_{100, 100};
};

}  // namespace engine
