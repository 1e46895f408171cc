/*
 * Draws the state of a gadget's card and of a small reward picture, and keeps the flags by which
 * the collection sorts the cards.
 */
#include "game/meta/screens/gadgets/UiContent_GadgetCell.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/tables/GadgetLevelUpCostConfigAsset.hpp"

COMPONENT(UiContent_GadgetCell, engine::Behaviour);
COMPONENT(UiContent_GadgetCellSummary, engine::Behaviour);

void UiContent_GadgetCell::SetLevel(std::int32_t gadgetLevel) {
  isLocked = gadgetLevel == 0;
  level->setText(isLocked ? "" : GadgetLevelUpCostConfig::LevelFormat(gadgetLevel));
  const float light = isLocked ? 0.5f : 1;
  // Only the colour is halved; alpha stays at 1, so a locked card is dark but not see-through.
  for (const auto image : {frame, icon}) image->setColor({light, light, light, 1});
  lockIcon->setEnabled(isLocked);
}

void UiContent_GadgetCell::SetIsRecommended(bool on) {
  isRecommended = on;
  recommended->setActive(on);
}

void UiContent_GadgetCell::SetAlert(bool on) { alert->setEnabled(on); }

void UiContent_GadgetCellSummary::Show(
    const engine::Asset<engine::Sprite>& iconSprite, const engine::Asset<engine::Sprite>& frameSprite) {
  icon->setSprite(iconSprite);
  // A missing sprite turns the image off, and a later valid one turns it on again.
  icon->setEnabled(static_cast<bool>(iconSprite));
  frame->setSprite(frameSprite);
  frame->setEnabled(static_cast<bool>(frameSprite));
}
