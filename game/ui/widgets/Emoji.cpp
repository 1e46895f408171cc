/*
 * Fills a picture and a text and hides the one that is missing: the image is disabled as a
 * component, the label through its object. A hidden part keeps its former content.
 */
#include "game/ui/widgets/Emoji.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/resources/ResLoad.hpp"

COMPONENT(Emoji, engine::Behaviour);

void Emoji::SetupEmoji(ResourceNames::Images emoji, std::string_view emojiText) {
  const bool pictured = emoji != ResourceNames::Images::None;
  if (pictured) EmojiImage->setSprite(ResLoad::GetImage(emoji));
  EmojiImage->setEnabled(pictured);
  if (!emojiText.empty()) EmojiText->setText(emojiText);
  EmojiText->object().setActive(!emojiText.empty());
}
