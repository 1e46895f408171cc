#pragma once

#include "game/meta/progress/JsonSaveObject.hpp"

#include <cstdint>
#include <vector>

namespace PlayerProgress {

struct MapAttempt {
  std::int32_t raceAttemptCount = 0;
  std::vector<std::int32_t> roundAttemptCounts;  // by round
  FIELDS(raceAttemptCount, roundAttemptCounts)
};

struct RaceRecords {
  std::int32_t raceIndex = 0;        // the current race
  std::int32_t raceStartCount = 0;   // from the home screen
  std::int32_t roundStartCount = 0;  // every run
  std::int32_t adsWatchCount = 0;
  std::int32_t giveUpCount = 0;
  std::int32_t averageFramePerSecond = 0;
  std::int32_t averageLikesPerRace = 0;
  std::vector<std::int32_t> framePerSecondsAfterRounds;  // the lowest ones, ascending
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

  // Likes and the lowest frame rates stay.
  void Reset();
  void AddRaceAttempt(std::int32_t race);
  void AddRoundAttempt(std::int32_t race, std::int32_t round);
};

// Statistics of all races.
class RaceRecordsPlayerProgress : public JsonSaveObject<RaceRecords> {
public:
  std::string_view KEY() const override { return "RaceRecord"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
