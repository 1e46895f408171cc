#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <string_view>
#include <vector>

struct LootTableGroup {
  std::string ID;
  std::string lootTableGroupID;  // its table
  std::string itemName;          // see ChestRewardsGetter::GetItem
  std::int32_t quantityMin = 0;
  std::int32_t quantityMax = 0;
  float rate = 0;  // percent; a roll can be 100, so a table's rates must add up to more
  FIELDS(ID, lootTableGroupID, itemName, quantityMin, quantityMax, rate)
};

class LootTableGroupAsset : public engine::ConfigAsset {
public:
  std::vector<LootTableGroup> entries;
  FIELDS(entries)

  // "NIL" and -1 when the roll lies beyond the table's rates.
  void Roll(std::string_view lootTableGroupID, std::string& item, std::int32_t& quantity) const;
};
