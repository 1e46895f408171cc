#pragma once

#include "engine/content/Asset.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <string>

class ShopItemTemplate;
namespace engine {
class Label;
class ScrollView;
class Sprite;
}  // namespace engine

// The shop sells nothing. Its only tile is a gift, which the player gets after a waiting time, or at once for a video.
class UiCanvas_Shop : public GUIPanel {
public:
  // Ignores further clicks within a second.
  void FreeItem_Clicked(std::string arg);
  void AdWatched() { ClaimFreeItem(); }

  // The first call for an offer starts its time. The first call after the end of this time returns false and resets the
  // time.
  static bool checkSpecialOfferAvailability(std::int32_t offerIndex);

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void closing() override;
  void closeButton_Clicked() override { Close(); }
  void onFrame() override;

  FIELDS(ScrollRect, ShopItemsLayout, ShopTemplate, GrayButtonImage, GoldenButtonImage, GoldenTextColor, note)

private:
  void showNote();
  void showFreeItem();
  void CheckAdAvailability();
  void setButtonEnabled(bool enabled);
  void ClaimFreeItem();

  engine::Ref<engine::ScrollView> ScrollRect;
  engine::Ref<engine::Transform> ShopItemsLayout;
  engine::Ref<engine::SceneObject> ShopTemplate;
  engine::Asset<engine::Sprite> GrayButtonImage, GoldenButtonImage;
  engine::Color GoldenTextColor;
  engine::Ref<engine::Label> note;

  engine::Ref<ShopItemTemplate> AdItem;  // the tile of the gift
  float adPollTimer = 1;                 // seconds
  bool itemClicked = false;
};
