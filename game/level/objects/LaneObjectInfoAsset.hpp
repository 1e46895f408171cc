#pragma once

#include "engine/content/Asset.hpp"
#include "game/level/objects/LaneObjectType.hpp"

#include <vector>

// The kind of every lane object.
class LaneObjectInfoAsset : public engine::ConfigAsset {
public:
  struct LaneObjectInfo {
    ::LaneObjectType LaneObjectType{};
    ::LaneObjectAssetType LaneObjectAssetType{};
    bool PowerUp = false;
    FIELDS(LaneObjectType, LaneObjectAssetType, PowerUp)
  };

  // Row n is the type with value n.
  std::vector<LaneObjectInfo> infos;
  FIELDS(infos)

  // A type without a row is logged and is None, and no power-up.
  ::LaneObjectAssetType GetLaneObjectAssetType(::LaneObjectType type) const;
  bool IsLaneObjectPowerUp(::LaneObjectType type) const;

private:
  const LaneObjectInfo* find(::LaneObjectType type) const;
};
