#include "game/runner/skills/StatSystem.hpp"

#include "engine/base/Registration.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/tables/StatToSpeedConfigAsset.hpp"

#include <algorithm>

COMPONENT(StatSystem, engine::Behaviour);

void StatSystem::InitStat(std::int32_t run, std::int32_t climb, std::int32_t wallRun) {
  runStat = run;
  wallClimbStat = climb;
  wallRunStat = wallRun;
}

// Returns the boost for `stat` points. The points fill one tier after the other; `upperBound` is the number of points
// in a tier.
float StatSystem::boostOf(std::int32_t stat) {
  float percent = 0;
  for (const auto& tier : PlayerProgressModule::instance()->statToSpeedConfigAsset->configs) {
    if (stat <= 0) break;
    percent += tier.averagePerStat * static_cast<float>(std::min(tier.upperBound, stat));
    stat -= tier.upperBound;
  }
  return percent / 100;
}
