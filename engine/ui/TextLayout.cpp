/*
 * Turns a text with marks into placed characters, in three passes that build on each other. `read`
 * resolves the marks and gives each character its style, glyph and advance, `breakLines` divides
 * the characters into lines by these advances, and `place` measures the lines and sets the pens
 * inside the area. `linkAt` then searches the placed characters, so it needs a finished `build`.
 */
#include "engine/ui/TextLayout.hpp"

#include "engine/base/Hex.hpp"
#include "engine/base/Utf8.hpp"
#include "engine/graphics/Color32.hpp"

#include "engine/graphics/Texture.hpp"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

namespace engine {
namespace {

constexpr float worldGlyphPixels = 64;  // for text in the world, which is seen from any distance
constexpr float largestGlyphPixels = 200;

std::optional<Color> parseColor(std::string_view text) {
  static constexpr struct {
    std::string_view name;
    Color color;
  } named[] = {{"black", {0, 0, 0}},
      {"blue", {0, 0, 1}},
      {"green", {0, 0.5f, 0}},
      {"grey", {0.5f, 0.5f, 0.5f}},
      {"orange", {1, 0.65f, 0}},
      {"purple", {0.5f, 0, 0.5f}},
      {"red", {1, 0, 0}},
      {"white", {1, 1, 1}},
      {"yellow", {1, 0.92f, 0.02f}}};
  for (const auto& entry : named)
    if (entry.name == text) return entry.color;
  const auto parts = parseHexColor(text);
  if (!parts) return std::nullopt;
  const auto [red, green, blue, alpha] = *parts;
  return Color32(red, green, blue, alpha);
}

// Reads a size such as "20", or a share of `now` such as "50%".
std::optional<float> parseSize(std::string_view text, float now) {
  float value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  const std::string_view rest(end, static_cast<std::size_t>(text.data() + text.size() - end));
  // Written as a negation so that NaN is refused too. Trailing text other than a percent sign also
  // fails, so "20px" is no size.
  if (error != std::errc() || !(value > 0)) return std::nullopt;
  if (rest == "%") return now * value / 100;
  return rest.empty() ? std::optional(value) : std::nullopt;
}

// What the marks that are open at a character say about it.
struct Marks {
  std::vector<Color> colors;
  std::vector<float> sizes;
  std::vector<std::int32_t> links;
  int bold = 0, italic = 0, underlined = 0;

  void start(const TextStyle& style) {
    colors.assign(1, style.color);
    sizes.assign(1, style.size);
    links.assign(1, -1);
    bold = italic = underlined = 0;
  }

  // Applies the mark between < and >. Returns false if it is unknown.
  bool take(std::string_view mark, float fullSize, std::vector<std::string>& linkIds) {
    const bool closes = mark.starts_with('/');
    if (closes) mark.remove_prefix(1);
    const std::size_t equals = mark.find('=');
    const std::string_view name = mark.substr(0, equals);
    std::string_view value = equals == std::string_view::npos ? std::string_view() : mark.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);

    if (name == "b") return count(bold, closes);
    if (name == "i") return count(italic, closes);
    if (name == "u") return count(underlined, closes);
    if (name == "color") {
      if (closes) return leave(colors);
      auto color = parseColor(value);
      if (!color) return false;
      // Multiplies by the alpha of the style, not of the enclosing mark, so nested colors do not
      // fade further. An opaque red in a style with alpha 0.5 gets 0.5.
      color->a *= colors.front().a;
      colors.push_back(*color);
      return true;
    }
    if (name == "size") {
      if (closes) return leave(sizes);
      // Percentages refer to the style's size, so a 50% inside another 50% is still half of the
      // full size, not a quarter.
      const auto size = parseSize(value, fullSize);
      if (size) sizes.push_back(*size);
      return size.has_value();
    }
    if (name == "link") {
      if (closes) return leave(links);
      // The index that the id is about to get in `linkIds`; characters carry this index instead of
      // the id.
      links.push_back(static_cast<std::int32_t>(linkIds.size()));
      linkIds.emplace_back(value);
      return true;
    }
    return false;
  }

private:
  static bool count(int& open, bool closes) {
    // Stops at zero, or a stray closing mark would cancel the next opening one.
    open = std::max(0, open + (closes ? -1 : 1));
    return true;
  }
  template <class T> static bool leave(std::vector<T>& values) {
    if (values.size() > 1) values.pop_back();
    return true;
  }
};

bool isSpace(char32_t code) { return code == ' ' || code == '\t' || code == '\n' || code == 0x3000; }
// Scripts in which a line may break between any two characters.
bool isIdeograph(char32_t code) { return (code >= 0x2E80 && code < 0xFB00) || (code >= 0x20000 && code < 0x40000); }
bool closesPhrase(char32_t code) {
  return std::u32string_view(U"、。，．！？：；）」』】〉》ー").find(code) != std::u32string_view::npos;
}
// Spaces and hyphens stay at the end of the line they follow. Closing punctuation may not begin a
// line, so there is no break before it even between ideographs.
bool mayBreakBetween(char32_t left, char32_t right) {
  if (isSpace(left)) return true;
  if (left == '-' || left == 0xAD) return !isSpace(right);
  return (isIdeograph(left) || isIdeograph(right)) && !closesPhrase(right) && !isSpace(right);
}

// The metrics of a font at one size, in units.
struct Measure {
  float ascent, descent, lineHeight;
};
Measure measure(const TextLayout::Character& character, const Font* font) {
  if (!font) return {character.size * 0.8f, character.size * 0.2f, character.size * 1.2f};
  // Size divided by scale gives back the pixel size that `read` chose, so the metrics belong to
  // the same font size as the glyphs. The results are scaled back to units.
  const FontMetrics metrics = font->metrics(static_cast<int>(std::lround(character.size / character.scale)));
  return {metrics.ascent * character.scale, metrics.descent * character.scale, metrics.lineHeight * character.scale};
}

}  // namespace

