#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The skills of the bots of one round. Bot n has skill n; if there are more bots than skills, the list starts again.
struct BotGroup {
  std::string GroupId;
  std::vector<std::int32_t> BotSkills;  // 0 to 100
  FIELDS(GroupId, BotSkills)
};

class BotGroupsAsset : public engine::ConfigAsset {
public:
  // Returns the first group if no group has this id.
  const BotGroup& GetGroup(std::string_view id) const;

  std::vector<BotGroup> botGroups;
  FIELDS(botGroups)
};
