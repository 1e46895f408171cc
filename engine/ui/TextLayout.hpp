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
  float lineSpacing = 1;  // factor for the font's line height
  bool wrap = true;
  // The text may contain the marks <color=#rrggbb>, <color=red>, <size=50%>, <size=20>, <b>, <i>, <u>, <link=id> and
  // <br>. All but <br> end with their closing mark, such as </b>. An unknown mark is shown as text.
  bool richText = true;
};

// A text broken into lines. Reusing the object for another text reuses its memory.
struct TextLayout {
  struct Character {
    char32_t code = 0;
    std::uint32_t line = 0;
    std::int32_t link = -1;  // index in `links`
    const Glyph* glyph = nullptr;
    float size = 0;
    float scale = 1;  // units per pixel of the glyph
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
    float height = 0;  // distance from the base line of the previous line
    float baseLine = 0;
  };

  std::vector<Character> characters;
  std::vector<Line> lines;
  std::vector<std::string> links;  // their ids
  Vector2 size;                    // of the whole text
  bool hasBrokenWord = false;      // a word was too long for any line
  bool hasColors = false;          // some characters have a colour of their own

  // Lays the text out in `area`; with a width of 0, lines are not wrapped. Glyphs are made for this many pixels per
  // unit, or for any distance if it is 0. Without a font, and for a character that no font has, there is room but no
  // glyph.
  void build(std::string_view text, const TextStyle& style, const Rect& area, float pixelsPerUnit);
  // Returns the index of the link at a point, or -1.
  int linkAt(Vector2 point) const;

private:
  void read(std::string_view text, const TextStyle& style, float pixelsPerUnit);
  void breakLines(float width);
  void place(const TextStyle& style, const Rect& area, float pixelsPerUnit);
};

}  // namespace engine
