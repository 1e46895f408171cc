#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <string_view>
#include <vector>

struct LootTableGroup {
  std::string ID;
  std::string lootTableGroupID;  // the loot table to which this row belongs
  std::string itemName;          // see ChestRewardsGetter::GetItem
  std::int32_t quantityMin = 0;
  std::int32_t quantityMax = 0;
  float rate = 0;  // percent; a roll can be exactly 100, so the rates of a table must add up to more than that
  FIELDS(ID, lootTableGroupID, itemName, quantityMin, quantityMax, rate)
};

class LootTableGroupAsset : public engine::ConfigAsset {
public:
  std::vector<LootTableGroup> entries;
  FIELDS(entries)

  // Sets "NIL" and -1 if the roll lies above the sum of the table's rates.
  void Roll(std::string_view lootTableGroupID, std::string& item, std::int32_t& quantity) const;
};
