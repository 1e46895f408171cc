/*
 * Turns text into glyph quads and answers questions about its size and links. Label::fill chooses
 * a font size, lets the TextLayout place the characters, and then adds outlines, glyphs and
 * underlines in that order, so that later ones cover earlier ones. The member `layout_` serves
 * both drawing and the search for links, and fittingSize also uses it for trials, so it must be
 * built again before its contents count. Setters go through `change`, which drops the remembered
 * preferred size and asks for new triangles and a new arrangement.
 */
#include "engine/ui/Label.hpp"

#include "engine/base/Registration.hpp"
#include "engine/content/Archive.hpp"
#include "engine/ui/CanvasContents.hpp"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

Asset<Font>& standard() {
  static Asset<Font> font;
  return font;
}

void addGlyph(GraphicMesh& mesh, const TextLayout::Character& character, const Color& color, Vector2 shift = {}) {
  const Glyph& glyph = *character.glyph;
  mesh.use(glyph.texture);
  // The pen stands on the base line, and the glyph's offset leads from there to its lower left
  // corner.
  const Vector2 corner = character.pen + glyph.offset * character.scale + shift;
  const Vector2 size = glyph.size * character.scale;
  // Italic glyphs are slanted about their base line. Bold ones are drawn twice, a little apart.
  const float slant = character.italic ? 0.2f : 0;
  // The shift is proportional to the height above the base line. A glyph from 5 below to 15 above
  // it moves by -1 at the bottom and by 3 at the top.
  const float low = (corner.y - character.pen.y) * slant;
  const float high = low + size.y * slant;
  for (int copy = 0; copy < (character.bold ? 2 : 1); ++copy) {
    // The second copy lies 3% of the font size further right, 1.2 units at size 40.
    const float x = corner.x + static_cast<float>(copy) * character.size * 0.03f;
    const UiVertex corners[] = {{{x + low, corner.y, 0}, {glyph.uv.x, glyph.uv.y}, {0, 0}, color},
        {{x + high, corner.y + size.y, 0}, {glyph.uv.x, glyph.uv.top()}, {0, 1}, color},
        {{x + high + size.x, corner.y + size.y, 0}, {glyph.uv.right(), glyph.uv.top()}, {1, 1}, color},
        {{x + low + size.x, corner.y, 0}, {glyph.uv.right(), glyph.uv.y}, {1, 0}, color}};
    mesh.addPolygon(corners, 4);
  }
}

// Draws copies of the glyph in a circle around it. The circle lies a little lower, which looks like light from above.
void addOutline(GraphicMesh& mesh, const TextLayout::Character& character, const Color& color) {
  constexpr int copies = 12;
  // Grows with the text up to size 100, where 7% reaches the limit of 7.
  const float width = std::min(character.size * 0.07f, 7.0f);
  for (int i = 0; i < copies; ++i) {
    const float angle = static_cast<float>(i) * (360 * degreesToRadians / copies);
    addGlyph(mesh, character, color, Vector2(std::cos(angle), std::sin(angle) - 0.3f) * width);
  }
}

}  // namespace

void Label::setStandardFont(Asset<Font> font) { standard() = std::move(font); }
const Asset<Font>& Label::standardFont() {
  // Loads on the first use, and again after the font was set to null.
  if (!standard()) standard() = Builtin::load<Font>("standard");
  return standard();
}

TextStyle Label::style(float size) const {
  return {font_ ? font_ : standardFont(), size, color(), alignment_, lineSpacing_, wrap_, richText_};
}

// Text grows almost evenly with its size. So instead of making glyphs of many sizes, this tries the full-sized text in
// larger rectangles. Glyphs have whole pixels, though, and at the size that is found a line may break elsewhere: the
// last loop checks that.
float Label::fittingSize(float pixelsPerUnit) const {
  constexpr float step = 0.5f;
  const Rect room = area();
  if (!autoSize_ || room.width <= 0 || room.height <= 0 || size_ <= minSize_) return size_;
  // Tests a smaller size by enlarging the box instead. For 20 instead of 40, the text of size 40
  // must fit a box twice as wide and high. The small tolerance absorbs rounding.
  const auto fits = [&](float size, float enlarged) {
    const Rect box{0, 0, room.width * enlarged, room.height * enlarged};
    layout_.build(text_, style(size), box, pixelsPerUnit);
    return !layout_.hasBrokenWord && layout_.size.x <= box.width + 0.01f && layout_.size.y <= box.height + 0.01f;
  };
  if (fits(size_, 1)) return size_;
  float low = minSize_, high = size_;
  // `high` has always failed the test; `low` has passed it or is still the untested minimum. From
  // 10 and 36, the gap of 26 is halved six times until it is about 0.4.
  while (high - low > step) {
    const float middle = (low + high) / 2;
    (fits(size_, size_ / middle) ? low : high) = middle;
  }
  while (low > minSize_ && !fits(low, 1)) low = std::max(low - step, minSize_);
  // May be the minimum even if the text does not fit there either.
  return low;
}

