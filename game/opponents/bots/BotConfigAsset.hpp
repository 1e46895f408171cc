#pragma once

#include "game/opponents/bots/BotBehaviorAsset.hpp"

// The rules that keep bots near the player.
class BotConfigAsset : public engine::ConfigAsset {
public:
  ENUM_IN_CLASS(BotSkill, std::int32_t, BoostUntilDistance, BoostInSeconds, Teleport)

  struct Config {
    BotSkill Skill{};
    float DistanceCheck = 0;  // the rule applies if the bot is more than this many metres ahead of or behind the player
    float X = 0;              // speed factor of a boost, or distance in metres from the player after a teleport
    float Y = 0;              // end of a boost: distance in metres, or duration in seconds
    FIELDS(Skill, DistanceCheck, X, Y)
  };

  // The first rule that applies is used.
  struct ConfigGroup {
    BotBehaviorAsset::BotLevel Level{};
    std::vector<Config> InFrontConfigs;
    std::vector<Config> BehindConfigs;
    FIELDS(Level, InFrontConfigs, BehindConfigs)
  };

  // Returns an empty group if the asset has none for `level`.
  ConfigGroup GetGroupConfig(BotBehaviorAsset::BotLevel level) const;

  std::vector<ConfigGroup> ConfigGroups;
  FIELDS(ConfigGroups)
};
