#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"

#include <vector>

class RewardTemplate;
namespace engine {
class Image;
class Label;
class Material;
}  // namespace engine

// The contents of an offer. This component is on the root of the template for the offer's OfferLayoutType.
class OfferLayout : public engine::Behaviour {
public:
  using Offer = GeneralConfigsAsset::ShopItem;

  // If the offer does not fit the layout, this is logged and the layout is destroyed.
  void SetupLayout(const Offer& offer);
  static bool CheckIfValidValues(const Offer& offer);

  // clang-format off
  FIELDS(headerText, offerImage, offerDescription, offerDescriptionFirstPart, offerDescriptionSecondPart, rewardLayout,
      rewardTemplate, plusSign, FontFallBackMat, textsToUseFallbackFontMat)
  // clang-format on

private:
  void showTexts(const Offer& offer);
  void showBundle(const Offer& offer);
  void fillTiles(const Offer& offer);
  void fallBackForMissingCharacters();

  engine::Ref<engine::Label> headerText;
  engine::Ref<engine::Label> offerDescription;                                       // for a description in one part
  engine::Ref<engine::Label> offerDescriptionFirstPart, offerDescriptionSecondPart;  // for a description in two parts
  engine::Ref<engine::Transform> rewardLayout;                                       // parent of the tiles
  // Only for bundles.
  engine::Ref<engine::Image> offerImage;
  engine::Ref<engine::SceneObject> rewardTemplate;
  engine::Ref<engine::SceneObject> plusSign;

  engine::Asset<engine::Material> FontFallBackMat;
  std::vector<engine::Ref<engine::Label>> textsToUseFallbackFontMat;
};
