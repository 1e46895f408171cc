#pragma once

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/services/analytics/OfferScreen.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

namespace engine {
class Image;
class Label;
}  // namespace engine

// Shows an offer of the tuning asset, in the layout that the offer names.
class UiCanvas_OfferView : public GUIPanel, public OfferScreen {
public:
  // `triggered`: the game opens the offer, not the player.
  static PanelArgs GetArgs(GeneralConfigsAsset::ShopItem offer, bool triggered, GUIPANEL fromPanel) {
    return {std::move(offer), triggered, fromPanel};
  }

  void PrivacyPolicyClicked();
  void TermsOfServiceClicked();

  ShownOffer shownOffer() const override;
  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void closing() override;

  FIELDS(TopPanel, GlowImage, LightDotsImage, offerLayoutHolder, OfferTimerRect, OfferTimerText)

private:
  void showTimeLeft();
  engine::Routine loadLayout();
  void tellScreenBelow() const;

  engine::Ref<engine::RectTransform> TopPanel;
  engine::Ref<engine::Image> GlowImage, LightDotsImage;
  engine::Ref<engine::Transform> offerLayoutHolder;
  engine::Ref<engine::SceneObject> OfferTimerRect;
  engine::Ref<engine::Label> OfferTimerText;

  GeneralConfigsAsset::ShopItem shopItem;
  bool triggered = false;
  GUIPANEL fromPanel{};
  engine::RoutineHandle layoutLoaderHandle;
};
