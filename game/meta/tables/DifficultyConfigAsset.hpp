#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <vector>

// As bits, with a name for each mixture.
ENUM(RarityFlag, std::int32_t, NONE, Common, Rare, RareCommon, Epic, EpicCommon, EpicRare, EpicRareCommon, Legendary)

namespace GameSettings {

struct DifficultyConfig {
  std::int32_t racesUnlocked = 0;
  std::vector<std::string> roundBotGroups;  // BotGroup ids by round
  std::string botGroups;
  std::int32_t raceNumber = 0;
  // What the stats of a bot add up to.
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
};

// How hard the races are: a row for each, in their order.
class DifficultyConfigAsset : public engine::ConfigAsset {
public:
  std::vector<DifficultyConfig> configs;
  FIELDS(configs)
};

}  // namespace GameSettings