void TextLayout::build(std::string_view text, const TextStyle& style, const Rect& area, float pixelsPerUnit) {
  read(text, style, pixelsPerUnit);
  // A width of 0 turns wrapping off; line breaks in the text still count.
  breakLines(style.wrap ? area.width : 0);
  place(style, area, pixelsPerUnit);
}

void TextLayout::read(std::string_view text, const TextStyle& style, float pixelsPerUnit) {
  static Marks marks;  // static, to keep its memory; main thread only
  marks.start(style);
  characters.clear();
  links.clear();
  hasColors = false;
  const Font* const font = style.font.get();

  while (!text.empty()) {
    Character character;
    // A < without a > after it is ordinary text.
    const std::size_t end = style.richText && text[0] == '<' ? text.find('>') : text.npos;
    const std::string_view mark = end == text.npos ? "" : text.substr(1, end - 1);
    if (mark == "br" || (!mark.empty() && marks.take(mark, style.size, links))) {
      text.remove_prefix(end + 1);
      if (mark != "br") continue;
      character.code = '\n';
    } else {
      character.code = takeCharacter(text);
    }
    // Dropped, so that a carriage return with a line feed makes one line break, not two.
    if (character.code == '\r') continue;

    character.size = marks.sizes.back();
    const float wanted = pixelsPerUnit > 0 ? character.size * pixelsPerUnit : worldGlyphPixels;
    // Glyphs are made at a whole number of pixels within limits, and the scale makes up the
    // difference. Size 20 at 2 pixels per unit gives 40 pixels and scale 0.5; size 300 at 1 gives
    // 200 pixels and scale 1.5.
    const int pixels = static_cast<int>(std::lround(clamp(wanted, 6, largestGlyphPixels)));
    character.scale = character.size / static_cast<float>(pixels);
    character.color = marks.colors.back();
    character.link = marks.links.back();
    character.bold = marks.bold > 0;
    character.italic = marks.italic > 0;
    character.underlined = marks.underlined > 0;
    hasColors |= marks.colors.size() > 1;

    if (character.code != '\n') {
      character.glyph = font ? font->glyph(character.code, pixels) : nullptr;
      character.advance = character.glyph ? character.glyph->advance * character.scale : character.size * 0.5f;
      // Kerning depends on the pair, so it is added to the previous character's advance once the
      // next is known. Different sizes have no common pixel size to look it up with.
      if (font && !characters.empty() && characters.back().size == character.size)
        characters.back().advance += font->kerning(characters.back().code, character.code, pixels) * character.scale;
    }
    characters.push_back(character);
  }
}

