/*
 * Turns the rows of the victory road into cells and answers questions about their heights. Make
 * walks the rows once and expects them in ascending order of trophies; the height methods then add
 * up the cells from the bottom.
 */
#include "game/meta/screens/road/RoadPlan.hpp"

#include "game/meta/tables/GadgetConfigAsset.hpp"

#include <algorithm>

namespace {

// Removes the map of the race that was reached earlier, and also its cell if that showed nothing but the map.
void settleEarlierMap(std::vector<RoadPlan::Cell>& cells, float smallHeight) {
  // There is at most one big map, since each newly reached race settles the one before.
  const auto earlier = std::ranges::find(cells, RoadPlan::Map::Big, &RoadPlan::Cell::map);
  if (earlier == cells.end()) return;
  earlier->map = RoadPlan::Map::None;
  if (!earlier->HasEvent() && !earlier->HasReward() && earlier->row.unlock != 0)
    cells.erase(earlier);
  else if (!earlier->isTierGadgets)
    earlier->height = smallHeight;
}

}  // namespace

RoadPlan RoadPlan::Make(const Tables& tables, std::int32_t trophies, float bigHeight, float smallHeight) {
  RoadPlan plan;
  std::int32_t races = 0;
  // Stays true up to and including the first locked race, which gets the small map; later races
  // get none. With 250 trophies and bare races at 0, 100, 200, 300 and 400 outside league starts,
  // the cells left are 0, 200 with the big map, and 300 with the small one.
  bool isLastUnlockedRace = true;
  for (const VictoryRoadReward& row : tables.road.rewards) {
    const bool onTier = tables.leagues.IsPointsOnTier(row.unlock);
    const auto league = static_cast<VictoryRoadTier>(tables.leagues.GetTierIndex(row.unlock));
    const bool isRace = !row.raceUnlocked.empty();
    Cell cell{.row = row,
        .reward = tables.rewards.Get(row.rewardGroup),
        .isUnlocked = row.unlock <= trophies,
        .isTierGadgets = onTier && !tables.gadgets.GetAllWithTier(league).empty()};

    if (isRace && isLastUnlockedRace) {
      cell.raceNumber = ++races;
      cell.map = cell.isUnlocked ? Map::Big : Map::Small;
      isLastUnlockedRace = cell.isUnlocked;
      // Runs before the new cell is added, otherwise it could find the new big map.
      if (cell.isUnlocked) settleEarlierMap(plan.cells, smallHeight);
    } else if (isRace && !onTier && !cell.HasReward() && !cell.HasEvent()) {
      continue;
    }
    cell.height = cell.isTierGadgets || cell.map != Map::None ? bigHeight : smallHeight;
    plan.cells.push_back(std::move(cell));
  }
  return plan;
}

float RoadPlan::TotalHeight() const {
  float height = 0;
  for (const Cell& cell : cells) height += cell.height;
  return height;
}

float RoadPlan::HeightAt(float trophies) const {
  float height = 0;
  // Cells at 0, 100 and 300 with heights 50 and 80 for the first two give 50 + 80 * 0.5 = 90 for
  // 200 trophies. Two cells with the same number cannot cause a division by zero, because the
  // first branch or neither applies to them.
  for (std::size_t i = 0; i + 1 < cells.size(); ++i) {
    const auto from = static_cast<float>(cells[i].row.unlock), to = static_cast<float>(cells[i + 1].row.unlock);
    if (trophies >= to)
      height += cells[i].height;
    else if (trophies > from)
      height += cells[i].height * (trophies - from) / (to - from);
  }
  return height;
}

std::optional<float> RoadPlan::MiddleOf(Map map) const {
  float bottom = 0;
  for (const Cell& cell : cells) {
    if (cell.map == map) return bottom + cell.height / 2;
    bottom += cell.height;
  }
  return std::nullopt;
}
