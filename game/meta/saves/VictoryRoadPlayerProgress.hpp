/*
 * Stores the current trophies and, separately, a running total of those added.
 */
#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"

namespace PlayerProgress {

struct VictoryRoadValue {
  std::int32_t trophies = 0;
  std::int32_t gained = 0;  // the sum of all trophies ever added
  FIELDS(trophies, gained)

  void Reset() { trophies = 0; }
  std::int32_t Trophies() const { return trophies; }
  void SetTrophies(std::int32_t count) { trophies = count; }
  // Adding 30 and then setting 10 leaves `trophies` at 10 and `gained` at 30; `Reset` does not
  // touch `gained` either.
  void AddTrophies(std::int32_t count) {
    trophies += count;
    gained += count;
  }
};

class VictoryRoadPlayerProgress : public JsonSaveObject<VictoryRoadValue> {
public:
  std::string_view KEY() const override { return "Victory Road"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