void Label::fill(GraphicMesh& mesh, float pixelsPerUnit) {
  const TextStyle style = this->style(fittingSize(pixelsPerUnit));
  // Needed although fittingSize has built layouts, since its last trial may have had another size
  // or box.
  layout_.build(text_, style, area(), pixelsPerUnit);
  // One colour for everything can be multiplied in later. Several colours, or an outline beside
  // the text, must go into the vertices.
  mesh.colored = layout_.hasColors || outline_.a > 0;
  const auto shows = [](const TextLayout::Character& character) {
    return character.glyph && character.glyph->size.x > 0;
  };
  // All outlines come before the first glyph. Otherwise the outline of one character would cover
  // its neighbour.
  if (outline_.a > 0)
    for (const TextLayout::Character& character : layout_.characters)
      if (shows(character)) addOutline(mesh, character, outline_);
  for (const TextLayout::Character& character : layout_.characters)
    if (shows(character)) addGlyph(mesh, character, mesh.colored ? character.color : Color::white);

  // Underlined neighbours on the same line and of the same colour share one bar. The inner loop
  // moves `i` too, so the outer one goes on after the run.
  for (std::size_t i = 0; i < layout_.characters.size(); ++i) {
    const TextLayout::Character& first = layout_.characters[i];
    if (!first.underlined) continue;
    const TextLayout::Character* last = &first;
    while (i + 1 < layout_.characters.size() && layout_.characters[i + 1].underlined &&
           layout_.characters[i + 1].line == first.line && layout_.characters[i + 1].color == first.color)
      last = &layout_.characters[++i];
    mesh.use(nullptr);
    // The bar's lower edge lies 14% of the first character's size below the base line, and it is
    // 6% thick: at size 50, 7 below and 3 thick.
    mesh.addQuad(
        {first.pen.x, first.pen.y - first.size * 0.14f, last->pen.x + last->advance - first.pen.x, first.size * 0.06f},
        {0, 0, 1, 1},
        mesh.colored ? first.color : Color::white);
  }
}

Vector2 Label::preferredSize(float width) const {
  // Only the result for the last width is remembered, so asking for two widths in turn builds the
  // layout each time.
  if (preferredKnown_ && preferredWidth_ == width) return preferred_;
  static TextLayout layout;  // static, to keep its memory; main thread only
  // Uses a separate layout, because `layout_` still belongs to the drawn text and its links.
  layout.build(text_, style(size_), {0, 0, width, 0}, 1);
  preferred_ = layout.size;
  preferredWidth_ = width;
  preferredKnown_ = true;
  return preferred_;
}

int Label::linkIndexAt(Vector2 screenPosition) {
  const auto point = CanvasContents::pointOn(transform(), screenPosition);
  CanvasContents::meshOf(*this);  // brings the layout up to date
  return point ? layout_.linkAt(*point) : -1;
}

std::string Label::linkAt(Vector2 screenPosition) {
  const int link = linkIndexAt(screenPosition);
  // The index must be checked first: -1 would turn into a huge one in the cast.
  return link < 0 ? std::string() : layout_.links[static_cast<std::size_t>(link)];
}

void Label::change() {
  // Must be dropped along with the look, or layouts would arrange with the size of the old text.
  preferredKnown_ = false;
  changeLook(true);
}

void Label::setText(std::string_view text) {
  if (text_ == text) return;
  text_ = text;
  change();
}
void Label::setFont(Asset<Font> font) {
  font_ = std::move(font);
  change();
}
void Label::setSize(float size) {
  if (size_ == size) return;
  size_ = size;
  change();
}
void Label::setAlignment(Alignment alignment) {
  alignment_ = alignment;
  change();
}
void Label::setLineSpacing(float factor) {
  lineSpacing_ = factor;
  change();
}
void Label::setRichText(bool on) {
  richText_ = on;
  change();
}
void Label::setAutoSize(bool on) {
  autoSize_ = on;
  change();
}

void Label::onEnable() {
  // The canvas is added before the base class starts to listen and reports the graphic, so that
  // there is one to find.
  if (!canvas()) {
    const Ref<Canvas> own = object().addComponent<Canvas>();
    own->setMode(Canvas::Mode::World);
  }
  Graphic::onEnable();
}

COMPONENT(Label, Graphic);

}  // namespace engine
