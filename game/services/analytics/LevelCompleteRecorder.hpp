#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <string>
#include <vector>

// One finished run.
struct RecordAppender {
  std::int32_t fps = 0, trophies = 0, position = 0;
  std::int32_t collisions = 0, wallruns = 0, ziplines = 0, jumps = 0, falls = 0;
  bool isGiveup = false;
};

struct ValueCount {
  std::string value;  // a whole number
  std::int32_t count = 0;
  FIELDS(value, count)
};

// What the runs of one race have come to.
struct LevelRecord {
  std::string level_id;
  // How often each value came. Runs that were given up count in the first only, and nothing fills the last.
  std::vector<ValueCount> fps, trophies, positions, likesCount;
  std::int32_t attempts = 0, total_giveups = 0;
  std::int32_t total_collisions = 0, total_wallruns = 0, total_ziplines = 0, total_jumps = 0, total_falls = 0;
  // clang-format off
  FIELDS(level_id, fps, trophies, positions, likesCount, attempts, total_giveups, total_collisions, total_wallruns,
      total_ziplines, total_jumps, total_falls)
  // clang-format on

  // Rounded towards 0; 0 without runs.
  std::int32_t FpsAvg() const;
  std::int32_t FpsMedian() const;
  std::int32_t LikesCountAvg() const;
};

struct LevelCompleteRecord {
  std::vector<LevelRecord> levelRecords;
  FIELDS(levelRecords)
};

// Keeps the statistics of all finished runs in the preferences, by race; on an object of its own. Races count from 1.
class LevelCompleteRecorder : public engine::Behaviour {
public:
  static constexpr std::string_view KEY = "LEVEL_COMPLETE_RECORDER";

  // Made when it is first asked for.
  static engine::Ref<LevelCompleteRecorder> Instance();

  // An empty one, with a warning, for a race without runs.
  LevelRecord Get(std::int32_t level_id);
  void Append(std::int32_t level_id, const RecordAppender& run);

  void onCreate() override;

private:
  LevelRecord* find(std::int32_t level_id);

  static inline engine::Ref<LevelCompleteRecorder> _instance;
  LevelCompleteRecord record;
};
