#pragma once

#include "engine/base/Fields.hpp"
#include "game/meta/tables/Rarity.hpp"
#include "game/meta/tables/StatType.hpp"

#include <vector>

// A number of draws of tokens, and the probability of each rarity in percent.
struct TokenWeights {
  std::int32_t draws = 0;
  std::int32_t common = 0, rare = 0, epic = 0, legendary = 0;
  FIELDS(draws, common, rare, epic, legendary)

  Rarity RollRarity() const;
};

// What a training bag may contain.
struct ChestPossibleItems {
  std::int32_t coinMin = 0, coinMax = 0, gemMax = 0;
  TokenWeights specifiedStat;
  std::vector<TokenWeights> randomStat;
  std::int32_t newItemChance = 0;  // percent
  Rarity newItemRarity{};
  FIELDS(coinMin, coinMax, gemMax, specifiedStat, randomStat, newItemChance, newItemRarity)

  std::int32_t RandomDrawCount() const;
};

struct RarityWeight {
  Rarity rarity{};
  std::int32_t weight = 0;
};

namespace PlayerProgress::Helper {

// Returns Rare in about 80 % of all cases, Epic in 14 % and Legendary in 6 %.
Rarity GetRandomRarity();
StatType GetRandomType();

}  // namespace PlayerProgress::Helper
