/*
 * Turns a chest id into a list of rewards. The gacha table gives the rows of the chest, Draw rolls
 * an item name and a quantity for each draw of a row, and GetItem looks the name up in lootItems
 * to decide how the reward is filled. Tokens and currencies are filled directly, while shards need
 * a gadget, which fillShards searches for with fallbacks. The player's gadgets are read but not
 * changed, so a gadget drawn as new still counts as new in later draws of the same chest.
 */
#include "game/meta/rewards/ChestRewardsGetter.hpp"

#include "game/framework/core/Log.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/VictoryRoadTransactor.hpp"
#include "game/meta/rewards/ChestPossibleItems.hpp"
#include "game/meta/rewards/GachaTableConfigAsset.hpp"
#include "game/meta/rewards/LootTableGroupAsset.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/util/collections/ListExtensions.hpp"
#include "game/util/text/StringExtensions.hpp"

#include <algorithm>

namespace {

// OwnShards and NewShards differ only in the kind of gadget that is tried first; the fallbacks of
// fillShards can end at the other kind.
enum class LootKind : std::uint8_t { Token, Currency, OwnShards, NewShards };

struct LootItem {
  std::string_view name;
  LootKind kind;
  Rarity rarity{};
  StatType stat{};
};

// clang-format off
constexpr LootItem lootItems[] = {
    {"COMMON TOKEN",              LootKind::Token,     Rarity::Common},
    {"RARE TOKEN",                LootKind::Token,     Rarity::Rare},
    {"EPIC TOKEN",                LootKind::Token,     Rarity::Epic},
    {"LEGENDARY TOKEN",           LootKind::Token,     Rarity::Legendary},
    {"COMMON RUN TOKEN",          LootKind::Token,     Rarity::Common,    StatType::run},
    {"RARE RUN TOKEN",            LootKind::Token,     Rarity::Rare,      StatType::run},
    {"EPIC RUN TOKEN",            LootKind::Token,     Rarity::Epic,      StatType::run},
    {"LEGENDARY RUN TOKEN",       LootKind::Token,     Rarity::Legendary, StatType::run},
    {"RARE CLIMB TOKEN",          LootKind::Token,     Rarity::Rare,      StatType::climb},
    {"EPIC CLIMB TOKEN",          LootKind::Token,     Rarity::Epic,      StatType::climb},
    {"LEGENDARY CLIMB TOKEN",     LootKind::Token,     Rarity::Legendary, StatType::climb},
    {"RARE WALLRUN TOKEN",        LootKind::Token,     Rarity::Rare,      StatType::wallrun},
    {"EPIC WALLRUN TOKEN",        LootKind::Token,     Rarity::Epic,      StatType::wallrun},
    {"LEGENDARY WALLRUN TOKEN",   LootKind::Token,     Rarity::Legendary, StatType::wallrun},
    {"GOLD",                      LootKind::Currency},
    {"GEM",                       LootKind::Currency},
    {"COMMON ITEM SHARDS",        LootKind::OwnShards, Rarity::Common},
    {"RARE ITEM SHARDS",          LootKind::OwnShards, Rarity::Rare},
    {"EPIC ITEM SHARDS",          LootKind::OwnShards, Rarity::Epic},
    {"LEGENDARY ITEM SHARDS",     LootKind::OwnShards, Rarity::Legendary},
    {"NEW RARE ITEM SHARDS",      LootKind::NewShards, Rarity::Rare},
    {"NEW EPIC ITEM SHARDS",      LootKind::NewShards, Rarity::Epic},
    {"NEW LEGENDARY ITEM SHARDS", LootKind::NewShards, Rarity::Legendary},
};
// clang-format on

bool chooseGadget(const std::vector<std::string>& candidates, std::string& gadgetId) {
  // Clears the id if nothing matches, so that the caller does not keep one from before. GetRandom
  // is called only with a list that has an element.
  gadgetId = candidates.empty() ? std::string() : ListExtensions::GetRandom(candidates);
  return !candidates.empty();
}

// Searches by recursion until a gadget is found. Own Epic shards with `isRoot` try own Epic, new
// Epic, own Rare, new Rare, own Common and new Common, in this order. If all fail, the id stays
// empty and the rarity is not set. Otherwise the reward gets the rarity and kind that were found,
// which may differ from those requested.
void fillShards(Reward& reward, Rarity rarity, bool isNew, bool isRoot) {
  // Marks the reward as shards even if no gadget is found. Each recursive call emplaces again and
  // destroys the string behind `id`, so `id` must not be used after such a call.
  std::string& id = reward.gadget.emplace();
  if (isNew ? ChestRewardsGetter::TryGetRandomUnownGadget(rarity, id)
            : ChestRewardsGetter::TryGetRandomOwnGadget(rarity, id)) {
    reward.rarity = rarity;
    reward.isNewGadget = isNew;
  } else if (isRoot) {
    fillShards(reward, rarity, !isNew, false);
  } else if (rarity > Rarity::Common) {
    // The kind is flipped back to the one the search began with, and `isRoot` is true again so
    // that the lower rarity also gets both tries. The subtraction needs rarities with consecutive
    // values.
    fillShards(reward, static_cast<Rarity>(engine::toInt(rarity) - 1), !isNew, true);
  }
}

}  // namespace

