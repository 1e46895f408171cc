#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/tables/Rarity.hpp"

#include <vector>

struct StatsTokenConfig {
  Rarity rarity{};
  std::int32_t amount = 0;
  FIELDS(rarity, amount)
};

// How many points of a stat a token gives.
class StatsTokenConfigAsset : public engine::ConfigAsset {
public:
  std::vector<StatsTokenConfig> values;
  FIELDS(values)

  StatsTokenConfig Get(Rarity rarity) const;
};
