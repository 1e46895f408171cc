#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The bots of one round. Bot n takes skill n; behind the last one it begins again.
struct BotGroup {
  std::string GroupId;
  std::vector<std::int32_t> BotSkills;  // 0 to 100
  FIELDS(GroupId, BotSkills)
};

class BotGroupsAsset : public engine::ConfigAsset {
public:
  // The first group when none has this id.
  const BotGroup& GetGroup(std::string_view id) const;

  std::vector<BotGroup> botGroups;
  FIELDS(botGroups)
};
