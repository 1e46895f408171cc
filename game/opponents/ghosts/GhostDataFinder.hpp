#pragma once

#include "engine/time/Routine.hpp"
#include "game/opponents/ghosts/GhostDataFindMode.hpp"
#include "game/persistence/tables/GhostData.hpp"

#include <cstdint>
#include <vector>

// Describes a search for the stored runs of a race: one run for each of `amount` successive spots.
struct GhostDataFinderSettings {
  using Found = Quennet::Database::ListGhostData::GhostDataSmallInfo;

  std::int32_t amount = 0;
  std::int32_t raceId = 0, locationId = 0;
  std::int32_t spotIndexOffset = 0;  // index of the first spot
  GhostDataFindMode FindMode{};
  std::vector<Found> results{};  // one entry for each spot; `rowid` is 0 if there is no run

  GhostDataFinderSettings& SetFindMode_Random() { return FindMode = GhostDataFindMode::Random, *this; }
  // Chooses runs of different lengths.
  GhostDataFinderSettings& SetFindMode_Linear() { return FindMode = GhostDataFindMode::Linear, *this; }
};

// Searches the database and fills `results`. `settings` must outlive the routine.
engine::Routine FindGhostData(GhostDataFinderSettings& settings);
// Chooses one of the candidates of each spot.
std::vector<GhostDataFinderSettings::Found> chooseGhostData(
    const std::vector<std::vector<GhostDataFinderSettings::Found>>& candidatesBySpot, GhostDataFindMode mode);

// An opponent of a race against recorded runs. `rowid` is 0 if it has no run.
using GhostOnGrid = Quennet::Database::ListGhostDataOfRace::RunOnSpot;

// Searches all runs of the race for opponents that `FindGhostData` has left without a run. `grid` must outlive the
// routine.
engine::Routine FindMissingGhostData(
    std::vector<GhostOnGrid>& grid, std::int32_t raceId, std::int32_t locationId, std::int32_t playersSpot);
// Gives each opponent without a run one that is not in `grid` yet, and that run's spot. Spots with the fewest runners
// are used first; if there are more runners than spots, several share one.
void takeMissingRuns(std::vector<GhostOnGrid>& grid, std::vector<GhostOnGrid> runsOfRace, std::int32_t playersSpot);
