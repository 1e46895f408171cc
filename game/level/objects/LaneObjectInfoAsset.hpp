#pragma once

#include "engine/content/Asset.hpp"
#include "game/level/objects/LaneObjectType.hpp"

#include <vector>

// The kind of every lane object type.
class LaneObjectInfoAsset : public engine::ConfigAsset {
public:
  struct LaneObjectInfo {
    ::LaneObjectType LaneObjectType{};
    ::LaneObjectAssetType LaneObjectAssetType{};
    bool PowerUp = false;
    FIELDS(LaneObjectType, LaneObjectAssetType, PowerUp)
  };

  // The index of a row is the value of its type.
  std::vector<LaneObjectInfo> infos;
  FIELDS(infos)

  // For a type without a row, these log an error and return `None` or false.
  ::LaneObjectAssetType GetLaneObjectAssetType(::LaneObjectType type) const;
  bool IsLaneObjectPowerUp(::LaneObjectType type) const;

private:
  const LaneObjectInfo* find(::LaneObjectType type) const;
};
