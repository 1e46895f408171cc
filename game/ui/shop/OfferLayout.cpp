/*
 * Fills an offer's layout with texts, pictures and reward tiles taken from a shop item.
 * SetupLayout checks the offer before it touches any label, then sets the texts and either creates
 * tiles from a template, for a bundle, or fills the tiles that the layout already has. Both ways
 * get their rewards from rewardsOf. The font check comes last because it reads the header text set
 * before.
 */
#include "game/ui/shop/OfferLayout.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Font.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/ui/shop/ShopTiles.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/Utf16.hpp"

#include <algorithm>

COMPONENT(OfferLayout, engine::Behaviour);

namespace {

using LayoutType = GeneralConfigsAsset::OfferLayoutType;

// Joins the picture, name and value that stand at the same index in the offer's separate lists.
struct OfferedReward {
  ResourceNames::Images itemImage{};
  Loc::ID itemName{};
  Value itemValue;
};

// Returns the rewards of the offer from index `firstValue` on, except characters, which have no tile.
std::vector<OfferedReward> rewardsOf(const OfferLayout::Offer& offer, std::size_t firstValue) {
  std::vector<OfferedReward> rewards;
  for (std::size_t i = firstValue; i < offer.itemValues.size(); ++i) {
    // The index also counts skipped characters, so pictures and names still match: for the values
    // {character, revive}, the only reward gets `itemImages[1]`.
    if (offer.itemValues[i].Type == GLOBALTYPE::Reward_UnlockCharacter) continue;
    OfferedReward& reward = rewards.emplace_back(OfferedReward{.itemValue = offer.itemValues[i]});
    // The lists of pictures and names may be shorter than the list of values. The reward then
    // keeps the default picture or name.
    if (i < offer.itemImages.size()) reward.itemImage = offer.itemImages[i];
    if (i < offer.itemNames.size()) reward.itemName = offer.itemNames[i];
  }
  return rewards;
}

engine::Color GetRewardBGColor(GLOBALTYPE type) {
  switch (type) {
    case GLOBALTYPE::Reward_NoAds: return {1, 154 / 255.0f, 0};
    case GLOBALTYPE::Reward_IncreaseMaxEnergy: return {1, 103 / 255.0f, 59 / 255.0f};
    default: return {4 / 255.0f, 166 / 255.0f, 1};
  }
}

std::string GetRewardText(const Value& value) {
  const std::string amount = std::to_string(value.Amount);
  switch (value.Type) {
    case GLOBALTYPE::Reward_NoAds: return Loc::getString(Loc::ID::txt_all_ads_removed_from_game);
    case GLOBALTYPE::Reward_IncreaseMaxEnergy:
      return Tools::StringFormat(Loc::getString(Loc::ID::txt_plus_max_energy), {amount});
    case GLOBALTYPE::Reward_FreeRevive: return Loc::getString(Loc::ID::txt_one_free_revive);
    // Other rewards show their amount, for example "x5" for 5.
    default: return "x" + amount;
  }
}

void showOnTile(RewardTemplate& tile, const OfferedReward& reward, std::string_view text) {
  tile.RewardBGImage->setColor(GetRewardBGColor(reward.itemValue.Type));
  showImageWhenLoaded(reward.itemImage, *tile.RewardImage);
  tile.RewardAmountText->setText(text);
}

void showOfferText(engine::Label& label, std::string_view text) {
  label.setText(text);
  label.object().setActive(true);
}

const engine::Font& fontOf(const engine::Label& label) {
  // A label without a font of its own is judged by the standard font.
  return label.font() ? *label.font() : *engine::Label::standardFont();
}

}  // namespace

bool OfferLayout::CheckIfValidValues(const Offer& offer) {
  const std::size_t count = offer.itemValues.size();
  // A bundle needs one to three values and a picture for each, so two values with one picture are
  // refused. showBundle relies on this when it takes the first picture. Other layout types pass
  // unchecked.
  return offer.layoutType != LayoutType::Bundle || (count >= 1 && count <= 3 && offer.itemImages.size() == count);
}