std::vector<Reward> ChestRewardsGetter::GetChestRewards(std::string_view groupID) {
  std::vector<Reward> rewards;
  for (const GachaTableValue& row : PlayerProgressModule::instance()->gachaTableConfigAsset->GetAll(groupID)) {
    for (const ChestReward& drawn : Draw(row)) {
      Reward reward{.amount = drawn.quantity};
      GetItem(drawn.item, reward);
      // Only shards are merged: 5 and 3 shards of one gadget become a single reward of 8, while
      // two token draws stay two rewards. Shards without a chosen gadget share the empty id, so
      // they are merged too.
      const auto same = reward.gadget ? std::ranges::find(rewards, reward.gadget, &Reward::gadget) : rewards.end();
      if (same != rewards.end())
        same->amount += reward.amount;
      else
        rewards.push_back(std::move(reward));
    }
  }
  return rewards;
}

std::vector<ChestReward> ChestRewardsGetter::Draw(const GachaTableValue& row) {
  // A negative count becomes 0 before the cast, which would otherwise turn it into a huge size.
  std::vector<ChestReward> draws(static_cast<std::size_t>(std::max(0, row.Draw_Count)));
  for (auto& [item, quantity] : draws)
    PlayerProgressModule::instance()->lootTableGroupAsset->Roll(row.LootTable_GroupID, item, quantity);
  return draws;
}

void ChestRewardsGetter::GetItem(std::string_view item, Reward& reward) {
  // The names in the table must be in upper case, because only the searched name is converted.
  const LootItem* const found = std::ranges::find(lootItems, stringExtensions::ToUpper(item), &LootItem::name);
  if (found == std::end(lootItems)) return Log::WriteWarning("No entry for: " + std::string(item));
  switch (found->kind) {
    case LootKind::Token: FillToken(reward, found->rarity, found->stat); break;
    // Keeps the spelling of the loot table, not the converted name.
    case LootKind::Currency: reward.currency = item; break;
    case LootKind::OwnShards: FillOwn(reward, found->rarity, true); break;
    case LootKind::NewShards: FillNew(reward, found->rarity, true); break;
  }
}

void ChestRewardsGetter::FillOwn(Reward& reward, Rarity rarity, bool isRoot) {
  fillShards(reward, rarity, false, isRoot);
}

void ChestRewardsGetter::FillNew(Reward& reward, Rarity rarity, bool isRoot) {
  fillShards(reward, rarity, true, isRoot);
}

bool ChestRewardsGetter::TryGetRandomOwnGadget(Rarity rarity, std::string& gadgetId) {
  const GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  std::vector<std::string> candidates;
  // A gadget that is on the list at level 0 does not count as owned here.
  for (const GadgetProgress& gadget : gadgets.gadgetProgressions->value.own)
    if (gadget.level > 0 && gadgets.gadgetConfigAsset->Get(gadget.gadgetId).rarity == rarity)
      candidates.push_back(gadget.gadgetId);
  return chooseGadget(candidates, gadgetId);
}

bool ChestRewardsGetter::TryGetRandomUnownGadget(Rarity rarity, std::string& gadgetId) {
  const GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  // Includes trophies that are won but not yet saved: with 90 saved and 20 pending, the tier is
  // the one for 110. A new league therefore counts before the victory road has shown it.
  const std::int32_t trophies = VictoryRoadTransactor::Instance()->TrophiesAfterRun();
  const auto tier =
      static_cast<VictoryRoadTier>(PlayerProgressModule::instance()->VictoryRoadTierAsset()->GetTierIndex(trophies));
  std::vector<std::string> candidates;
  for (const GadgetConfigValue& gadget : gadgets.gadgetConfigAsset->GetAllWithRarityAndTier(rarity, tier))
    if (!gadgets.gadgetProgressions->value.GetIsOwn(gadget.iD)) candidates.push_back(gadget.iD);
  return chooseGadget(candidates, gadgetId);
}

void ChestRewardsGetter::FillToken(Reward& reward, Rarity rarity, StatType statType) {
  reward.rarity = rarity;
  reward.stat = statType == StatType::NONE ? GetRandomStat() : statType;
}

StatType ChestRewardsGetter::GetRandomStat() { return PlayerProgress::Helper::GetRandomType(); }
