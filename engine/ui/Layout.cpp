/*
 * Computes the sizes and positions of children in lines and grids, and fits objects to their
 * content or to an aspect ratio. Changes to groups and elements only mark the canvas's structure;
 * `arrange` does the placing, and `preferredSize` lets an outer group measure an inner one. Both
 * walk the children through forEachPlaced, so they agree on which ones count and in which order.
 * Widths must be settled before the heights that depend on them, because wrapped text is measured
 * at its current width. Positions are computed from the upper left corner with y downwards, and
 * `place` converts them to anchors.
 */
#include "engine/ui/Layout.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/CanvasContents.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

template <class T> T* enabledOn(const SceneObject& object) {
  auto* const found = static_cast<T*>(object.findComponent(engine::classInfo<T>()));
  // A disabled component counts as missing, so the callers fall back as if it were not there.
  return found && found->enabled() ? found : nullptr;
}

// Calls `action` for the children that a group places, in their order.
template <class Action> void forEachPlaced(const Transform& group, Action action) {
  for (Transform* const child : group.children()) {
    // Looks only at the child's own active flag, so a group can be measured while something above
    // it is inactive.
    if (!child->object().activeSelf() || !child->isA<RectTransform>()) continue;
    const LayoutElement* const element = enabledOn<LayoutElement>(child->object());
    if (element && element->ignoreLayout()) continue;
    action(static_cast<RectTransform&>(*child), element);
  }
}

int countPlaced(const Transform& group) {
  int count = 0;
  forEachPlaced(group, [&](RectTransform&, const LayoutElement*) { ++count; });
  return count;
}

// The size along an axis, 0 for x or 1 for y, that the object's layout group or label needs. Returns nullopt if it has
// neither.
std::optional<float> contentSize(const RectTransform& rect, int axis) {
  // A group wins over a label on the same object.
  if (const auto* const group = enabledOn<LayoutGroup>(rect.object())) {
    const Vector2 size = group->preferredSize();
    return axis == 0 ? size.x : size.y;
  }
  // A wrapped label's height is measured at the rectangle's current width, so the width must be
  // set before axis 1 is asked for. Its own width is measured without wrapping.
  if (const auto* const label = enabledOn<Label>(rect.object()))
    return axis == 0 ? label->preferredSize().x : label->preferredSize(label->wrap() ? rect.width() : 0).y;
  return std::nullopt;
}

// A wish of 0 or more wins, a negative one means none. Then comes the content, and last the
// present size. The minimum applies to each of them: without a wish, a label that needs 80 gets
// 100 if that is its minimum.
float preferredSize(const RectTransform& rect, const LayoutElement* element, int axis) {
  const float wish = !element ? -1 : axis == 0 ? element->preferredWidth() : element->preferredHeight();
  const Vector2 least = element ? element->minSize() : Vector2();
  const float preferred = wish >= 0 ? wish : contentSize(rect, axis).value_or(axis == 0 ? rect.width() : rect.height());
  return std::max(preferred, axis == 0 ? least.x : least.y);
}

// For children that keep their own size. Content comes first, so that the aspect ratio is then
// applied to the fitted size.
void settle(const RectTransform& rect) {
  if (auto* const fitter = enabledOn<ContentSizeFitter>(rect.object())) fitter->apply();
  if (auto* const fitter = enabledOn<AspectRatioFitter>(rect.object())) fitter->apply();
}

// Places the upper left corner of a child at `corner`, measured from that of its parent, with y downwards.
void place(RectTransform& child, Vector2 corner) {
  // Read before the anchors change, since the size depends on them. Once both anchors are the same
  // point, the size delta is the size itself, so the child keeps it.
  const Vector2 size = child.size();
  const Vector2 pivot = child.pivot();
  child.setAnchorMin({0, 1});
  child.setAnchorMax({0, 1});
  child.setSizeDelta(size);
  // The anchored position is that of the pivot, with y upwards. A child of 100 x 40 with its pivot
  // in the middle and its corner at (10, 20) gets (60, -40).
  child.setAnchoredPosition({corner.x + size.x * pivot.x, -corner.y - size.y * (1 - pivot.y)});
}

