/*
 * Registers the asset of the race statistics and counts attempts by race and round. The lists grow
 * when an index is first used, so races can be added without preparing old saves.
 */
#include "game/meta/progress/RaceRecordsPlayerProgress.hpp"

#include "engine/base/Registration.hpp"

namespace PlayerProgress {

ASSET(RaceRecordsPlayerProgress, engine::ConfigAsset);

void RaceRecords::Reset() {
  raceIndex = raceStartCount = roundStartCount = adsWatchCount = giveUpCount = averageFramePerSecond = 0;
  mapAttempts.clear();
}

// The entry of this index, with all before it.
template <class T> static T& grown(std::vector<T>& list, std::int32_t index) {
  // The index must not be negative, as it would turn into a huge size. For index 3 a list of 1
  // grows to 4 entries, the new ones with counts of 0.
  const auto position = static_cast<std::size_t>(index);
  if (list.size() <= position) list.resize(position + 1);
  return list[position];
}

void RaceRecords::AddRaceAttempt(std::int32_t race) { ++grown(mapAttempts, race).raceAttemptCount; }

void RaceRecords::AddRoundAttempt(std::int32_t race, std::int32_t round) {
  ++grown(grown(mapAttempts, race).roundAttemptCounts, round);
}

}  // namespace PlayerProgress
