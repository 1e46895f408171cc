#include "engine/app/Application.hpp"
#include "engine/content/Archive.hpp"
#include "engine/graphics/Font.hpp"
#include "engine/graphics/Texture.hpp"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace engine;

TEST(StandardFont, FallsBackOnItsWiderFace) {
  ApplicationSettings settings;
  settings.contentFolder = std::getenv("CONTENT_DIR");
  settings.bootScene.clear();
  Application application(settings);
  const auto font = Builtin::load<Font>("standard"), round = Builtin::load<Font>("fonts/round.otf");
  ASSERT_TRUE(font && round);
  EXPECT_FALSE(round->hasCharacter(U'Ж'));
  for (const char32_t character : {U'A', U'Ж', U'€'}) {
    const Glyph* glyph = font->glyph(character, 40);
    ASSERT_TRUE(glyph);
    EXPECT_GT(glyph->advance, 10);
    // Its shape lies in the atlas where it says.
    const Texture& page = *glyph->texture;
    const auto x = static_cast<std::size_t>(glyph->uv.center().x * static_cast<float>(page.width()));
    int covered = 0;
    for (int row = 0; row < page.height(); ++row)
      if (static_cast<float>(row) > glyph->uv.y * 1024 && static_cast<float>(row) < glyph->uv.top() * 1024)
        covered += page.pixels()[static_cast<std::size_t>(row * page.width()) + x].a > 128;
    EXPECT_GT(covered, 2);
  }
  EXPECT_EQ(font->glyph(U'A', 40), font->glyph(U'A', 40));
  EXPECT_EQ(font->glyph(0x10FFFF, 40), nullptr);
  EXPECT_GT(font->metrics(40).ascent, 25);
  EXPECT_FALSE(Font::fromBytes({1, 2, 3}));
}