template <class T> void change(LayoutGroup& group, T& value, const T& to) {
  // Setting the same value again must not cause another arrangement.
  if (value == to) return;
  value = to;
  group.onFieldsWritten();
}

}  // namespace

void LayoutElement::setPreferredHeight(float height) {
  preferredHeight_ = height;
  onFieldsWritten();
}
void LayoutElement::onEnable() { onFieldsWritten(); }
void LayoutElement::onDisable() { onFieldsWritten(); }
void LayoutElement::onFieldsWritten() { CanvasContents::changeStructure(transform()); }

void LayoutGroup::setPadding(const Padding& padding) { change(*this, padding_, padding); }
void LayoutGroup::onEnable() { onFieldsWritten(); }
void LayoutGroup::onDisable() { onFieldsWritten(); }
void LayoutGroup::onFieldsWritten() { CanvasContents::changeStructure(transform()); }

// The area inside the padding. Its origin is the upper left corner, with y downwards.
Rect LayoutGroup::innerArea() const {
  // Without a RectTransform the size counts as 0. Width and height can become negative if the
  // padding is larger than the object.
  const Vector2 size = transform().isA<RectTransform>() ? static_cast<RectTransform&>(transform()).size() : Vector2();
  return {
      padding_.left, padding_.top, size.x - padding_.left - padding_.right, size.y - padding_.top - padding_.bottom};
}

void LineLayout::setSpacing(float spacing) { change<float>(*this, spacing_, spacing); }

Vector2 LineLayout::preferredSize() const {
  float along = 0, across = 0;
  int count = 0;
  forEachPlaced(transform(), [&](RectTransform& child, const LayoutElement* element) {
    // Children that size themselves are brought up to date first, so measuring can change their
    // rectangles.
    if (!sizeChildren_) settle(child);
    const Vector2 size =
        sizeChildren_ ? Vector2(engine::preferredSize(child, element, 0), engine::preferredSize(child, element, 1))
                      : child.size();
    along += vertical_ ? size.y : size.x;
    across = std::max(across, vertical_ ? size.x : size.y);
    ++count;
  });
  // There is one gap fewer than children. The maximum keeps an empty group from subtracting one.
  along += spacing_ * static_cast<float>(std::max(count - 1, 0));
  return Vector2(padding_.left + padding_.right, padding_.top + padding_.bottom) +
         (vertical_ ? Vector2(across, along) : Vector2(along, across));
}

void LineLayout::arrange() {
  const Rect inner = innerArea();
  const float room = vertical_ ? inner.height : inner.width;
  const float roomAcross = vertical_ ? inner.width : inner.height;
  const auto alongOf = [&](Vector2 size) { return vertical_ ? size.y : size.x; };
  const auto acrossOf = [&](Vector2 size) { return vertical_ ? size.x : size.y; };

  // First sets the sizes, and across the line before along it, because the height of a text depends on its width.
  float used = 0, flexible = 0;
  int count = 0;
  forEachPlaced(transform(), [&](RectTransform& child, const LayoutElement* element) {
    if (sizeChildren_) {
      const int acrossAxis = vertical_ ? 0 : 1;
      // Stretched children fill the line's thickness; others get what they prefer.
      const float across = stretch_ ? roomAcross : engine::preferredSize(child, element, acrossAxis);
      vertical_ ? child.setWidth(across) : child.setHeight(across);
      // Asked for only now: in a vertical line the width has just been set, and a wrapped label
      // derives its height from it.
      const float along = engine::preferredSize(child, element, 1 - acrossAxis);
      vertical_ ? child.setHeight(along) : child.setWidth(along);
    } else {
      settle(child);
    }
    used += alongOf(child.size());
    // Negative weights count as 0 here and in the shares below, so that the shares add up to 1.
    if (element) flexible += std::max(0.0f, alongOf(element->flexible()));
    ++count;
  });
  if (count == 0) return;
  used += spacing_ * static_cast<float>(count - 1);

  // Negative if the children need more than there is. They are not shrunk then, but stick out
  // according to the alignment.
  float left = room - used;
  const bool stretches = sizeChildren_ && stretch_ && left > 0;
  const int column = columnOf(alignment_), row = rowOf(alignment_);
  float at = vertical_ ? inner.y : inner.x;
  // With 300 of room and 240 used, a factor of 1 shifts the start by 30, which centres the line.
  // When stretching, nothing is left to shift.
  if (!stretches) at += left * 0.5f * static_cast<float>(vertical_ ? row : column);
  // A reversed line starts at its far end and is laid out backwards, so the first child comes
  // last.
  if (reversed_) at += used + (stretches ? left : 0);

  forEachPlaced(transform(), [&](RectTransform& child, const LayoutElement* element) {
    if (stretches) {
      // Weights of 1 and 3 split 80 left units into 20 and 60. Children without a weight get
      // nothing, unless none has one: then all get equal parts.
      const float share = flexible > 0 ? std::max(0.0f, element ? alongOf(element->flexible()) : 0) / flexible
                                       : 1 / static_cast<float>(count);
      const float size = alongOf(child.size()) + left * share;
      vertical_ ? child.setHeight(size) : child.setWidth(size);
    }
    const Vector2 size = child.size();
    const float across = (vertical_ ? inner.x : inner.y) +
                         (roomAcross - acrossOf(size)) * 0.5f * static_cast<float>(vertical_ ? column : row);
    // Going backwards, `at` is the child's far edge, so its size is subtracted before placing.
    // Going forwards, it is added afterwards.
    if (reversed_) at -= alongOf(size);
    place(child, vertical_ ? Vector2(across, at) : Vector2(at, across));
    at += reversed_ ? -spacing_ : alongOf(size) + spacing_;
  });
}

