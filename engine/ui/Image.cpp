/*
 * Turns a sprite, or a plain rectangle, into triangles. Image::fill picks the texture, shrinks the
 * rectangle if the proportions must be kept, and then branches by mode: one quad, up to nine quads
 * for a sliced sprite, or a cropped shape for a filled one. All vertices are white, since the
 * graphic's colour is multiplied in later. Masks have no triangles of their own here and only
 * report that the structure of the canvas has changed.
 */
#include "engine/ui/Image.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/CanvasContents.hpp"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {
namespace {

// Maps points of a picture, as fractions of its size, to the rectangle that shows it.
struct Mapping {
  Rect area;
  Rect uv;

  // Position and texture coordinates come from the same fraction, so cutting a shape crops the
  // picture instead of squeezing it. With an area from x = 10 and 200 wide, the fraction 0.25
  // lands at x = 60.
  UiVertex vertex(Vector2 fraction) const {
    return {Vector3(area.x + area.width * fraction.x, area.y + area.height * fraction.y, 0),
        {uv.x + uv.width * fraction.x, uv.y + uv.height * fraction.y},
        fraction,
        Color::white};
  }
};

void addPart(GraphicMesh& mesh, const Mapping& mapping, Vector2 from, Vector2 to) {
  const UiVertex corners[] = {
      mapping.vertex(from), mapping.vertex({from.x, to.y}), mapping.vertex(to), mapping.vertex({to.x, from.y})};
  mesh.addPolygon(corners, 4);
}

// The point on the border of the unit square to which a clock's hand points after this part of a full turn.
Vector2 onBorder(float turn) {
  const float angle = turn * 2 * pi;
  // Sine is x and cosine is y, so a turn of 0 points up and grows clockwise.
  const Vector2 direction(std::sin(angle), std::cos(angle));
  // Dividing by the longer component stretches the direction to the square's border. An eighth of
  // a turn gives about (0.71, 0.71), which becomes the corner (1, 1). Both components cannot be 0
  // at once.
  const float longer = std::max(std::abs(direction.x), std::abs(direction.y));
  return Vector2(0.5f, 0.5f) + direction * (0.5f / longer);
}

// The fan consists of the centre, the middle of the top edge, each corner that the hand has
// passed, and the hand's end: at most 1 + 1 + 4 + 1 = 7 points. For 0.3 these are the centre,
// (0.5, 1), (1, 1) and about (1, 0.34).
void addRound(GraphicMesh& mesh, const Mapping& mapping, float amount, bool clockwise) {
  std::array<UiVertex, 7> fan;
  std::size_t count = 0;
  const auto add = [&](Vector2 point) {
    // Counterclockwise is the clockwise shape mirrored left to right. The picture itself is not
    // mirrored, because the texture coordinates follow the mirrored point.
    if (!clockwise) point.x = 1 - point.x;
    fan[count++] = mapping.vertex(point);
  };
  add({0.5f, 0.5f});
  add({0.5f, 1});
  // The comparison is strict, since at exactly 0.125 the hand's end is that corner and is added
  // below.
  for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f})
    if (corner < amount) add(onBorder(corner));
  add(onBorder(amount));
  mesh.addPolygon(fan.data(), count);
}

void addFilled(GraphicMesh& mesh, const Mapping& mapping, Image::Fill direction, float amount) {
  switch (direction) {
    case Image::Fill::LeftToRight: return addPart(mesh, mapping, {0, 0}, {amount, 1});
    case Image::Fill::RightToLeft: return addPart(mesh, mapping, {1 - amount, 0}, {1, 1});
    case Image::Fill::BottomToTop: return addPart(mesh, mapping, {0, 0}, {1, amount});
    case Image::Fill::TopToBottom: return addPart(mesh, mapping, {0, 1 - amount}, {1, 1});
    case Image::Fill::Clockwise: return addRound(mesh, mapping, amount, true);
    case Image::Fill::CounterClockwise: return addRound(mesh, mapping, amount, false);
  }
}

// Where a sliced sprite is cut along one axis: in the rectangle, and in the texture.
struct Cuts {
  float at[4];
  float uv[4];
};
Cuts cut(float start, float length, float uvStart, float uvLength, float pixels, float low, float high, float unit) {
  // If there is no room for both borders, they shrink together.
  const float room = (low + high) * unit;
  // Borders of 20 and 20 in a length of 30 get the factor 0.75, so each takes 15 and the middle
  // vanishes. The texture cuts stay where they are, so the borders are squeezed, not cropped.
  const float factor = room > length && room > 0 ? length / room : 1;
  return {{start, start + low * unit * factor, start + length - high * unit * factor, start + length},
      {uvStart, uvStart + uvLength * low / pixels, uvStart + uvLength * (1 - high / pixels), uvStart + uvLength}};
}

