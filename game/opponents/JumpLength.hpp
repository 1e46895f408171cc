#pragma once

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"

// Returns the length of a jump at the current speed step. It grows with the speed, so that a jump always takes the same
// time.
inline float jumpLengthAtThisSpeedStep(float metresAtFirstStep) {
  const GeneralConfigsAsset& tuning = *ResLoadBase::_instance->GeneralConfigs;
  const BasicRunnerSettings& runner = tuning.BasicRunnerSettings;
  const float growthPerStep =
      (runner.MaxMovementSpeed / runner.MovementSpeed - 1) / std::max(tuning.SpeedIncreaseSteps - 1, 1);
  return metresAtFirstStep * (1 + growthPerStep * RuntimeStatisticsBase::Get(RUNTIMESTAT::SpeedIncreaseCount));
}
