#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"

#include <cstdint>
#include <vector>

namespace PlayerProgress {

struct MapAttempt {
  std::int32_t raceAttemptCount = 0;
  std::vector<std::int32_t> roundAttemptCounts;  // by round
  FIELDS(raceAttemptCount, roundAttemptCounts)

  std::int32_t GetRoundAttempt(std::int32_t round) const;
};

// The name of each race with a count, such as {"map1", 4}, {"map2", 0}.
using AttemptCounts = std::vector<std::pair<std::string, std::int32_t>>;

struct RaceRecords {
  static constexpr std::size_t MAX_ARRAY_SIZE = 25;  // the length of `framePerSecondsAfterRounds`

  std::int32_t raceIndex = 0;        // the current race
  std::int32_t raceStartCount = 0;   // races started from the home screen
  std::int32_t roundStartCount = 0;  // rounds started
  std::int32_t adsWatchCount = 0;
  std::int32_t giveUpCount = 0;
  std::int32_t averageFramePerSecond = 0;
  std::int32_t averageLikesPerRace = 0;
  std::vector<std::int32_t> framePerSecondsAfterRounds;  // the lowest average rates of all rounds, ascending
  std::vector<MapAttempt> mapAttempts;                   // by race
  FIELDS(raceIndex,
      raceStartCount,
      roundStartCount,
      adsWatchCount,
      giveUpCount,
      averageFramePerSecond,
      averageLikesPerRace,
      framePerSecondsAfterRounds,
      mapAttempts)

  // Keeps `averageLikesPerRace` and `framePerSecondsAfterRounds`.
  void Reset();
  void AddRaceAttempt(std::int32_t race);
  void AddRoundAttempt(std::int32_t race, std::int32_t round);
  MapAttempt& GetMapAttempt(std::int32_t race) { return grownTo(mapAttempts, race); }
  // Return the counts of the first `races` races.
  AttemptCounts GetRaceAttempts(std::int32_t races);
  AttemptCounts GetRoundAttempts(std::int32_t races, std::int32_t round);

  // Both update an average over all rounds started.
  void AppendAverageFramesPerSecond(float fps);
  void AppendAverageLikesPerRace(std::int32_t likes);
  std::int32_t GetMedianFramePerSecondsAfterRounds() const;
};

// Statistics of all races.
class RaceRecordsPlayerProgress : public JsonSaveObject<RaceRecords> {
public:
  std::string_view KEY() const override { return "RaceRecord"; }
  FIELDS(value)

  void DebugMedian() const;
};

}  // namespace PlayerProgress