void GridLayout::setCellSize(Vector2 size) { change(*this, cellSize_, size); }
void GridLayout::setSpacing(Vector2 spacing) { change(*this, spacing_, spacing); }
void GridLayout::setConstraint(Constraint constraint) { change(*this, constraint_, constraint); }
void GridLayout::setConstraintCount(int count) { change<std::int32_t>(*this, constraintCount_, count); }

GridLayout::Shape GridLayout::shape(int children) const {
  // Rounds up, so that an unfinished line counts: 7 children with 3 across need (7 + 2) / 3 = 3
  // lines.
  const auto lines = [children](int across) { return (children + across - 1) / across; };
  // At least 1, because it becomes a divisor.
  const int fixed = std::max(constraintCount_, 1);
  switch (constraint_) {
    case Constraint::Columns: return {fixed, lines(fixed)};
    case Constraint::Rows: return {lines(fixed), fixed};
    case Constraint::Flexible: break;
  }
  const float step = cellSize_.x + spacing_.x;
  // n columns have only n - 1 gaps, so one more gap is added to make each column a full step.
  // Cells of 100 with gaps of 10 in a width of 320 give 330 / 110 = 3. The tiny extra keeps
  // rounding from losing the last column.
  const float room = innerArea().width + spacing_.x + 0.001f;
  // Clamped before the cast, so that even a very narrow or wide group gives a usable number of
  // columns.
  const int columns = step > 0 ? static_cast<int>(clamp(room / step, 1, 10000)) : 1;
  return {columns, lines(columns)};
}

Vector2 GridLayout::preferredSize() const {
  // Measures the whole shape, including columns that stay empty: 2 children with 3 fixed columns
  // still ask for 3.
  const Shape shape = this->shape(countPlaced(transform()));
  const Vector2 cells(static_cast<float>(shape.columns), static_cast<float>(shape.rows));
  const Vector2 gaps(std::max(cells.x - 1, 0.0f), std::max(cells.y - 1, 0.0f));
  return Vector2(padding_.left + padding_.right, padding_.top + padding_.bottom) + cells * cellSize_ + gaps * spacing_;
}

