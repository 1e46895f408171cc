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

// How probable the training bags are, and how long they take.
class TimedChestConfigAsset : public engine::ConfigAsset {
public:
  std::vector<TimedChestConfig> values;
  FIELDS(values)

  // NONE for what the chances leave of 100.
  Rarity GetRarityByChance() const;
  TimedChestConfig Get(Rarity rarity) const;
};
