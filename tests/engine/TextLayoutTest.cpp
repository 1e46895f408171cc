/*
 * Builds layouts from short texts and compares breaks, widths, colours, pens and links with values
 * that can be worked out by hand. The tests share a style in which ten units make a character, and
 * a helper that flattens a layout into one string. A test reuses one layout for its cases, so a
 * build has to replace all that the last one left.
 */
#include "engine/ui/TextLayout.hpp"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine;

namespace {

// Without a font every character is half as wide as its size: 10 units here.
TextStyle plain() {
  TextStyle style;
  style.size = 20;
  style.alignment = Alignment::TopLeft;
  return style;
}

// Each line covers the characters from first up to but not including end, and closes with a bar,
// so a line without characters still shows.
std::string lines(const TextLayout& layout) {
  std::string text;
  for (const TextLayout::Line& line : layout.lines) {
    for (std::uint32_t i = line.first; i < line.end; ++i) {
      const char32_t code = layout.characters[i].code;
      text += code < 0x80 ? static_cast<char>(code) : '?';
    }
    text += '|';
  }
  return text;
}

}  // namespace

// A space at the end of a line does not count towards the width: "one two " fits in 70 although
// its eight characters take 80, and at 69 it breaks earlier. Width 0 means no wrapping, and a line
// takes at least one character even if that is too wide.
TEST(TextLayout, BreaksLinesWhereTheyMayBreak) {
  const struct {
    const char* text;
    float width;
    const char* lines;
  } cases[] = {
      {"one two three", 0, "one two three|"},
      {"one two three", 70, "one two |three|"},
      {"one two three", 69, "one |two |three|"},
      {"one  two", 30, "one  |two|"},
      {"abcdefgh", 30, "abc|def|gh|"},
      {"a abcdef", 30, "a |abc|def|"},
      {"well-known", 50, "well-|known|"},
      {"a\nb<br>", 100, "a\n|b\n||"},
      {"", 100, "|"},
      {"漢字漢字", 25, "??|??|"},
      {"漢字。漢", 25, "?|??|?|"},  // no line starts with a full stop
      {"abc", 5, "a|b|c|"},
  };
  TextLayout layout;
  for (const auto& test : cases) {
    layout.build(test.text, plain(), {0, 0, test.width, 100}, 1);
    EXPECT_EQ(lines(layout), test.lines) << test.text << " in " << test.width;
  }
}

// The widths show which size was in force. A percentage refers to the style's size, not to the
// enclosing mark: a is 5 wide (half of 20, halved) and b is 20, which makes 25.
TEST(TextLayout, ReadsMarksAndLeavesOtherTextAlone) {
  const struct {
    const char* text;
    const char* shown;
    float width;
  } cases[] = {
      {"<color=#ff0000>a</color>b", "ab|", 20},
      {"<size=50%>ab</size>c", "abc|", 20},
      {"<size=40><size=50%>a</size>b</size>", "ab|", 25},
      {"a < b > c", "a < b > c|", 90},
      {"<unknown>", "<unknown>|", 90},
      {"<color=#12>x", "<color=#12>x|", 120},
      {"<color=", "<color=|", 70},
      {"<color=#-1-1-1>", "<color=#-1-1-1>|", 150},
      {"</color></size></b>x", "x|", 10},
  };
  TextLayout layout;
  for (const auto& test : cases) {
    layout.build(test.text, plain(), {}, 1);
    EXPECT_EQ(lines(layout), test.shown);
    EXPECT_NEAR(layout.size.x, test.width, 0.01f) << test.text;
  }
  layout.build("<color=red>a</color><b>b", plain(), {}, 1);
  EXPECT_EQ(layout.characters[0].color, Color(1, 0, 0));
  EXPECT_EQ(layout.characters[1].color, Color::white);
  EXPECT_TRUE(layout.characters[1].bold);
  TextStyle style = plain();
  style.richText = false;
  layout.build("<b>", style, {}, 1);
  EXPECT_EQ(lines(layout), "<b>|");
}

TEST(TextLayout, AlignsAndFindsLinks) {
  TextStyle style = plain();
  style.alignment = Alignment::BottomRight;
  TextLayout layout;
  layout.build("see <link=terms><u>the terms</u></link> now", style, {-50, -100, 100, 200}, 1);
  ASSERT_EQ(lines(layout), "see the |terms now|");
  // The first line is 70 wide without its last space, so it starts at 50 - 70 = -20. It sits one
  // line height of 24 above the second.
  EXPECT_EQ(layout.characters[0].pen, Vector2(-20, -96 + 24));
  ASSERT_EQ(layout.links, std::vector<std::string>{"terms"});
  // On the upper line "the" spans x from 20 to 50, on the lower one "terms" spans -40 to 10. The
  // same x can hit on one line and miss on the other.
  EXPECT_EQ(layout.linkAt({25, -70}), 0);
  EXPECT_EQ(layout.linkAt({-35, -90}), 0);
  EXPECT_EQ(layout.linkAt({-15, -70}), -1);
  EXPECT_EQ(layout.linkAt({25, -90}), -1);
}
