#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/tables/Rarity.hpp"
#include "game/util/text/NumberText.hpp"

#include <string>
#include <string_view>
#include <vector>

// What it costs to raise a gadget from `level` to the next one.
struct GadgetLevelUpCostConfig {
  static constexpr std::int32_t MAX_LEVEL = 13;

  std::string id;
  Rarity rarity{};
  std::int32_t level = 0;
  std::int32_t shardsToLevelUp = 0;
  std::int32_t goldToLevelUp = 0;
  bool isStartingLevel = false;
  std::int32_t cumulativeShards = 0;  // shards for all steps up to and including this one: shards are never spent
  FIELDS(id, rarity, level, shardsToLevelUp, goldToLevelUp, isStartingLevel, cumulativeShards)

  static std::string LevelFormat(std::string_view level) { return "Lv" + std::string(level); }
  static std::string LevelFormat(std::int32_t level) { return LevelFormat(std::to_string(level)); }
  static std::string ExpFormat(std::int32_t left, std::int32_t next) {
    return NumberText::grouped(left) + "/" + NumberText::grouped(next);
  }
};

class GadgetLevelUpCostConfigAsset : public engine::ConfigAsset {
public:
  std::vector<GadgetLevelUpCostConfig> values;
  FIELDS(values)

  // If there is no such row, both log a warning; `Get` returns an empty row, `GetStartingLevel` -1.
  GadgetLevelUpCostConfig Get(Rarity rarity, std::int32_t level) const;
  std::int32_t GetStartingLevel(Rarity rarity) const;
};
