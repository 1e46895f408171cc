#pragma once

#include "game/meta/rewards/Reward.hpp"

#include <string>
#include <string_view>
#include <vector>

struct GachaTableValue;

struct ChestReward {
  std::string item;  // as the loot table names it
  std::int32_t quantity = 0;
};

// Draws what a chest holds, by the tables and gadgets of the progress modules. It grants nothing:
// PlayerProgressModule::GetChestRewards does.
class ChestRewardsGetter {
public:
  // The shards of one gadget come as one reward. Empty for an unknown chest.
  static std::vector<Reward> GetChestRewards(std::string_view groupID);
  static std::vector<ChestReward> Draw(const GachaTableValue& row);
  // "GOLD", "RARE TOKEN", "EPIC CLIMB TOKEN", "RARE ITEM SHARDS", "NEW EPIC ITEM SHARDS" …, in upper or lower case. An
  // unknown name is warned of and fills nothing.
  static void GetItem(std::string_view item, Reward& reward);

  // Shards for an owned or for a new gadget. Without one the other kind is tried if `isRoot`, then the rarities below.
  static void FillOwn(Reward& reward, Rarity rarity, bool isRoot);
  static void FillNew(Reward& reward, Rarity rarity, bool isRoot);
  static bool TryGetRandomOwnGadget(Rarity rarity, std::string& gadgetId);
  // Among those of the player's league.
  static bool TryGetRandomUnownGadget(Rarity rarity, std::string& gadgetId);

  // NONE: any stat.
  static void FillToken(Reward& reward, Rarity rarity, StatType statType);
  static StatType GetRandomStat();
};
