#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"

namespace PlayerProgress {

struct StatsValue {
  std::int32_t run = 0, climb = 0, wallRun = 0;
  FIELDS(run, climb, wallRun)

  void Reset() { run = climb = wallRun = 1; }
  std::int32_t Power() const { return run + climb + wallRun; }
};

// How well the hero runs, climbs and runs along walls.
class StatsPlayerProgress : public JsonSaveObject<StatsValue> {
public:
  std::string_view KEY() const override { return "Stats"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