// Fills each line as far as it goes. `lastBreak` is the first character that could start the next
// line; while it equals `start`, the line has no place to break.
void TextLayout::breakLines(float width) {
  lines.clear();
  hasBrokenWord = false;
  const auto count = static_cast<std::uint32_t>(characters.size());
  std::uint32_t start = 0;
  std::uint32_t lastBreak = 0;
  float x = 0;
  const auto endLine = [&](std::uint32_t end) {
    Line line;
    line.first = start;
    line.end = end;
    lines.push_back(line);
    start = lastBreak = end;
    x = 0;
  };
  // Keeps rounding errors in the sum of advances from wrapping a text that just fits.
  constexpr float tolerance = 0.01f;
  for (std::uint32_t i = 0; i < count; ++i) {
    const Character& character = characters[i];
    if (character.code == '\n') {
      endLine(i + 1);
      continue;
    }
    if (i > start && mayBreakBetween(characters[i - 1].code, character.code)) lastBreak = i;
    x += character.advance;
    // Spaces may hang over the edge. The first character of a line stays however wide it is, or
    // the loop would not advance.
    if (width <= 0 || x <= width + tolerance || isSpace(character.code) || i == start) continue;
    // A word that is too long for any line is broken at the end of this one.
    hasBrokenWord |= lastBreak <= start;
    endLine(lastBreak > start ? lastBreak : i);
    // Goes back to measure the characters after the break again. With advances of 10 and a width
    // of 50, "abc defg" overflows at the e, breaks before the d and continues from there.
    i = start - 1;
  }
  // An empty text and one that ends with a line break get an empty last line. So there is at least
  // one line, which `place` relies on.
  if (start < count || count == 0 || characters.back().code == '\n') endLine(count);
}

void TextLayout::place(const TextStyle& style, const Rect& area, float pixelsPerUnit) {
  const Font* const font = style.font.get();
  size = {};
  for (Line& line : lines) {
    float x = 0;
    for (std::uint32_t i = line.first; i < line.end; ++i) {
      characters[i].pen.x = x;
      x += characters[i].advance;
      // Trailing spaces do not count, or they would shift centered and right-aligned lines.
      if (!isSpace(characters[i].code)) line.width = x;
    }
    // An empty last line is as high as the line break before it.
    Character plain;
    plain.size = style.size;
    plain.scale = characters.empty() ? 1 : characters.front().scale * style.size / characters.front().size;
    const bool isEmpty = line.first == line.end;
    const std::uint32_t end = isEmpty ? line.first + 1 : line.end;
    for (std::uint32_t i = line.first; i < end; ++i) {
      const Character& character = isEmpty ? (characters.empty() ? plain : characters.back()) : characters[i];
      // Characters of equal size share their metrics, so a run is measured once.
      if (i > line.first && character.size == characters[i - 1].size) continue;
      const Measure found = measure(character, font);
      line.ascent = std::max(line.ascent, found.ascent);
      line.descent = std::max(line.descent, found.descent);
      line.height = std::max(line.height, found.lineHeight * style.lineSpacing);
    }
    size.x = std::max(size.x, line.width);
    // The first line counts from its ascent, the others by their full height, and the last descent
    // is added below. Three lines with ascent 16, descent 4 and height 24 make 16 + 24 + 24 + 4 =
    // 68.
    size.y += &line == &lines.front() ? line.ascent : line.height;
  }
  size.y += lines.back().descent;

  const int row = rowOf(style.alignment);
  const int column = columnOf(style.alignment);
  // Glyphs are sharp only if their pixels coincide with those of the screen.
  const auto onPixel = [&](float distance) {
    // At 2 pixels per unit, 10.3 becomes 10.5. Text in the world has no fixed pixels and is left
    // alone.
    return pixelsPerUnit > 0 ? std::round(distance * pixelsPerUnit) / pixelsPerUnit : distance;
  };
  // The top edge of the text block, as y points up. In the last case the lowest descent ends at
  // the area's lower edge.
  float baseLine = row == 0 ? area.top() : row == 1 ? area.center().y + size.y / 2 : area.y + size.y;
  for (std::uint32_t l = 0; l < lines.size(); ++l) {
    Line& line = lines[l];
    baseLine -= l == 0 ? line.ascent : line.height;
    // Only the stored value is rounded; `baseLine` stays exact, so errors do not add up from line
    // to line.
    line.baseLine = area.y + onPixel(baseLine - area.y);
    // Columns 0, 1 and 2 put none, half or all of the free width on the left. A line of 120 in an
    // area of 200 starts at 40 if centered.
    const float left = area.x + onPixel((area.width - line.width) * 0.5f * static_cast<float>(column));
    for (std::uint32_t i = line.first; i < line.end; ++i) {
      characters[i].line = l;
      characters[i].pen.x += left;
      characters[i].pen.y = line.baseLine;
    }
  }
}

int TextLayout::linkAt(Vector2 point) const {
  for (const Character& character : characters) {
    if (character.link < 0) continue;
    const Line& line = lines[character.line];
    // Uses the height of the whole line, so small characters beside large ones are as easy to hit.
    const Rect box(character.pen.x, line.baseLine - line.descent, character.advance, line.ascent + line.descent);
    if (box.contains(point)) return character.link;
  }
  return -1;
}

}  // namespace engine
