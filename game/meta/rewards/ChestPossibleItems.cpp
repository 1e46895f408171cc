/*
 * Turns integer rolls from 0 to 100 into rarities by comparing them with accumulated weights, and
 * draws stats and counts for chests.
 */
#include "game/meta/rewards/ChestPossibleItems.hpp"

#include "engine/base/Random.hpp"

Rarity TokenWeights::RollRarity() const {
  const int roll = engine::Random::range(0, 101);
  if (roll < common) return Rarity::Common;
  if (roll < common + rare) return Rarity::Rare;
  return roll < common + rare + epic ? Rarity::Epic : Rarity::Legendary;
}

std::int32_t ChestPossibleItems::RandomDrawCount() const {
  std::int32_t count = 0;
  for (const TokenWeights& weights : randomStat) count += weights.draws;
  return count;
}

Rarity PlayerProgress::Helper::GetRandomRarity() {
  constexpr RarityWeight weights[] = {{Rarity::Rare, 80}, {Rarity::Epic, 14}, {Rarity::Legendary, 6}};
  int roll = engine::Random::range(0, 101);
  // Rolls 0 to 80 give Rare, 81 to 94 Epic and 95 to 100 Legendary. The weights add up to 100, so
  // the loop returns for every roll.
  for (const auto& [rarity, weight] : weights)
    if ((roll -= weight) <= 0) return rarity;
  return Rarity::Legendary;
}

// Draws 1, 2 or 3, so the numeric values of StatType matter here.
StatType PlayerProgress::Helper::GetRandomType() { return static_cast<StatType>(engine::Random::range(1, 4)); }
