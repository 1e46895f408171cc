/*
 * Classifies a lane object by the asset type that ResLoad reports for it.
 */
#include "game/util/Gval.hpp"

#include "game/framework/ResLoad.hpp"

bool Gval::IsCollectable(LaneObjectType type) {
  return ResLoad::GetLaneObjectAssetType(type) == LaneObjectAssetType::Collectable;
}
