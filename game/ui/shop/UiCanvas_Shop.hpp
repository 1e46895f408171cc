#pragma once

#include "engine/content/Asset.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <string>

class ShopItemTemplate;
namespace engine {
class ScrollView;
class Sprite;
}  // namespace engine

// The shop sells nothing: its one tile is a gift, to be had when its time has come, or at once for a video.
class UiCanvas_Shop : public GUIPanel {
public:
  // One press a second counts.
  void FreeItem_Clicked(std::string arg);
  void AdWatched() { ClaimFreeItem(); }

  // The time of a special offer begins with the first question, and ends with the first one after it.
  static bool checkSpecialOfferAvailability(std::int32_t offerIndex);

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void closing() override;
  void closeButton_Clicked() override { Close(); }
  void onFrame() override;

  FIELDS(ScrollRect, ShopItemsLayout, ShopTemplate, GrayButtonImage, GoldenButtonImage, GoldenTextColor)

private:
  void showFreeItem();
  void CheckAdAvailability();
  void setButtonEnabled(bool enabled);
  void ClaimFreeItem();

  engine::Ref<engine::ScrollView> ScrollRect;
  engine::Ref<engine::Transform> ShopItemsLayout;
  engine::Ref<engine::SceneObject> ShopTemplate;
  engine::Asset<engine::Sprite> GrayButtonImage, GoldenButtonImage;
  engine::Color GoldenTextColor;

  engine::Ref<ShopItemTemplate> AdItem;  // the gift's tile
  float adPollTimer = 1;                 // seconds
  bool itemClicked = false;
};
