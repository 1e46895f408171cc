#pragma once

#include <cstdint>

// What the runs of each race have come to. Nothing is recorded yet.
class LevelCompleteRecorder {
public:
  struct LevelRecord {
    std::int32_t FpsAvg() const { return 0; }
    std::int32_t FpsMedian() const { return 0; }
    std::int32_t LikesCountAvg() const { return 0; }
  };

  static LevelCompleteRecorder Instance() { return {}; }
  // Races count from 1.
  LevelRecord Get(std::int32_t /*levelId*/) const { return {}; }
};
