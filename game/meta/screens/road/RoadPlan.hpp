#pragma once

#include "game/meta/rewards/RewardGroupAsset.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"

#include <optional>
#include <vector>

class GadgetConfigAsset;

// The cells of the victory road for a number of trophies, and their heights.
struct RoadPlan {
  enum class Map : std::uint8_t {
    None,
    Big,   // for the last race reached
    Small  // for the next race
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

  // From the bottom up. A row that only names a race has a cell only if this shows a map.
  std::vector<Cell> cells;

  static RoadPlan Make(const Tables& tables, std::int32_t trophies, float bigHeight, float smallHeight);

  // Heights are measured from the bottom of the first cell.
  float TotalHeight() const;
  // The height to which the bar is filled. It grows in proportion within a cell, and ends at the bottom of the last
  // cell.
  float HeightAt(float trophies) const;
  // The middle of the cell with this map; null if there is none.
  std::optional<float> MiddleOf(Map map) const;
};
