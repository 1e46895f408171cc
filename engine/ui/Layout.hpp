#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Alignment.hpp"
#include "engine/ui/RectTransform.hpp"

// Layouts are applied before the next drawing or hit test if something has changed, from the top of the tree down.
namespace engine {

struct Padding {
  float left = 0, right = 0, top = 0, bottom = 0;
  constexpr bool operator==(const Padding&) const = default;
  FIELDS(left, right, top, bottom)
};

// What its object asks of the layout group above it. A value below 0 asks for nothing.
class LayoutElement : public Behaviour {
public:
  bool ignoreLayout() const { return ignoreLayout_; }
  Vector2 minSize() const { return {minWidth_, minHeight_}; }
  float preferredWidth() const { return preferredWidth_; }
  float preferredHeight() const { return preferredHeight_; }
  void setPreferredHeight(float height);
  // The object's shares of the space that is left over.
  Vector2 flexible() const { return {flexibleWidth_, flexibleHeight_}; }

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override;

  FIELDS(ignoreLayout_, minWidth_, minHeight_, preferredWidth_, preferredHeight_, flexibleWidth_, flexibleHeight_)

private:
  bool ignoreLayout_ = false;
  float minWidth_ = -1;
  float minHeight_ = -1;
  float preferredWidth_ = -1;
  float preferredHeight_ = -1;
  float flexibleWidth_ = 0;
  float flexibleHeight_ = 0;
};

// Places the active children of its object inside its rectangle.
class LayoutGroup : public Behaviour {
public:
  const Padding& padding() const { return padding_; }
  void setPadding(const Padding& padding);
  // Where the children stand if space is left over.
  Alignment alignment() const { return alignment_; }

  // Places the children at once, for callers that cannot wait for the next drawing.
  virtual void arrange() = 0;
  // The size that the children need together, with the padding.
  virtual Vector2 preferredSize() const = 0;

  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override;

  FIELDS(padding_, alignment_)

protected:
  Rect innerArea() const;

  Padding padding_;
  Alignment alignment_ = Alignment::TopLeft;
};

// Places the children one after the other, in a row or a column.
class LineLayout : public LayoutGroup {
public:
  float spacing() const { return spacing_; }
  void setSpacing(float spacing);

  void arrange() override;
  Vector2 preferredSize() const override;

  FIELDS(spacing_, sizeChildren_, stretch_, reversed_)

protected:
  explicit LineLayout(bool vertical) : vertical_(vertical) {}

private:
  bool vertical_;
  float spacing_ = 0;
  bool sizeChildren_ = false;  // gives the children their preferred sizes; otherwise they keep their own
  bool stretch_ = false;       // also gives them the space that is left over
  bool reversed_ = false;
};

class HorizontalLayout : public LineLayout {
public:
  HorizontalLayout() : LineLayout(false) {}
};

class VerticalLayout : public LineLayout {
public:
  VerticalLayout() : LineLayout(true) {}
};

// Places the children in cells of the same size.
class GridLayout : public LayoutGroup {
public:
  ENUM_IN_CLASS(Constraint, std::uint8_t, Flexible, Columns, Rows)

  Vector2 cellSize() const { return cellSize_; }
  void setCellSize(Vector2 size);
  Vector2 spacing() const { return spacing_; }
  void setSpacing(Vector2 spacing);
  // With `Columns` or `Rows`, `constraintCount` is their number. With `Flexible` there are as many columns as fit.
  Constraint constraint() const { return constraint_; }
  void setConstraint(Constraint constraint);
  int constraintCount() const { return constraintCount_; }
  void setConstraintCount(int count);

  void arrange() override;
  Vector2 preferredSize() const override;

  FIELDS(cellSize_, spacing_, constraint_, constraintCount_, columnsFirst_)

private:
  struct Shape {
    int columns, rows;
  };
  Shape shape(int children) const;

  Vector2 cellSize_{100, 100};
  Vector2 spacing_;
  Constraint constraint_ = Constraint::Flexible;
  bool columnsFirst_ = false;  // fills column after column
  std::int32_t constraintCount_ = 2;
};

// Keeps the proportions of a rectangle. It acts at once when the fitter or the rectangle changes, and before the next
// drawing when the parent has changed.
class AspectRatioFitter : public Behaviour {
public:
  ENUM_IN_CLASS(Mode, std::uint8_t, None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent)

  Mode mode() const { return mode_; }
  void setMode(Mode mode);
  // Width divided by height.
  float aspectRatio() const { return aspectRatio_; }
  void setAspectRatio(float ratio);
  void apply();

  void onEnable() override;
  void onFieldsWritten() override;

  FIELDS(mode_, aspectRatio_)

private:
  Mode mode_ = Mode::None;
  bool applying_ = false;
  float aspectRatio_ = 1;
};

// Gives a rectangle the size that its layout element, layout group or label prefers.
class ContentSizeFitter : public Behaviour {
public:
  void apply();

  void onEnable() override;
  void onFieldsWritten() override;

  FIELDS(horizontal_, vertical_)

private:
  bool horizontal_ = false;
  bool vertical_ = false;
};

}  // namespace engine
