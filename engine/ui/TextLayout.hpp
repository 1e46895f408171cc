#pragma once

#include "engine/graphics/Font.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Values for content and for settings that hold them as numbers.
ENUM(TextAlignment, std::uint8_t, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

struct TextStyle {
  Asset<Font> font;
  float size = 36;
  Color color;
  TextAlignment alignment = TextAlignment::Center;
  float lineSpacing = 1;  // times the font's line height
  bool wrap = true;
  // Marks in the text: <color=#rrggbb>, <color=red>, <size=50%>, <size=20>, <b>, <i>, <u>, <link=id>, <br>, each but
  // the last closed by </…>. What is not a known mark is text.
  bool richText = true;
};

// A text broken into lines, in units with y up and the origin at the pivot of `area`.
struct TextLayout {
  struct Character {
    char32_t code = 0;
    std::uint32_t line = 0;
    std::int32_t link = -1;  // index in `links`
    const Glyph* glyph = nullptr;
    float scale = 1;  // units for a pixel of the glyph
    Vector2 pen;
    float advance = 0;
    Color color;
    bool bold = false;
    bool italic = false;
    bool underlined = false;
  };
  struct Line {
    std::uint32_t first = 0;
    std::uint32_t end = 0;
    float width = 0;
    float ascent = 0;
    float descent = 0;
    float baseLine = 0;
  };

  std::vector<Character> characters;
  std::vector<Line> lines;
  std::vector<std::string> links;
  Vector2 size;  // what the text takes

  // Lays the text out in `area`; only its position counts for a width of 0. Keeps its memory from one call to the next.
  void build(std::string_view text, const TextStyle& style, const Rect& area, float pixelsPerUnit);
  // The link under a point, or -1.
  int linkAt(Vector2 point) const;
};

// Without its marks.
std::string plainText(std::string_view richText);

}  // namespace engine
