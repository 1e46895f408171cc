#pragma once

#include "engine/scene/Behaviour.hpp"

// The three stats of a character, and the part of the normal speed that each of them adds.
class StatSystem : public engine::Behaviour {
public:
  std::int32_t runStat = 0, wallClimbStat = 0, wallRunStat = 0;

  void InitStat(std::int32_t run, std::int32_t climb, std::int32_t wallRun);
  std::int32_t TotalStat() const { return runStat + wallClimbStat + wallRunStat; }
  float RunStatBoost() const { return boostOf(runStat); }
  float WallClimbStatBoost() const { return boostOf(wallClimbStat); }
  float WallRunStatBoost() const { return boostOf(wallRunStat); }

private:
  static float boostOf(std::int32_t stat);
};
