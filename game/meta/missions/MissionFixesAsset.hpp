/*
 * Describes repairs as plain data: three lists of scene objects, each object with a range of fixes
 * done, and a list of levels with their costs and actions. A level's actions name a kind of
 * repairable and what happens to it.
 */
#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Transform.hpp"
#include "game/meta/tables/RepairableType.hpp"
#include "game/util/gameplay/Value.hpp"

#include <string>
#include <vector>

// The objects that the player can repair through missions, and the costs.
class MissionFixesAsset : public engine::ConfigAsset {
public:
  ENUM_IN_CLASS(RepairAction, std::uint8_t, None, Show, Hide, AnimateAppear, AnimateDisappear)

  struct Fixable {
    std::string AssetName;
    engine::Ref<engine::Transform> FixableAsset;
    std::int32_t minFixesDoneCount = 0;
    std::int32_t maxFixedDoneCount = 0;
    engine::Ref<engine::Transform> AddedTransform;  // the copy of `FixableAsset` in the scene
    // `AddedTransform` is left out, as it belongs to the running scene and not to the asset's
    // data.
    FIELDS(AssetName, FixableAsset, minFixesDoneCount, maxFixedDoneCount)
  };
  struct RepairTarget {
    Enums::RepairableType RepairableType{};
    // The type is written with its class because the member has the same name.
    MissionFixesAsset::RepairAction RepairAction{};
    FIELDS(RepairableType, RepairAction)
  };
  struct RepairableLevel {
    std::string description;
    std::int32_t missionsRequired = 0;
    std::vector<Value> Costs;
    std::vector<RepairTarget> LevelActions;
    FIELDS(description, missionsRequired, Costs, LevelActions)
  };

  std::vector<Fixable> FixablesFirstPos, FixablesSecondPos, FixablesThirdPos;
  std::vector<RepairableLevel> RepairableLevels;
  FIELDS(FixablesFirstPos, FixablesSecondPos, FixablesThirdPos, RepairableLevels)
};
