#pragma once

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/services/analytics/OfferScreen.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

namespace engine {
class Image;
class Label;
}  // namespace engine

// Offers a locked character, and perhaps something with it, for some hours. It closes at once when it cannot.
class UICanvas_SpecialOffer : public GUIPanel, public OfferScreen {
public:
  // The index is one of the tuning asset's special offers. triggered: the game opens it, not the player.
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
