#pragma once

#include "engine/graphics/Font.hpp"
#include "engine/ui/Alignment.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TextStyle {
  Asset<Font> font;
  float size = 36;
  Color color;
  Alignment alignment = Alignment::Center;
  float lineSpacing = 1;  // times the font's line height
  bool wrap = true;
  // Marks in the text: <color=#rrggbb>, <color=red>, <size=50%>, <size=20>, <b>, <i>, <u>, <link=id>, <br>, each but
  // the last closed by </…>. What is not a known mark is text.
  bool richText = true;
};

// A text broken into lines. Keeps its memory from one text to the next.
struct TextLayout {
  struct Character {
    char32_t code = 0;
    std::uint32_t line = 0;
    std::int32_t link = -1;  // index in `links`
    const Glyph* glyph = nullptr;
    float size = 0;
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
    float height = 0;  // from the base line before
    float baseLine = 0;
  };

  std::vector<Character> characters;
  std::vector<Line> lines;
  std::vector<std::string> links;  // their ids
  Vector2 size;                    // what the text takes
  bool hasBrokenWord = false;      // one was too long for any line
  bool hasColors = false;          // some characters have a colour of their own

  // Lays the text out in `area`, whose width of 0 leaves lines as long as they are. Glyphs are made for so many pixels
  // a unit; 0 when that is not known. Without a font, and for a character that no font has, there is room but no glyph.
  void build(std::string_view text, const TextStyle& style, const Rect& area, float pixelsPerUnit);
  // The link under a point, or -1.
  int linkAt(Vector2 point) const;

private:
  void read(std::string_view text, const TextStyle& style, float pixelsPerUnit);
  void breakLines(float width);
  void place(const TextStyle& style, const Rect& area, float pixelsPerUnit);
};

}  // namespace engine