void addSliced(GraphicMesh& mesh, const Rect& area, const Sprite& sprite) {
  const Rect uv = sprite.uv();
  const Vector2 pixels = sprite.size();
  const Vector4 border = sprite.border;
  // Converts border pixels to local units: 100 pixels per unit give 1, and 200 give 0.5.
  const float unit = sprite.pixelsPerUnit > 0 ? 100 / sprite.pixelsPerUnit : 1;
  const Cuts x = cut(area.x, area.width, uv.x, uv.width, pixels.x, border.x, border.z, unit);
  const Cuts y = cut(area.y, area.height, uv.y, uv.height, pixels.y, border.y, border.w, unit);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) {
      const Rect part(x.at[column], y.at[row], x.at[column + 1] - x.at[column], y.at[row + 1] - y.at[row]);
      // A missing border or a middle without room leaves an empty piece, which needs no triangles.
      if (part.width <= 0 || part.height <= 0) continue;
      mesh.addQuad(
          part, {x.uv[column], y.uv[row], x.uv[column + 1] - x.uv[column], y.uv[row + 1] - y.uv[row]}, Color::white);
    }
}

// The largest rectangle with these proportions inside `area`, in its middle.
Rect fitInside(const Rect& area, Vector2 proportions) {
  // Without a positive size there are no proportions to keep, and the division below would fail.
  if (proportions.x <= 0 || proportions.y <= 0 || area.width <= 0 || area.height <= 0) return area;
  // The smaller factor lets both sides fit: 50 x 50 in 200 x 100 gets min(4, 2) = 2, thus 100 x
  // 100.
  const float factor = std::min(area.width / proportions.x, area.height / proportions.y);
  const Vector2 size = proportions * factor;
  const Vector2 corner = area.center() - size * 0.5f;
  return {corner.x, corner.y, size.x, size.y};
}

}  // namespace

void Image::fill(GraphicMesh& mesh, float) {
  const Sprite* const sprite = shownSprite().get();
  // Must come before any polygon, which joins the last part and its texture.
  mesh.use(sprite ? sprite->texture : nullptr);
  Mapping mapping{area(), sprite ? sprite->uv() : Rect(0, 0, 1, 1)};
  if (sprite && preserveAspect_) mapping.area = fitInside(mapping.area, sprite->size());
  switch (mode_) {
    case Mode::Sliced:
      // Without a sprite there are no borders, so the mode falls through to a plain quad.
      if (sprite) return addSliced(mesh, mapping.area, *sprite);
      [[fallthrough]];
    case Mode::Simple: return addPart(mesh, mapping, {0, 0}, {1, 1});
    case Mode::Filled:
      // An amount of 0 leaves the mesh empty. The clamp also covers values that were written as a
      // field, past the setter.
      if (fillAmount_ > 0) addFilled(mesh, mapping, fillDirection_, clamp01(fillAmount_));
  }
}

void Image::setSprite(Asset<Sprite> sprite) {
  if (sprite_ == sprite) return;
  sprite_ = std::move(sprite);
  // Called without `changesSize`, so a new sprite does not make layouts arrange again.
  changeLook();
}
void Image::setOverrideSprite(Asset<Sprite> sprite) {
  if (overrideSprite_ == sprite) return;
  overrideSprite_ = std::move(sprite);
  changeLook();
}
void Image::setMode(Mode mode) {
  mode_ = mode;
  changeLook();
}
void Image::setFillAmount(float amount) {
  amount = clamp01(amount);
  if (fillAmount_ == amount) return;
  fillAmount_ = amount;
  changeLook();
}
void Image::setPreserveAspect(bool on) {
  preserveAspect_ = on;
  changeLook();
}

void Mask::setShowGraphic(bool show) {
  showGraphic_ = show;
  onFieldsWritten();
}
void Mask::onEnable() { onFieldsWritten(); }
void Mask::onDisable() { onFieldsWritten(); }
// Masks affect other objects, not just the look of one graphic, so this reports a structure
// change.
void Mask::onFieldsWritten() { CanvasContents::changeStructure(transform()); }
void OutsideMask::onEnable() { CanvasContents::changeStructure(transform()); }
void OutsideMask::onDisable() { CanvasContents::changeStructure(transform()); }

COMPONENT(Image, Graphic);
COMPONENT(HitArea, Graphic);
COMPONENT(Mask, Behaviour);
COMPONENT(OutsideMask, Behaviour);

}  // namespace engine
