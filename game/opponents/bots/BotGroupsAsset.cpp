/*
 * Finds a bot group by its id; `at` throws if the asset holds no groups.
 */
#include "game/opponents/bots/BotGroupsAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotGroupsAsset, engine::ConfigAsset);

const BotGroup& BotGroupsAsset::GetGroup(std::string_view id) const {
  for (const BotGroup& group : botGroups)
    if (group.GroupId == id) return group;
  return botGroups.at(0);
}
