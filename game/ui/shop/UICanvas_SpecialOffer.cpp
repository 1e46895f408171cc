/*
 * Shows an offer that unlocks a character, and closes itself if the offer cannot be shown. init
 * checks the arguments, the availability and then the contents of the offer, and fills the texts
 * and pictures only after all three. It copies the offer into the screen, and both the display and
 * the analytics report on closing read that copy.
 */
#include "game/ui/shop/UICanvas_SpecialOffer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/shop/ShopTiles.hpp"
#include "game/ui/shop/UiCanvas_Shop.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"

COMPONENT(UICanvas_SpecialOffer, GUIPanel);

void UICanvas_SpecialOffer::init(const PanelArgs& args, const LinkedLoads&) {
  if (args.size() != 3) {
    Log::WriteError("Bad args. null " + (args.empty() ? "True len -1" : "False len " + std::to_string(args.size())));
    return Close();
  }
  // The order and types must match those in GetArgs.
  offerIndex = panelArg<std::int32_t>(args, 0);
  triggered = panelArg<bool>(args, 1);
  fromPanel = panelArg<GUIPANEL>(args, 2);
  if (!UiCanvas_Shop::checkSpecialOfferAvailability(offerIndex)) return Close();
  offerItem = ResLoad::instance->GeneralConfigs->shop.SpecialOffers[offerIndex];
  if (!offersLockedCharacter()) return Close();
  showOffer();
}

bool UICanvas_SpecialOffer::offersLockedCharacter() const {
  const std::vector<Value>& values = offerItem.itemValues;
  // The first value is the character, the second an optional extra item. The number of pictures
  // must match, because showOffer reads `itemImages[1]` for the second value.
  if (values.empty() || values.size() > 2 || offerItem.itemImages.size() != values.size()) {
    Log::WriteError("Data mismatch for shop offer " + std::to_string(offerIndex));
    return false;
  }
  if (values.front().Type != GLOBALTYPE::Reward_UnlockCharacter) {
    Log::WriteError("Only character unlocks handled for special offers!");
    return false;
  }
  // For an unlock, the amount is the number of the character, not a quantity. Valid numbers run
  // from 1 to COUNT - 1. Another number, or a character the player already has, closes the screen
  // without an error in the log.
  const std::int32_t character = values.front().Amount;
  return character > 0 && character < engine::toInt(Character::COUNT) &&
         !DataHandler::instance->IsCharacterUnlocked(static_cast<Character>(character));
}

void UICanvas_SpecialOffer::showOffer() {
  ItemNameText->setText(Loc::getString(offerItem.itemName));
  OfferDescriptionText->setText(Loc::getString(offerItem.offerDescription));
  const auto character = static_cast<Character>(offerItem.itemValues.front().Amount);
  // The character's picture comes from the character asset, so `itemImages[0]` is not shown.
  showImageWhenLoaded(ResLoad::instance->characterInfoAsset->GetCharacterImage(character), *Image);
  // With a single value, the second picture and the amount stay as the template has them.
  if (offerItem.itemValues.size() == 2) {
    showImageWhenLoaded(offerItem.itemImages[1], *SecondImage);
    AmountText->setText("x" + std::to_string(offerItem.itemValues[1].Amount));
  }
  ValueStamp->setActive(offerItem.showValueStamp);
  // Without a text id the argument is the whole stamp text; otherwise it is inserted into the
  // localized text.
  ValueStampText->setText(
      offerItem.valueStampText == Loc::ID::loc_none
          ? offerItem.valueStampTextArg
          : Tools::StringFormat(Loc::getString(offerItem.valueStampText), {offerItem.valueStampTextArg}));
}

void UICanvas_SpecialOffer::closing() { Analytics::Instance->OfferPopupPressed("close", shownOffer(), 0); }

ShownOffer UICanvas_SpecialOffer::shownOffer() const {
  return {offerItem.shopID, triggered, fromPanel, offerItem.runtimePlacement};
}
