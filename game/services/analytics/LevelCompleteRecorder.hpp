#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The statistics of one finished run.
struct RecordAppender {
  std::int32_t fps = 0, trophies = 0, position = 0;
  std::int32_t collisions = 0, wallruns = 0, ziplines = 0, jumps = 0, falls = 0;
  bool isGiveup = false;
};

struct ValueCount {
  std::string value;  // an integer as text
  std::int32_t count = 0;
  FIELDS(value, count)
};

// The statistics of all finished runs of one race.
struct LevelRecord {
  std::string level_id;
  // How often each value occurred. Runs that were given up count only in `fps`. Nothing fills `likesCount`.
  std::vector<ValueCount> fps, trophies, positions, likesCount;
  std::int32_t attempts = 0, total_giveups = 0;
  std::int32_t total_collisions = 0, total_wallruns = 0, total_ziplines = 0, total_jumps = 0, total_falls = 0;
  // clang-format off
  FIELDS(level_id, fps, trophies, positions, likesCount, attempts, total_giveups, total_collisions, total_wallruns,
      total_ziplines, total_jumps, total_falls)
  // clang-format on

  // These are rounded towards 0, and return 0 if there are no runs.
  std::int32_t FpsAvg() const;
  std::int32_t FpsMedian() const;
  std::int32_t LikesCountAvg() const;
};

struct LevelCompleteRecord {
  std::vector<LevelRecord> levelRecords;
  FIELDS(levelRecords)
};

// Keeps the statistics of all finished runs in the preferences, by race. `level_id` counts from 1.
class LevelCompleteRecorder : public engine::Behaviour {
public:
  static constexpr std::string_view KEY = "LEVEL_COMPLETE_RECORDER";

  // Creates the instance at the first call.
  static engine::Ref<LevelCompleteRecorder> Instance();

  // Returns an empty record and logs a warning if the race has no runs.
  LevelRecord Get(std::int32_t level_id);
  void Append(std::int32_t level_id, const RecordAppender& run);

  void onCreate() override;

private:
  LevelRecord* find(std::int32_t level_id);

  static inline engine::Ref<LevelCompleteRecorder> _instance;
  LevelCompleteRecord record;
};
