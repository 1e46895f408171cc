/*
 * Tells collectables from other lane objects by their asset type.
 */
#include "game/util/gameplay/Gval.hpp"

#include "game/framework/resources/ResLoad.hpp"

bool Gval::IsCollectable(LaneObjectType type) {
  return ResLoad::GetLaneObjectAssetType(type) == LaneObjectAssetType::Collectable;
}
