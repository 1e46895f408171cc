/*
 * Checks the built-in standard font and the label that fits its text with it. Each test starts an
 * Application without a scene, since the built-in content is loaded through it, and then asks for
 * glyphs or layouts directly.
 */
#include "engine/app/Application.hpp"
#include "engine/content/Archive.hpp"
#include "engine/graphics/Font.hpp"
#include "engine/graphics/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "tests/support/ProgramFolder.hpp"

#include <gtest/gtest.h>

using namespace engine;

static ApplicationSettings withoutAScene() {
  ApplicationSettings settings;
  settings.contentFolder = contentFolder();
  settings.bootScene.clear();
  return settings;
}

TEST(StandardFont, FallsBackOnItsWiderFace) {
  Application application(withoutAScene());
  const auto font = Builtin::load<Font>("standard"), round = Builtin::load<Font>("fonts/round.otf");
  ASSERT_TRUE(font && round);
  // The round face lacks this letter, so the standard font has to get its glyph from another face.
  EXPECT_FALSE(round->hasCharacter(U'Ж'));
  for (const char32_t character : {U'A', U'Ж', U'€'}) {
    const Glyph* glyph = font->glyph(character, 40);
    ASSERT_TRUE(glyph);
    EXPECT_GT(glyph->advance, 10);
    // Its shape lies in the atlas where it says.
    const Texture& page = *glyph->texture;
    // The column through the middle of the glyph; a wrong place in the atlas would show too few
    // opaque pixels there.
    const auto x = static_cast<std::size_t>(glyph->uv.center().x * static_cast<float>(page.width()));
    int covered = 0;
    for (int row = 0; row < page.height(); ++row)
      if (static_cast<float>(row) > glyph->uv.y * 1024 && static_cast<float>(row) < glyph->uv.top() * 1024)
        covered += page.pixels()[static_cast<std::size_t>(row * page.width()) + x].a > 128;
    EXPECT_GT(covered, 2);
  }
  // Compares addresses: a second request returns the stored glyph.
  EXPECT_EQ(font->glyph(U'A', 40), font->glyph(U'A', 40));
  // The last code point there is, which stands for no character.
  EXPECT_EQ(font->glyph(0x10FFFF, 40), nullptr);
  EXPECT_GT(font->metrics(40).ascent, 25);
  EXPECT_FALSE(Font::fromBytes({1, 2, 3}));
}

// Its glyphs are whole pixels, so lines break at other places when it shrinks.
TEST(StandardFont, AWrappedLabelShrinksUntilItFitsWithWholeWords) {
  Application application(withoutAScene());
  const Ref<RectTransform> rect = SceneObject::create("Label")->addComponent<RectTransform>();
  const Ref<Label> label = rect->object().addComponent<Label>();
  label->setAutoSize(true);
  TextLayout layout;
  // The second text is one long word that cannot wrap, so it has to shrink to the width.
  for (const char* text : {"When in the air, tap and hold to glide a long distance.", "Benachrichtigungen"}) {
    label->setText(text);
    for (float width = 150; width < 330; width += 3) {
      rect->setSize({width, 90});
      // Lays the text out anew at the size the label chose, to check that choice from outside.
      layout.build(text, {.font = Label::standardFont(), .size = label->fittingSize(1)}, {0, 0, width, 90}, 1);
      EXPECT_LE(layout.size.y, 90.01f) << text << " in " << width;
      EXPECT_FALSE(layout.hasBrokenWord) << text << " in " << width;
      // Keeps a label from passing by becoming tiny.
      EXPECT_GT(label->fittingSize(1), 14);
    }
  }
}