void GridLayout::arrange() {
  const int count = countPlaced(transform());
  if (count == 0) return;
  const Shape shape = this->shape(count);
  const Rect inner = innerArea();
  // Only occupied lines count for the alignment. Two children in a row with space for four are
  // centred as a block of two.
  const int usedColumns = columnsFirst_ ? shape.columns : std::min(count, shape.columns);
  const int usedRows = columnsFirst_ ? std::min(count, shape.rows) : shape.rows;
  const Vector2 cells(static_cast<float>(usedColumns), static_cast<float>(usedRows));
  const Vector2 left = inner.size() - cells * cellSize_ - (cells - Vector2(1, 1)) * spacing_;
  const Vector2 start(inner.x + left.x * 0.5f * static_cast<float>(columnOf(alignment_)),
      inner.y + left.y * 0.5f * static_cast<float>(rowOf(alignment_)));
  int index = 0;
  forEachPlaced(transform(), [&](RectTransform& child, const LayoutElement*) {
    // With 3 per line, child 5 lands in column 2, row 1 when rows are filled first, and in column
    // 1, row 2 when columns are.
    const int column = columnsFirst_ ? index / shape.rows : index % shape.columns;
    const int row = columnsFirst_ ? index % shape.rows : index / shape.columns;
    // Must precede `place`, which keeps the size that it finds.
    child.setSize(cellSize_);
    place(child, start + (cellSize_ + spacing_) * Vector2(static_cast<float>(column), static_cast<float>(row)));
    ++index;
  });
}

void AspectRatioFitter::setMode(Mode mode) {
  mode_ = mode;
  onFieldsWritten();
}
void AspectRatioFitter::setAspectRatio(float ratio) {
  aspectRatio_ = ratio;
  onFieldsWritten();
}
void AspectRatioFitter::onEnable() { onFieldsWritten(); }
void AspectRatioFitter::onFieldsWritten() {
  // Marks the structure for the canvas and also applies the ratio at once, so the rectangle is
  // right without waiting for an arrangement.
  CanvasContents::changeStructure(transform());
  apply();
}

void AspectRatioFitter::apply() {
  // `applying_` stops a nested call, should changing the rectangle below lead back here. A ratio
  // of 0 or less is ignored, since it is a divisor.
  if (applying_ || !enabled() || aspectRatio_ <= 0 || !transform().isA<RectTransform>()) return;
  applying_ = true;
  auto& rect = static_cast<RectTransform&>(transform());
  switch (mode_) {
    case Mode::None: break;
    case Mode::WidthControlsHeight: rect.setHeight(rect.width() / aspectRatio_); break;
    case Mode::HeightControlsWidth: rect.setWidth(rect.height() * aspectRatio_); break;
    case Mode::FitInParent:
    case Mode::EnvelopeParent: {
      rect.setAnchorMin({0, 0});
      rect.setAnchorMax({1, 1});
      rect.setAnchoredPosition({});
      // With the anchors in the parent's corners, the size is the parent's plus the delta, so the
      // difference gives the parent's size.
      const Vector2 parent = rect.size() - rect.sizeDelta();
      // In a parent of 400 x 300 with ratio 2, full height would need a width of 600, so the width
      // limits. Fitting keeps the width and sets the height to 200, a delta of -100. Enveloping
      // keeps the height and sets the width to 600, a delta of 200.
      const bool widthLimits = parent.x < parent.y * aspectRatio_;
      if (widthLimits == (mode_ == Mode::FitInParent))
        rect.setSizeDelta({0, parent.x / aspectRatio_ - parent.y});
      else
        rect.setSizeDelta({parent.y * aspectRatio_ - parent.x, 0});
    }
  }
  applying_ = false;
}

void ContentSizeFitter::onEnable() { onFieldsWritten(); }
void ContentSizeFitter::onFieldsWritten() { CanvasContents::changeStructure(transform()); }

void ContentSizeFitter::apply() {
  if (!transform().isA<RectTransform>()) return;
  auto& rect = static_cast<RectTransform&>(transform());
  const LayoutElement* const element = enabledOn<LayoutElement>(object());
  // The width goes first, because the height of a wrapped label on this object is measured at it.
  if (horizontal_) rect.setWidth(preferredSize(rect, element, 0));
  if (vertical_) rect.setHeight(preferredSize(rect, element, 1));
}

COMPONENT(LayoutElement, Behaviour);
COMPONENT(LayoutGroup, Behaviour);
COMPONENT(LineLayout, LayoutGroup);
COMPONENT(HorizontalLayout, LineLayout);
COMPONENT(VerticalLayout, LineLayout);
COMPONENT(GridLayout, LayoutGroup);
COMPONENT(AspectRatioFitter, Behaviour);
COMPONENT(ContentSizeFitter, Behaviour);

}  // namespace engine
