/*
 * Picks the picture of a reward from the table that matches its type. Only one type can match, so
 * the order of the tests does not affect the result.
 */
#include "game/meta/rewards/PictureOfReward.hpp"

#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/rewards/RewardGroupAsset.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"

engine::Asset<engine::Sprite> PictureOfReward(const RewardGroup& reward,
    const CurrencySpritesAsset& currencies,
    const GachaSpriteAsset& chests,
    const GadgetSpritesAsset& gadgets) {
  if (reward.IsSkin())
    return PlayerProgressModule::instance()->skinsAsset->GetSkinStyleSkinReward(reward.itemID).sprite;
  // A random skin has no picture of its own item, so its type serves as the key among the chest
  // pictures.
  if (reward.IsRandomSkin()) return chests.Get(reward.rewardType).sprite;
  if (reward.IsGachaChest()) return chests.Get(reward.itemID).sprite;
  if (reward.IsCurrency()) return currencies.Get("Gold").sprite;
  if (reward.IsGadget()) return gadgets.Get(reward.itemID).sprite;
  return {};
}
