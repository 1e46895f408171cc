#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/resources/ResourceNames.hpp"

namespace engine {
class ClipPlayer;
class Image;
class Label;
}  // namespace engine
namespace Quennet::Base {
class InputListener;
}

// Loads the picture in the background, which takes some frames. Then activates `shown`, or if that is null, the image's
// object.
void showImageWhenLoaded(
    ResourceNames::Images picture, engine::Image& image, engine::Ref<engine::SceneObject> shown = {});

// An item of the shop.
class ShopItemTemplate : public engine::Behaviour {
public:
  engine::Ref<engine::Image> BGImage, Image, SecondImage;
  engine::Ref<engine::Label> ItemNameText, OfferDescriptionText, AmountText;
  engine::Ref<engine::SceneObject> ValueStamp;
  engine::Ref<engine::Label> ValueStampText;
  engine::Ref<Quennet::Base::InputListener> BuyButton;
  engine::Ref<engine::Label> BuyButtonText;
  engine::Ref<engine::SceneObject> BuyButtonItemImage;  // marks a button that starts a video
  engine::Ref<engine::SceneObject> ItemTimerLayout;
  engine::Ref<engine::Label> TimerLayoutText;
  engine::Ref<engine::ClipPlayer> BuyButtonAnim;  // draws attention to the button
  bool offeritem = false;
  bool freeItem = false;
  // clang-format off
  FIELDS(BGImage, ItemNameText, OfferDescriptionText, AmountText, Image, SecondImage, ValueStamp, ValueStampText,
      BuyButton, BuyButtonText, BuyButtonItemImage, ItemTimerLayout, TimerLayoutText, BuyButtonAnim, offeritem, freeItem)
  // clang-format on
};

// One reward in an offer.
class RewardTemplate : public engine::Behaviour {
public:
  engine::Ref<engine::Image> RewardBGImage, RewardImage;
  engine::Ref<engine::Label> RewardAmountText;
  FIELDS(RewardBGImage, RewardImage, RewardAmountText)
};

// Shows how much of a power-up is left.
class PowerUpIndicator : public engine::Behaviour {
public:
  engine::Ref<engine::Image> FillImage, PowerUpIcon;
  ResourceNames::Images iconValue{};
  FIELDS(FillImage, PowerUpIcon, iconValue)

  // The indicator is hidden until its icon is loaded.
  void SetupIndicator(ResourceNames::Images icon);
};

// The row with the upgrade of a power-up.
class PowerUpUpgradeTemplate : public engine::Behaviour {
public:
  engine::Ref<engine::Image> PowerUpIcon, PowerUpTokenImage, LockImage;
  engine::Ref<PowerUpIndicator> PowerUpStatsIndicator;
  engine::Ref<Quennet::Base::InputListener> PowerUpUpgradeButton;
  engine::Ref<engine::Label> PowerUpUpgradeButtonText;
  engine::Ref<engine::SceneObject> Tip_UpgradePowerUp;
  // clang-format off
  FIELDS(PowerUpIcon, PowerUpStatsIndicator, PowerUpUpgradeButton, PowerUpTokenImage, PowerUpUpgradeButtonText, LockImage,
      Tip_UpgradePowerUp)
  // clang-format on
};
