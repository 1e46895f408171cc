/*
 * Drives the look of one choice button: the background follows the selection, the price row
 * follows the lock, and the icon gets three colours of its own. SetLocked ends in SetSelection, so
 * a single call refreshes both states. LoadChoiceIcon raises iconUsed, which SetSelection reads
 * before it tints the icon. Pictures arrive later through the job queue of ResLoad.
 */
#include "game/ui/widgets/CustomazationButton.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/framework/resources/ResourceJobs.hpp"

COMPONENT(CustomazationButton, engine::Behaviour);

void CustomazationButton::SetLocked(
    bool isLocked, bool selected, GLOBALTYPE unlockCurrencyType, std::int32_t unlockPrice) {
  locked = isLocked;
  UnlockPriceLayout->setActive(locked);
  // An unlocked button keeps its old price and currency picture, since the row that holds them is
  // hidden.
  if (locked) {
    if (const AsyncLoadPtr load = ResLoad::GetImageWithGlobalTypeAsync(unlockCurrencyType))
      ResLoad::instance->myJobQueue.AddToQueue(
          std::make_shared<SpriteLoad>(load, UnlockCurrencyIcon, nullptr, &UnlockCurrencyIcon->object()));
    UnlockPriceText->setText(std::to_string(unlockPrice));
  }
  SetSelection(selected);
}

void CustomazationButton::SetSelection(bool selected) {
  ButtonBGImage->setSprite(selected ? SelectedButtonSprite : DefaultButtonSprite);
  // LoadChoiceIcon does not tint by itself, so the tint appears with the first selection update
  // after it.
  if (iconUsed) ButtonIcon->setColor(selected ? engine::Color::white : DefaultBGColor);
}

void CustomazationButton::LoadChoiceIcon(ResourceNames::DataTextures texture,
    const engine::Color& color1,
    const engine::Color& color2,
    const engine::Color& color3) {
  if (texture == ResourceNames::DataTextures::None) return;
  const AsyncLoadPtr load =
      ResLoad::GetSpriteAsync("DataTextures/" + engine::nameOf(texture), ResLoad::ImageExtension, 1);
  ResLoad::instance->myJobQueue.AddToQueue(std::make_shared<SpriteLoad>(load, ButtonIcon));
  if (ButtonIcon->material()) {
    // The colours go into a separate material, because writing to the shared one would recolour
    // other images that use it.
    const engine::Asset<engine::Material> own = ResLoad::InstantiateMaterial(ButtonIcon->material());
    own->setColor(engine::Graphics::propertyId("_Color1"), color1);
    own->setColor(engine::Graphics::propertyId("_Color2"), color2);
    own->setColor(engine::Graphics::propertyId("_Color3"), color3);
    ButtonIcon->setMaterial(own);
  }
  iconUsed = true;
}
