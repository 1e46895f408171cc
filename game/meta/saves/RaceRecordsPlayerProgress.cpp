/*
 * Counts the attempts at races and rounds and keeps statistics of frame rates and likes. The lists
 * by race and by round grow through `grownTo`, so that even reading the attempts of a race can
 * lengthen `mapAttempts`. The averages take their number of values from `roundStartCount`, which
 * must therefore include the present round before a value is appended.
 */
#include "game/meta/saves/RaceRecordsPlayerProgress.hpp"

#include "engine/base/Math.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/collections/ListExtensions.hpp"

#include <algorithm>

namespace PlayerProgress {

namespace {

// Returns the average of `count` values: `value` is the last one, `average` that of the others. A `count` of 0 counts
// as 1.
std::int32_t runningAverage(std::int32_t average, float value, std::int32_t count) {
  const auto old = static_cast<float>(average);
  // Moves the old average towards the value by its share: an average of 50 and a fourth value of
  // 58 give 50 + 8 / 4 = 52.
  return engine::toInt32(old + (value - old) / static_cast<float>(std::max(count, 1)));
}

// `records` is not const because `GetMapAttempt` adds missing races, which then count 0.
template <class Count> AttemptCounts countsByRace(RaceRecords& records, std::int32_t races, Count count) {
  AttemptCounts counts;
  for (std::int32_t race = 0; race < races; ++race)
    counts.emplace_back("map" + std::to_string(race + 1), count(records.GetMapAttempt(race)));
  return counts;
}

}  // namespace

std::int32_t MapAttempt::GetRoundAttempt(std::int32_t round) const {
  return IndexSafeHelper::NullAndIndexSafeGet(roundAttemptCounts, round);
}

void RaceRecords::Reset() {
  raceIndex = raceStartCount = roundStartCount = adsWatchCount = giveUpCount = averageFramePerSecond = 0;
  mapAttempts.clear();
}

void RaceRecords::AddRaceAttempt(std::int32_t race) { ++GetMapAttempt(race).raceAttemptCount; }

void RaceRecords::AddRoundAttempt(std::int32_t race, std::int32_t round) {
  ++grownTo(GetMapAttempt(race).roundAttemptCounts, round);
}

AttemptCounts RaceRecords::GetRaceAttempts(std::int32_t races) {
  return countsByRace(*this, races, [](const MapAttempt& attempts) { return attempts.raceAttemptCount; });
}

AttemptCounts RaceRecords::GetRoundAttempts(std::int32_t races, std::int32_t round) {
  return countsByRace(*this, races, [round](const MapAttempt& attempts) { return attempts.GetRoundAttempt(round); });
}

void RaceRecords::AppendAverageFramesPerSecond(float fps) {
  averageFramePerSecond = runningAverage(averageFramePerSecond, fps, roundStartCount);
  framePerSecondsAfterRounds.push_back(engine::toInt32(fps));
  // Sorting comes before cutting, so that the highest rate is dropped: of 26 rates, the lowest 25
  // stay.
  std::ranges::sort(framePerSecondsAfterRounds);
  framePerSecondsAfterRounds.resize(std::min(framePerSecondsAfterRounds.size(), MAX_ARRAY_SIZE));
}

void RaceRecords::AppendAverageLikesPerRace(std::int32_t likes) {
  averageLikesPerRace = runningAverage(averageLikesPerRace, static_cast<float>(likes), roundStartCount);
}

std::int32_t RaceRecords::GetMedianFramePerSecondsAfterRounds() const {
  const std::vector<std::int32_t>& rates = framePerSecondsAfterRounds;
  if (rates.empty()) return 0;
  // An even number of rates has two middle ones: 30, 40, 50, 60 give (40 + 50) / 2 = 45. With an
  // odd number, both indexes are the same. The sum has 64 bits so that it cannot overflow.
  return static_cast<std::int32_t>((std::int64_t{rates[(rates.size() - 1) / 2]} + rates[rates.size() / 2]) / 2);
}

void RaceRecordsPlayerProgress::DebugMedian() const {
  Log::WriteDebug(std::to_string(value.GetMedianFramePerSecondsAfterRounds()));
}

}  // namespace PlayerProgress
