#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/tables/Rarity.hpp"

#include <cstdint>
#include <string>
#include <vector>

namespace GameSettings {

struct DifficultyConfig {
  std::int32_t racesUnlocked = 0;
  std::vector<std::string> roundBotGroups;  // BotGroup ids by round
  std::string botGroups;
  std::int32_t raceNumber = 0;
  // The range for the sum of a bot's stats.
  std::int32_t maxPower = 0;
  std::int32_t minPower = 0;
  RarityFlag rarity{};
  std::int32_t botSkillLevelIncrease = 0;  // for a bot that is stronger than the player
  std::int32_t botSkillLevelDecrease = 0;
  FIELDS(racesUnlocked,
      roundBotGroups,
      botGroups,
      raceNumber,
      maxPower,
      minPower,
      rarity,
      botSkillLevelIncrease,
      botSkillLevelDecrease)

  // Read a row of a spreadsheet: `Create` in the present layout, `Create_1_7_0` in an older one. Both throw for a
  // malformed cell.
  static DifficultyConfig Create(const std::vector<std::string>& row);
  static DifficultyConfig Create_1_7_0(const std::vector<std::string>& row);
};

// The difficulty of the races: one row for each race, in their order.
class DifficultyConfigAsset : public engine::ConfigAsset {
public:
  std::vector<DifficultyConfig> configs;
  FIELDS(configs)

  // Returns the nearest row if `index` lies outside the table.
  DifficultyConfig GetClamped(std::int32_t index) const;
};

}  // namespace GameSettings
