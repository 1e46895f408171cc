#pragma once

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/services/analytics/OfferScreen.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

namespace engine {
class Image;
class Label;
}  // namespace engine

// Offers a locked character, and optionally a second item, for some hours. If the offer is not available, the screen
// closes at once.
class UICanvas_SpecialOffer : public GUIPanel, public OfferScreen {
public:
  // `offerIndex` is the index in `SpecialOffers` of the tuning asset. `triggered`: the game opens the offer, not the
  // player.
  static PanelArgs GetArgs(std::int32_t offerIndex, bool triggered, GUIPANEL fromPanel) {
    return {offerIndex, triggered, fromPanel};
  }

  ShownOffer shownOffer() const override;
  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void closing() override;

  FIELDS(ItemNameText, OfferDescriptionText, AmountText, Image, SecondImage, ValueStamp, ValueStampText)

private:
  bool offersLockedCharacter() const;
  void showOffer();

  engine::Ref<engine::Label> ItemNameText, OfferDescriptionText, AmountText;
  engine::Ref<engine::Image> Image, SecondImage;
  engine::Ref<engine::SceneObject> ValueStamp;
  engine::Ref<engine::Label> ValueStampText;

  std::int32_t offerIndex = 0;
  bool triggered = false;
  GUIPANEL fromPanel{};
  GeneralConfigsAsset::ShopItem offerItem;
};
