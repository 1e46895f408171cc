#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <string_view>
#include <vector>

// A part of a chest's contents: `Draw_Count` draws from one loot table.
struct GachaTableValue {
  std::string ID;
  std::string GROUP_ID;  // id of the chest
  std::string Chest_Name;
  std::string LootTable_GroupID;
  std::int32_t Draw_Count = 0;
  float Rate = 0;
  FIELDS(ID, GROUP_ID, Chest_Name, LootTable_GroupID, Draw_Count, Rate)
};

// The contents of all chests.
class GachaTableConfigAsset : public engine::ConfigAsset {
public:
  std::vector<GachaTableValue> values;
  FIELDS(values)

  GachaTableValue Get(std::string_view groupId) const;
  std::vector<GachaTableValue> GetAll(std::string_view groupId) const;
};
