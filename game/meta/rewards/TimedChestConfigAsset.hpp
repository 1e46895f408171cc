#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/tables/Rarity.hpp"

#include <vector>

struct TimedChestConfig {
  Rarity rarity{};
  std::int32_t chance = 0;  // percent
  std::int32_t waitInSeconds = 0;
  FIELDS(rarity, chance, waitInSeconds)
};

// The probability of each training bag, and the duration of its training.
class TimedChestConfigAsset : public engine::ConfigAsset {
public:
  std::vector<TimedChestConfig> values;
  FIELDS(values)

  // Returns `NONE` if the roll lies above the sum of all chances.
  Rarity GetRarityByChance() const;
  TimedChestConfig Get(Rarity rarity) const;
};
