/*
 * Pays out the reward of a victory road row and reports the row to analytics. TryShowRewardGet
 * picks the branch by the kind of the group; the give functions change the progress, save it and
 * return a Reward that describes the gift to the screen. Saving comes before showing, because the
 * screens work back from the saved state: the coin counter, for instance, subtracts the amount
 * from the balance.
 */
#include "game/meta/screens/road/RoadRewards.hpp"

#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/rewards/RewardGroupAsset.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/text/StringExtensions.hpp"

namespace {

// Wraps the reward in a list of one, so that a single gift uses the same screens as a chain from a
// chest.
void showRoadReward(Reward reward) { RewardGetGUIPanelHelper{.r = {std::move(reward)}}.NextItem(); }

void showRoadChest(std::string key, std::vector<Reward> rewards) {
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_GetChest, {std::move(key), std::move(rewards)});
}

Reward giveSkin(const RewardGroup& group) {
  const PlayerProgressModule& progress = *PlayerProgressModule::instance();
  // The item ID of the group is resolved to a concrete skin here, and the skin ID of that style is
  // what gets saved and shown.
  const SkinStyle style = progress.skinsAsset->GetSkinStyleSkinReward(group.itemID);
  progress.skinsProgress->value.Give(style.skinID);
  progress.skinsProgress->Save();
  return {.rarity = style.rarity, .skinID = style.skinID};
}

Reward giveShards(const RewardGroup& group) {
  GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  const Rarity rarity = gadgets.gadgetConfigAsset->Get(group.itemID).rarity;
  // A gadget that is not owned yet first gets the starting level for its rarity and its mark as
  // new. The points are added in both cases, and one Save covers all the changes.
  if (!gadgets.gadgetProgressions->value.GetIsOwn(group.itemID)) {
    gadgets.AddLevel(group.itemID, gadgets.gadgetLevelUpCostConfigAsset->GetStartingLevel(rarity));
    gadgets.SetIsNew(group.itemID, true);
  }
  gadgets.AddPoints(group.itemID, group.quantity);
  gadgets.Save();
  return {.rarity = rarity, .gadget = group.itemID, .amount = group.quantity};
}

Reward giveGold(const RewardGroup& group) {
  PlayerProgress::ResourcesPlayerProgress& resources = *PlayerProgressModule::instance()->resources;
  resources.value.Modify("GOLD", group.quantity);
  resources.Save();
  return {.currency = "GOLD", .amount = group.quantity};
}

}  // namespace

void RoadRewards::Track(std::size_t rowIndex, const RewardGroup& reward) {
  const PlayerProgressModule& progress = *PlayerProgressModule::instance();
  const VictoryRoadReward& row = progress.VictoryRoadAsset()->rewards.at(rowIndex);
  const auto league = static_cast<VictoryRoadTier>(progress.VictoryRoadTierAsset()->GetTierIndex(row.unlock));
  // Joins the race and the reward of a row into one value. A row with both yields "Map + " and the
  // reward type; a row with only one of them yields just that one.
  const auto both = [&](const std::string& ofRace, const std::string& ofReward) {
    return row.raceUnlocked.empty() ? ofReward : reward.IsEmpty() ? ofRace : ofRace + " + " + ofReward;
  };
  Analytics::Instance->TrackVictoryRoadTierUnlocked({.tier_id = static_cast<std::int32_t>(rowIndex),
      .item_type = both("Map", reward.rewardType),
      .item_id = both(row.raceUnlocked, reward.itemID),
      .league = engine::nameOf(league)});
}

bool RoadRewards::TryShowRewardGet(const RewardGroup& reward) {
  if (reward.IsSkin()) {
    showRoadReward(giveSkin(reward));
  } else if (reward.IsRandomSkin()) {
    // The skin is given before the chest opens, and the chest then reveals it as its only reward.
    // The key is built from the rarity: an epic skin asks for "EPIC_RANDOM_SKIN".
    const Reward skin = giveSkin(reward);
    showRoadChest(stringExtensions::ToUpper(engine::nameOf(skin.rarity)) + "_RANDOM_SKIN", {skin});
  } else if (reward.IsThemeKey()) {
    // Nothing is saved in this branch; it only shows the key.
    showRoadReward({.theme = reward.itemID});
  } else if (reward.IsGadget()) {
    showRoadReward(giveShards(reward));
  } else if (reward.IsGachaChest()) {
    showRoadChest(reward.itemID, PlayerProgressModule::instance()->GetChestRewards(reward.itemID));
  } else if (reward.IsCurrency()) {
    showRoadReward(giveGold(reward));
  } else {
    // No screen was opened, so the caller has to lead the player on.
    return false;
  }
  return true;
}
