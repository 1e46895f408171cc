/*
 * Finds the cost row for a rarity and level, and the level at which gadgets of a rarity start.
 */
#include "game/meta/tables/GadgetLevelUpCostConfigAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/meta/tables/TableRows.hpp"

ASSET(GadgetLevelUpCostConfigAsset, engine::ConfigAsset);

GadgetLevelUpCostConfig GadgetLevelUpCostConfigAsset::Get(Rarity rarity, std::int32_t level) const {
  return TableRows::first(
      values,
      [=](const auto& row) { return row.rarity == rarity && row.level == level; },
      "no match for rarity, level: " + engine::nameOf(rarity) + ", " + std::to_string(level));
}

std::int32_t GadgetLevelUpCostConfigAsset::GetStartingLevel(Rarity rarity) const {
  const GadgetLevelUpCostConfig start = TableRows::first(
      values,
      [=](const auto& row) { return row.rarity == rarity && row.isStartingLevel; },
      "no match for rarity: " + engine::nameOf(rarity));
  // An empty row has the flag unset, so testing it tells a missing rarity from a real starting
  // level, even one of 0.
  return start.isStartingLevel ? start.level : -1;
}
