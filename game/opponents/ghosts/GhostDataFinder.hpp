#pragma once

#include "engine/time/Routine.hpp"
#include "game/opponents/ghosts/GhostDataFindMode.hpp"
#include "game/persistence/tables/GhostData.hpp"

#include <cstdint>
#include <vector>

// Which stored runs a race is run against: one for each of `amount` spots in a row.
struct GhostDataFinderSettings {
  using Found = Quennet::Database::ListGhostData::GhostDataSmallInfo;

  std::int32_t amount = 0;
  std::int32_t raceId = 0, locationId = 0;
  std::int32_t spotIndexOffset = 0;  // the first spot
  GhostDataFindMode FindMode{};
  std::vector<Found> results{};  // by spot; rowid 0: there is none

  GhostDataFinderSettings& SetFindMode_Random() { return FindMode = GhostDataFindMode::Random, *this; }
  // Spreads the runs over the distances that they reach.
  GhostDataFinderSettings& SetFindMode_Linear() { return FindMode = GhostDataFindMode::Linear, *this; }
};

// Asks the database and fills `results`. The settings must outlive the routine.
engine::Routine FindGhostData(GhostDataFinderSettings& settings);
// One of each spot's candidates.
std::vector<GhostDataFinderSettings::Found> chooseGhostData(
    const std::vector<std::vector<GhostDataFinderSettings::Found>>& candidatesBySpot, GhostDataFindMode mode);

// An opponent of a race against recorded runs. `rowid` 0 stands for one who has no run.
using GhostOnGrid = Quennet::Database::ListGhostDataOfRace::RunOnSpot;

// Looks among all runs of the race for those whom the search above has left without one. `grid` must outlive the
// routine.
engine::Routine FindMissingGhostData(
    std::vector<GhostOnGrid>& grid, std::int32_t raceId, std::int32_t locationId, std::int32_t playersSpot);
// Gives each opponent without a run one that is not in `grid` yet, with its own spot. The least crowded spots come
// first; when there are more runners than spots, several share one.
void takeMissingRuns(std::vector<GhostOnGrid>& grid, std::vector<GhostOnGrid> runsOfRace, std::int32_t playersSpot);
