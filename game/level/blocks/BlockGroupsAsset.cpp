/*
 * Looks up a group by its exact name and returns a copy, so changes to the result leave the asset
 * untouched.
 */
#include "game/level/blocks/BlockGroupsAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"

#include <algorithm>
#include <stdexcept>

ASSET(BlockGroupsAsset, engine::ConfigAsset);

BlockGroup BlockGroupsAsset::GetGroup(std::string_view groupId) const {
  if (blockGroups.empty()) throw std::logic_error("No blocks group data!");
  const auto found = std::ranges::find(blockGroups, groupId, &BlockGroup::GroupId);
  if (found != blockGroups.end()) return *found;
  Log::WriteError("No group with id: " + std::string(groupId));
  return {};
}
