#pragma once

#include "game/meta/rewards/Reward.hpp"

#include <string>
#include <string_view>
#include <vector>

struct GachaTableValue;

struct ChestReward {
  std::string item;  // the item's name in the loot table
  std::int32_t quantity = 0;
};

// Draws the contents of a chest, with the tables and gadgets of the progress modules. It gives nothing to the player:
// PlayerProgressModule::GetChestRewards does.
class ChestRewardsGetter {
public:
  // Combines the shards of one gadget into one reward. Returns an empty list for an unknown chest.
  static std::vector<Reward> GetChestRewards(std::string_view groupID);
  static std::vector<ChestReward> Draw(const GachaTableValue& row);
  // Fills `reward` for an item such as "GOLD", "RARE TOKEN", "EPIC CLIMB TOKEN", "RARE ITEM SHARDS" or "NEW EPIC ITEM
  // SHARDS", in upper or lower case. For an unknown name it logs a warning and changes nothing.
  static void GetItem(std::string_view item, Reward& reward);

  // Choose the gadget whose shards are given: `FillOwn` one that the player owns, `FillNew` one that he does not. If
  // there is none of this rarity, the other kind is tried (only with `isRoot`), then the next lower rarity.
  static void FillOwn(Reward& reward, Rarity rarity, bool isRoot);
  static void FillNew(Reward& reward, Rarity rarity, bool isRoot);
  static bool TryGetRandomOwnGadget(Rarity rarity, std::string& gadgetId);
  // Considers only gadgets that become available in the player's league.
  static bool TryGetRandomUnownGadget(Rarity rarity, std::string& gadgetId);

  // `StatType::NONE` chooses a random stat.
  static void FillToken(Reward& reward, Rarity rarity, StatType statType);
  static StatType GetRandomStat();
};
