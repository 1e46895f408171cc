#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/resources/ResourceNames.hpp"

#include <string_view>

namespace engine {
class Image;
class Label;
}  // namespace engine

// A picture with a text. Either can be left out.
class Emoji : public engine::Behaviour {
public:
  engine::Ref<engine::Image> EmojiImage;
  engine::Ref<engine::Label> EmojiText;
  FIELDS(EmojiImage, EmojiText)

  void SetupEmoji(ResourceNames::Images emoji, std::string_view emojiText = {});
};
