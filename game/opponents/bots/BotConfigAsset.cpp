/*
 * Looks up the rule group of a level and hands out a copy, not a reference.
 */
#include "game/opponents/bots/BotConfigAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotConfigAsset, engine::ConfigAsset);

BotConfigAsset::ConfigGroup BotConfigAsset::GetGroupConfig(BotBehaviorAsset::BotLevel level) const {
  for (const ConfigGroup& group : ConfigGroups)
    if (group.Level == level) return group;
  return {};
}
