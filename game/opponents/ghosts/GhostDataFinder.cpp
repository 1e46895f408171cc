/*
 * Picks recorded runs for the opponents of a race. FindGhostData queries a few candidates for each
 * spot, waits for the database over several frames and lets chooseGhostData pick one for each
 * spot. Opponents still without a run can then be served by FindMissingGhostData, which lists the
 * runs of the whole race and passes them to takeMissingRuns. A rowid of 0 marks a missing run
 * throughout.
 */
#include "game/opponents/ghosts/GhostDataFinder.hpp"

#include "game/framework/core/Log.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/util/collections/ListExtensions.hpp"

#include <algorithm>
#include <limits>
#include <map>

namespace {

using FoundRuns = std::vector<GhostDataFinderSettings::Found>;

// Divides the run lengths into as many ranges as there are spots. The score of a range grows with the number of its
// runs and of those already taken; ranges with a low score are preferred.
class DistanceBuckets {
public:
  // Needs at least one spot, since the width is divided by their number. The first pass finds the
  // shortest and longest run, and only then can the second one count runs per range. Lengths from
  // 100 to 400 on three spots give a width of 100.
  explicit DistanceBuckets(const std::vector<FoundRuns>& candidatesBySpot) : scores(candidatesBySpot.size()) {
    std::int64_t longest = 0;
    for (const FoundRuns& candidates : candidatesBySpot)
      for (const auto& run : candidates) {
        shortest = std::min<std::int64_t>(shortest, run.distance);
        longest = std::max<std::int64_t>(longest, run.distance);
      }
    width = static_cast<float>((longest - shortest) / std::ssize(scores));
    for (const FoundRuns& candidates : candidatesBySpot)
      for (const auto& run : candidates) ++scoreOf(run.distance);
  }

  // Expects at least one candidate. It works on a copy, from which it removes all runs outside the
  // lowest-scoring ranges before drawing one at random.
  GhostDataFinderSettings::Found takeRarest(FoundRuns candidates) {
    const auto score = [this](const auto& run) { return scoreOf(run.distance); };
    const std::int32_t lowest = score(std::ranges::min(candidates, {}, score));
    std::erase_if(candidates, [&](const auto& run) { return score(run) > lowest; });
    const auto taken = candidates.size() == 1 ? candidates[0] : ListExtensions::GetRandom(candidates);
    // A taken run weighs as much as two more candidates, which steers later spots to other
    // lengths: of two ranges scoring 3 and 4, the first rises to 5 and the second is then
    // preferred.
    scoreOf(taken.distance) += 2;
    return taken;
  }

private:
  // Rounds to the nearest range and caps the index. With a shortest run of 100, a width of 100 and
  // three ranges, 240 gives 1.4 and so range 1, while 400 gives 3 and is capped to 2. A width of 0
  // puts all runs into range 0.
  std::int32_t& scoreOf(std::int32_t distance) {
    const float bucket = width > 0 ? engine::roundHalfToEven((distance - shortest) / width) : 0;
    return scores[std::min(static_cast<std::size_t>(bucket), scores.size() - 1)];
  }

  std::vector<std::int32_t> scores;
  std::int64_t shortest = std::numeric_limits<std::int32_t>::max();
  float width = 0;
};

}  // namespace

FoundRuns chooseGhostData(const std::vector<FoundRuns>& candidatesBySpot, GhostDataFindMode mode) {
  FoundRuns results(candidatesBySpot.size());
  if (results.empty()) return results;
  DistanceBuckets buckets(candidatesBySpot);
  for (std::size_t spot = 0; spot < results.size(); ++spot) {
    const FoundRuns& candidates = candidatesBySpot[spot];
    // The entry keeps its initial value, so the spot counts as having no run.
    if (candidates.empty()) continue;
    results[spot] =
        mode == GhostDataFindMode::Linear ? buckets.takeRarest(candidates) : ListExtensions::GetRandom(candidates);
  }
  return results;
}

engine::Routine FindGhostData(GhostDataFinderSettings& settings) {
  using namespace Quennet::Database;
  constexpr std::int32_t longestRun = 1'000'000, candidatesPerSpot = 5;
  if (settings.FindMode == GhostDataFindMode::None) {
    Log::WriteError("GhostDataFindMode not set. Falling back to random");
    settings.SetFindMode_Random();
  }
  settings.results.clear();
  // Without this exit, lists would be empty and lists.back() below would have no element to refer
  // to.
  if (settings.amount <= 0) co_return;

  std::vector<std::shared_ptr<ListGhostData>> lists;
  for (std::int32_t i = 0; i < settings.amount; ++i) {
    const std::int32_t spot = (settings.spotIndexOffset + i) % Multiplayer::MULTIPLAYER_SPOTS_PER_CYCLE;
    lists.push_back(
        makeJob<ListGhostData>(settings.raceId, spot, settings.locationId, 0, longestRun, candidatesPerSpot));
  }
  DatabaseBase::_instance.load()->executeAsync(JobArray(lists.begin(), lists.end()));
  // Only the last job is polled, which relies on the others being finished by then.
  do co_await engine::nextFrame;
  while (!lists.back()->isDone());

  std::vector<FoundRuns> candidatesBySpot;
  for (const auto& list : lists) candidatesBySpot.push_back(std::move(list->results));
  settings.results = chooseGhostData(candidatesBySpot, settings.FindMode);
}

void takeMissingRuns(std::vector<GhostOnGrid>& grid, std::vector<GhostOnGrid> runsOfRace, std::int32_t playersSpot) {
  // The player counts as a runner too, so with runs on spots 2 and 3 and the player on 2, the run
  // on 3 is taken first.
  std::map<std::int32_t, std::int32_t> runnersOn{{playersSpot, 1}};
  for (const GhostOnGrid& opponent : grid) {
    if (opponent.rowid == 0) continue;
    ++runnersOn[opponent.spot];
    std::erase_if(runsOfRace, [&](const GhostOnGrid& run) { return run.rowid == opponent.rowid; });
  }
  // min_element returns the first of several equal runs, so shuffling makes the choice among
  // equally filled spots random.
  ListExtensions::Shuffle(runsOfRace);
  for (GhostOnGrid& opponent : grid) {
    if (opponent.rowid != 0 || runsOfRace.empty()) continue;
    const auto run = std::ranges::min_element(runsOfRace, {}, [&](const auto& run) { return runnersOn[run.spot]; });
    ++runnersOn[run->spot];
    // The opponent takes over the run's spot as well. The copy must come before erase, which
    // invalidates the iterator.
    opponent = *run;
    runsOfRace.erase(run);
  }
}

engine::Routine FindMissingGhostData(
    std::vector<GhostOnGrid>& grid, std::int32_t raceId, std::int32_t locationId, std::int32_t playersSpot) {
  using namespace Quennet::Database;
  if (std::ranges::none_of(grid, [](const GhostOnGrid& opponent) { return opponent.rowid == 0; })) co_return;
  const auto list = makeJob<ListGhostDataOfRace>(raceId, locationId, GhostPlaybackController::lastSpotOnTrack);
  DatabaseBase::_instance.load()->executeAsync(list);
  do co_await engine::nextFrame;
  while (!list->isDone());
  takeMissingRuns(grid, std::move(list->results), playersSpot);
}
