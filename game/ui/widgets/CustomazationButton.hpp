#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/ui/events/InputListener.hpp"

namespace engine {
class Image;
class Label;
}  // namespace engine

// A button for one choice of a character's part. It can be selected, and locked with a price.
class CustomazationButton : public engine::Behaviour {
public:
  engine::Ref<engine::Image> ButtonBGImage;
  engine::Ref<engine::Image> ButtonIcon;
  engine::Ref<engine::Label> ButtonText;
  engine::Ref<InputListener> ButtonInputListener;
  engine::Ref<engine::SceneObject> UnlockPriceLayout;
  engine::Ref<engine::Image> UnlockCurrencyIcon;
  engine::Ref<engine::Label> UnlockPriceText;
  engine::Asset<engine::Sprite> DefaultButtonSprite;
  engine::Asset<engine::Sprite> SelectedButtonSprite;
  engine::Color DefaultBGColor;
  bool locked = false;
  bool iconUsed = false;
  FIELDS(ButtonBGImage,
      ButtonIcon,
      ButtonText,
      ButtonInputListener,
      UnlockPriceLayout,
      UnlockCurrencyIcon,
      UnlockPriceText,
      DefaultButtonSprite,
      SelectedButtonSprite,
      DefaultBGColor)

  // Pictures are loaded in the background, which takes some frames.
  void SetLocked(bool isLocked, bool selected, GLOBALTYPE unlockCurrencyType = {}, std::int32_t unlockPrice = 0);
  void SetSelection(bool selected);
  void LoadChoiceIcon(ResourceNames::DataTextures texture,
      const engine::Color& color1,
      const engine::Color& color2,
      const engine::Color& color3);
};
