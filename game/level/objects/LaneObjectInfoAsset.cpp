/*
 * Finds the row of a lane object type by its position in the table; both public queries go through
 * this one bounds check and share its error log.
 */
#include "game/level/objects/LaneObjectInfoAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"

ASSET(LaneObjectInfoAsset, engine::ConfigAsset);

const LaneObjectInfoAsset::LaneObjectInfo* LaneObjectInfoAsset::find(::LaneObjectType type) const {
  const int index = engine::toInt(type);
  // The row's own type is not compared, so the rows must stay in enum order, with filler rows for
  // unnamed numbers, because `Obstacle_T` has index 338.
  if (index >= 0 && static_cast<std::size_t>(index) < infos.size()) return &infos[static_cast<std::size_t>(index)];
  Log::WriteError("LaneObjectType oob " + std::to_string(index) + " " + engine::nameOf(type));
  return nullptr;
}

::LaneObjectAssetType LaneObjectInfoAsset::GetLaneObjectAssetType(::LaneObjectType type) const {
  const LaneObjectInfo* const info = find(type);
  return info ? info->LaneObjectAssetType : ::LaneObjectAssetType::None;
}

bool LaneObjectInfoAsset::IsLaneObjectPowerUp(::LaneObjectType type) const {
  const LaneObjectInfo* const info = find(type);
  return info && info->LaneObjectAssetType == ::LaneObjectAssetType::Collectable && info->PowerUp;
}
