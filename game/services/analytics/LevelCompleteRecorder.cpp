/*
 * Counts the results of runs by race and saves the whole record after each run. `Append` finds or
 * adds the entry of the race, raises its totals and counts values such as the frame rate in lists
 * of value and frequency. Averages and medians are computed from these lists, so single runs need
 * not be kept. `onCreate` loads the record, and later changes are made in memory and then written.
 */
#include "game/services/analytics/LevelCompleteRecorder.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/services/analytics/StoredJson.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

COMPONENT(LevelCompleteRecorder, engine::Behaviour);

namespace {

using Histogram = std::vector<ValueCount>;

// A text that cannot be read as an integer counts as 0.
std::int32_t numberOf(const ValueCount& entry) { return Tools::parseInt(entry.value).value_or(0); }

void countIn(Histogram& histogram, std::int32_t value) {
  if (const auto entry = std::ranges::find(histogram, value, numberOf); entry != histogram.end())
    ++entry->count;
  else
    histogram.push_back({std::to_string(value), 1});
}

std::int32_t averageOf(const Histogram& histogram) {
  std::int64_t sum = 0, count = 0;
  for (const ValueCount& entry : histogram) {
    // Widened before multiplying, so the product cannot overflow 32 bits. For 60 three times and
    // 30 once, the sum is 210 and the average 210 / 4 = 52.
    sum += std::int64_t{numberOf(entry)} * entry.count;
    count += entry.count;
  }
  return count == 0 ? 0 : static_cast<std::int32_t>(sum / count);
}

// Returns the median of the first `n` values; missing values count as 0. The stored counts may have any size.
std::int32_t medianOf(const Histogram& histogram, std::int32_t n) {
  if (n <= 0) return 0;
  std::vector<std::pair<std::int32_t, std::int32_t>> counted;
  std::int32_t left = n;
  for (const ValueCount& entry : histogram) {
    // Negative counts become 0 and surplus ones are cut off, so `left` never falls below 0.
    counted.emplace_back(numberOf(entry), std::clamp(entry.count, 0, left));
    left -= counted.back().second;
  }
  // With this entry the counts add up to exactly `n`, so `valueAt` stops before the end of the
  // list for every place below `n`.
  counted.emplace_back(0, left);
  std::ranges::sort(counted);

  const auto valueAt = [&](std::int32_t place) -> std::int64_t {
    auto entry = counted.begin();
    for (; place >= entry->second; ++entry) place -= entry->second;
    return entry->first;
  };
  // An odd `n` gives the same place twice, an even one the two middle places. With `n` = 4, 30
  // once and 60 twice, a 0 is added; places 1 and 2 hold 30 and 60, and the result is 45.
  return static_cast<std::int32_t>((valueAt((n - 1) / 2) + valueAt(n / 2)) / 2);
}

}  // namespace

std::int32_t LevelRecord::FpsAvg() const { return averageOf(fps); }
std::int32_t LevelRecord::FpsMedian() const { return medianOf(fps, attempts); }
std::int32_t LevelRecord::LikesCountAvg() const { return averageOf(likesCount); }

engine::Ref<LevelCompleteRecorder> LevelCompleteRecorder::Instance() {
  // `onCreate` sets `_instance`, so this relies on `addComponent` running it before it returns.
  if (!_instance) engine::SceneObject::create("LevelCompleteRecorder")->addComponent<LevelCompleteRecorder>();
  return _instance;
}

void LevelCompleteRecorder::onCreate() {
  _instance = this;
  engine::keepAcrossScenes(&object());
  record = StoredJson::read<LevelCompleteRecord>(KEY).value_or(LevelCompleteRecord());
}

LevelRecord* LevelCompleteRecorder::find(std::int32_t level_id) {
  for (LevelRecord& level : record.levelRecords)
    if (Tools::parseInt(level.level_id).value_or(0) == level_id) return &level;
  return nullptr;
}

LevelRecord LevelCompleteRecorder::Get(std::int32_t level_id) {
  if (const LevelRecord* const level = find(level_id)) return *level;
  engine::logWarning("No matching level_id:" + std::to_string(level_id));
  return {};
}

void LevelCompleteRecorder::Append(std::int32_t level_id, const RecordAppender& run) {
  LevelRecord* const known = find(level_id);
  // Adding a race may move the others in memory, so a pointer from an earlier `find` must not be
  // used after this line.
  LevelRecord& level = known ? *known : record.levelRecords.emplace_back();
  if (!known) level.level_id = std::to_string(level_id);
  ++level.attempts;
  level.total_giveups += run.isGiveup;
  level.total_collisions += run.collisions;
  level.total_wallruns += run.wallruns;
  level.total_ziplines += run.ziplines;
  level.total_jumps += run.jumps;
  level.total_falls += run.falls;
  countIn(level.fps, run.fps);
  if (!run.isGiveup) {
    countIn(level.trophies, run.trophies);
    countIn(level.positions, run.position);
  }
  StoredJson::write(KEY, record);
}
