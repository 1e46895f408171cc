#pragma once

#include "game/opponents/bots/BotBehaviorAsset.hpp"

// How bots stay near the player.
class BotConfigAsset : public engine::ConfigAsset {
public:
  ENUM_IN_CLASS(BotSkill, std::int32_t, BoostUntilDistance, BoostInSeconds, Teleport)

  struct Config {
    BotSkill Skill{};
    float DistanceCheck = 0;  // metres before or behind the player from which it applies
    float X = 0;              // the speed of a boost, or the distance from the player to teleport to
    float Y = 0;              // where or when a boost ends
    FIELDS(Skill, DistanceCheck, X, Y)
  };

  // The first config that applies counts.
  struct ConfigGroup {
    BotBehaviorAsset::BotLevel Level{};
    std::vector<Config> InFrontConfigs;
    std::vector<Config> BehindConfigs;
    FIELDS(Level, InFrontConfigs, BehindConfigs)
  };

  // An empty one when the level has none.
  ConfigGroup GetGroupConfig(BotBehaviorAsset::BotLevel level) const;

  std::vector<ConfigGroup> ConfigGroups;
  FIELDS(ConfigGroups)
};
