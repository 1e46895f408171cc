/*
 * Checks how equipped items change the stats of a collector and how skills are switched. Stats are
 * running totals carried from call to call, so the expected numbers depend on the order of the
 * calls.
 */
#include "game/util/gameplay/ItemsDataCollectorBase.hpp"

#include <gtest/gtest.h>

namespace {

engine::Asset<ItemAsset> itemOf(GLOBALTYPE type, std::vector<ItemAssetBase::ItemStat> stats = {}) {
  const auto item = engine::createAsset<ItemAsset>();
  item->globalType = type;
  item->stats = std::move(stats);
  return item;
}

constexpr auto helmet = static_cast<GLOBALTYPE>(1), boots = static_cast<GLOBALTYPE>(2);

}  // namespace

TEST(ItemsDataCollector, EveryChangeAppliesAllItemsAgain) {
  ItemsDataCollectorBase items({{STATTYPE::Speed, {.value = 10}}});
  items.Equip(itemOf(helmet, {{STATTYPE::Speed, {.value = 5}, StatAction::Increment}}));
  EXPECT_EQ(items.GetActiveStatValue(STATTYPE::Speed), 15);
  // The boots bring no stats, but the helmet's 5 is added once more, to the current value and not
  // to the base one: 10, 15, 20.
  items.Equip(itemOf(boots));
  EXPECT_EQ(items.GetActiveStatValue(STATTYPE::Speed), 20);
  EXPECT_EQ(items.GetActiveStatValue(STATTYPE::Health), 0);

  items.UnequipAndReplace(itemOf(helmet), itemOf(boots));
  EXPECT_TRUE(items.IsItemEquipped(helmet)) << "the first item stays";
  items.UnequipAndReplace(itemOf(boots), itemOf(helmet));
  EXPECT_FALSE(items.IsItemEquipped(boots));
  items.Unequip(helmet);
  EXPECT_EQ(items.EquippedItems.size(), 1u);
  EXPECT_EQ(items.GetActiveStatValue(STATTYPE::Speed), 30);
}

TEST(ItemsDataCollector, SkillsNeedASet) {
  ItemsDataCollectorBase items({});
  // Without a set of skills this switch has no visible effect.
  items.ToggleSkill(SKILLTYPE::Magnet, true);
  EXPECT_FALSE(items.IsSkillActive(SKILLTYPE::Magnet));
  items.EnableSkillToggle({SKILLTYPE::Magnet});
  EXPECT_TRUE(items.IsSkillActive(SKILLTYPE::Magnet));
  EXPECT_FALSE(items.IsSkillActive(SKILLTYPE::DoubleCoins));
  items.ResetSkillToggleValues(true, {});
  EXPECT_FALSE(items.IsSkillActive(SKILLTYPE::Magnet));
}
