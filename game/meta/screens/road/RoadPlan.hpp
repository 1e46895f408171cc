#pragma once

#include "game/meta/rewards/RewardGroupAsset.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"

#include <optional>
#include <vector>

class GadgetConfigAsset;

// What the victory road shows at a number of trophies, and how high each thing stands on it.
struct RoadPlan {
  enum class Map : std::uint8_t {
    None,
    Big,   // of the last race reached
    Small  // of the next
  };

  struct Cell {
    VictoryRoadReward row;
    RewardGroup reward;
    bool isUnlocked = false;
    bool isTierGadgets = false;  // a league with gadgets of its own begins here
    Map map{};
    std::int32_t raceNumber = 0;  // from 1 on
    float height = 0;

    bool IsEvent() const { return row.eventUnlock == "DAILY_EVENT_1"; }
    bool IsSpecialEvent() const { return row.eventUnlock == "EVENT_1"; }
    bool HasEvent() const { return IsEvent() || IsSpecialEvent(); }
    bool HasReward() const { return !reward.rewardType.empty(); }
  };

  struct Tables {
    const VictoryRoadAsset& road;
    const VictoryRoadTierAsset& leagues;
    const RewardGroupAsset& rewards;
    const GadgetConfigAsset& gadgets;
  };

  // From the bottom up. Of the rows that only name a race, just the two with a map are among them.
  std::vector<Cell> cells;

  static RoadPlan Make(const Tables& tables, std::int32_t trophies, float bigHeight, float smallHeight);

  // Heights count from the bottom of the first cell.
  float TotalHeight() const;
  // How far the bar is filled: within a cell in proportion, and never beyond the bottom of the last one.
  float HeightAt(float trophies) const;
  // Of the cell with this map, if there is one.
  std::optional<float> MiddleOf(Map map) const;
};
