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

// What an offer holds, on the root of the template of its OfferLayoutType.
class OfferLayout : public engine::Behaviour {
public:
  using Offer = GeneralConfigsAsset::ShopItem;

  // An offer that does not fit it is logged, and the layout goes.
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
  engine::Ref<engine::Label> offerDescription;                                       // either this
  engine::Ref<engine::Label> offerDescriptionFirstPart, offerDescriptionSecondPart;  // or these two
  engine::Ref<engine::Transform> rewardLayout;                                       // the parent of the tiles
  // Only of a bundle.
  engine::Ref<engine::Image> offerImage;
  engine::Ref<engine::SceneObject> rewardTemplate;
  engine::Ref<engine::SceneObject> plusSign;

  engine::Asset<engine::Material> FontFallBackMat;
  std::vector<engine::Ref<engine::Label>> textsToUseFallbackFontMat;
};
