#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <string_view>
#include <vector>

// A named sequence of blocks for races.
struct BlockGroup {
  std::string GroupId;
  std::vector<std::string> blocksName;  // BlockIdentifier names in the order of the race
  FIELDS(GroupId, blocksName)

  std::vector<std::string>& BlocksName() { return blocksName; }
  const std::vector<std::string>& BlocksName() const { return blocksName; }
};

class BlockGroupsAsset : public engine::ConfigAsset {
public:
  std::vector<BlockGroup> blockGroups;
  FIELDS(blockGroups)

  // Returns the first group with this name. Logs an unknown name and returns an empty group. Throws if the asset has no
  // groups.
  BlockGroup GetGroup(std::string_view groupId) const;
};