void OfferLayout::SetupLayout(const Offer& offer) {
  if (offer.IsEmpty() || !CheckIfValidValues(offer)) {
    Log::WriteError(offer.IsEmpty() ? "Empty shopItem for offer layout" : "Invalid values for this type of layout");
    return engine::destroy(&object());
  }
  showTexts(offer);
  if (offer.layoutType == LayoutType::Bundle)
    showBundle(offer);
  else
    fillTiles(offer);
  fallBackForMissingCharacters();
}

void OfferLayout::showTexts(const Offer& offer) {
  headerText->setText(Loc::getString(offer.itemName));
  // Without a first description nothing more is shown, not even a second one.
  if (offer.offerDescription == Loc::ID::loc_none) return;
  std::string description = Loc::getString(offer.offerDescription);
  // This text takes the number of characters in the offer as its argument: two unlocks among three
  // values give "2".
  if (offer.offerDescription == Loc::ID::txt_super_brinmo_outfits)
    description = Tools::StringFormat(description,
        {std::to_string(std::ranges::count(offer.itemValues, GLOBALTYPE::Reward_UnlockCharacter, &Value::Type))});
  // One description goes to the single label, two go to the pair of labels. Only the labels in use
  // are activated.
  if (offer.secondOfferDescription == Loc::ID::loc_none) return showOfferText(*offerDescription, description);
  showOfferText(*offerDescriptionFirstPart, description);
  showOfferText(*offerDescriptionSecondPart, Loc::getString(offer.secondOfferDescription));
}

void OfferLayout::showBundle(const Offer& offer) {
  showImageWhenLoaded(offer.itemImages.front(), *offerImage);
  // The large picture stands for the first value, so the tiles begin with the second.
  for (const OfferedReward& reward : rewardsOf(offer, 1))
    showOnTile(*engine::instantiate(rewardTemplate, rewardLayout)->getComponent<RewardTemplate>(),
        reward,
        GetRewardText(reward.itemValue));
  // One of the two children is the large picture.
  if (rewardLayout->childCount() == 2) plusSign->setActive(true);
}

void OfferLayout::fillTiles(const Offer& offer) {
  const std::vector<OfferedReward> rewards = rewardsOf(offer, 0);
  // Counts in the list without characters. For the values {character, A, B}, that list is {A, B},
  // and AllButTheFirst shows only B.
  std::size_t next = offer.layoutType == LayoutType::AllButTheFirst ? 1 : 0;
  for (const auto tile : rewardLayout->object().getComponentsInChildren<RewardTemplate>(true)) {
    // Spare tiles are hidden: with four tiles and two rewards, the last two become inactive.
    // Rewards beyond the last tile are not shown.
    tile->object().setActive(next < rewards.size());
    if (next >= rewards.size()) continue;
    const OfferedReward& reward = rewards[next++];
    showOnTile(*tile,
        reward,
        reward.itemName != Loc::ID::loc_none ? Loc::getString(reward.itemName) : GetRewardText(reward.itemValue));
  }
}

void OfferLayout::fallBackForMissingCharacters() {
  // Only the header is tested, but a single character missing from its font switches all the
  // listed labels, so that they keep a common look.
  const engine::Font& font = fontOf(*headerText);
  if (std::ranges::all_of(
          toUtf16(headerText->text()), [&](char32_t character) { return font.hasCharacter(character); }))
    return;
  for (const auto label : textsToUseFallbackFontMat) {
    // A label whose font has no fallbacks keeps its font, but still gets the material and line
    // spacing.
    if (const auto& others = fontOf(*label).fallbacks; !others.empty()) label->setFont(others.front());
    label->setMaterial(FontFallBackMat);
    label->setLineSpacing(1);
  }
}
