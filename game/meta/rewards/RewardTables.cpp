// Implements the look-ups of the tables in this folder.

#include "engine/base/LowerCase.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "game/meta/rewards/GachaTableConfigAsset.hpp"
#include "game/meta/rewards/GiftBoxAsset.hpp"
#include "game/meta/rewards/LootTableGroupAsset.hpp"
#include "game/meta/rewards/RewardGroupAsset.hpp"
#include "game/meta/rewards/StatsTokenConfigAsset.hpp"
#include "game/meta/rewards/TimedChestConfigAsset.hpp"
#include "game/meta/tables/TableRows.hpp"
#include "game/util/Tools.hpp"

using TableRows::where;

ASSET(GachaTableConfigAsset, engine::ConfigAsset);
ASSET(GiftBoxAsset, engine::ConfigAsset);
ASSET(LootTableGroupAsset, engine::ConfigAsset);
ASSET(RewardGroupAsset, engine::ConfigAsset);
ASSET(StatsTokenConfigAsset, engine::ConfigAsset);
ASSET(TimedChestConfigAsset, engine::ConfigAsset);

static constexpr std::string_view noRowForRarity = "something went wrong!";

// Lets both chest look-ups return an empty result for an empty id, with a warning, before they
// search the rows.
static bool namesAChest(std::string_view groupId) {
  if (groupId.empty()) Log::WriteWarning("groupId cannot be null");
  return !groupId.empty();
}

GachaTableValue GachaTableConfigAsset::Get(std::string_view groupId) const {
  if (!namesAChest(groupId)) return {};
  return TableRows::first(
      values, where(&GachaTableValue::GROUP_ID, groupId), "No value of groupId: " + std::string(groupId));
}

std::vector<GachaTableValue> GachaTableConfigAsset::GetAll(std::string_view groupId) const {
  if (!namesAChest(groupId)) return {};
  return TableRows::all(values, where(&GachaTableValue::GROUP_ID, groupId));
}

void LootTableGroupAsset::Roll(std::string_view lootTableGroupID, std::string& item, std::int32_t& quantity) const {
  item = "NIL";
  quantity = -1;
  // The roll is reduced by the rate of each row of this table that it passes. With rates of 30 and
  // 71, a roll of 45 misses the first row, becomes 15 and hits the second. Rows of other tables
  // leave it unchanged.
  float roll = engine::Random::range(0.0f, 100.0f);
  for (const LootTableGroup& row : entries) {
    if (row.lootTableGroupID != lootTableGroupID) continue;
    if (roll < row.rate) {
      item = row.itemName;
      // The upper bound of an integer range is excluded, hence the 1: quantities from 2 to 4 need
      // range(2, 5).
      quantity = engine::Random::range(row.quantityMin, row.quantityMax + 1);
      break;
    }
    roll -= row.rate;
  }
  Log::WriteDebugDetailed("LootTableGroupAsset",
      Tools::StringFormat("Roll({0}, out {1}, out {2})", {lootTableGroupID, item, std::to_string(quantity)}),
      Log::DLevel1);
}

StatsTokenConfig StatsTokenConfigAsset::Get(Rarity rarity) const {
  return TableRows::first(values, where(&StatsTokenConfig::rarity, rarity), noRowForRarity);
}

Rarity TimedChestConfigAsset::GetRarityByChance() const {
  // Rolls 0 to 99, so chances that add up to 100 cover every case. With chances of 50, 30 and 20,
  // a roll of 65 becomes 15, then -15, and selects the second row. A roll of exactly 50 becomes 0
  // and also goes to the second row.
  int roll = engine::Random::range(0, 100);
  for (const TimedChestConfig& row : values)
    if ((roll -= row.chance) < 0) return row.rarity;
  Log::WriteWarning(noRowForRarity);
  return Rarity::NONE;
}

TimedChestConfig TimedChestConfigAsset::Get(Rarity rarity) const {
  return TableRows::first(values, where(&TimedChestConfig::rarity, rarity), noRowForRarity);
}

std::int32_t GiftBox::Likes() const { return engine::Random::range(likeMin, likeMax + 1); }

GiftBox GiftBox::Create(const std::vector<std::string>& row) {
  using TableRows::Cells;
  const Cells cells(row);
  const std::string range = cells.text(3);
  const std::size_t dash = range.find('-');
  // Refusing has to end the function: npos + 1 wraps to 0, so both halves below would otherwise be
  // the whole text.
  if (dash == range.npos) Cells::refuse(range);
  // The text is split at the first dash, so "10-25" gives a minimum of 10 and a maximum of 25.
  return {cells.text(1), Cells::strictInteger(range.substr(0, dash)), Cells::strictInteger(range.substr(dash + 1))};
}

RewardGroup RewardGroupAsset::Get(std::string_view groupID) const {
  // Without this, an empty id would match a row whose own id is empty.
  if (groupID.empty()) return {};
  const std::string wanted = engine::lowerCase(groupID);
  // No message is passed for a missing row; callers can recognise the empty group with IsEmpty.
  return TableRows::first(
      rewardGroups, [&](const RewardGroup& row) { return engine::lowerCase(row.groupID) == wanted; });
}

void RewardGroupAsset::Validate(std::int32_t i) const { Log::WriteDebug(std::to_string(i)); }
