/*
 * Holds the counters of the present run in an array indexed by RUNTIMESTAT, and the state of a
 * qualifying race beside them. The static functions work on the object that MainBase holds, so
 * MainBase must exist before they are called. At the end of a run the counters are added to the
 * save data and can then be cleared for the next one.
 */
#include "game/framework/flow/RuntimeStatistics.hpp"

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/util/Tools.hpp"

#include <limits>

namespace {

// Guards the index into Values: None and MAX are only the bounds of the valid counters, and both
// are refused.
bool isCounter(RUNTIMESTAT stat) {
  if (stat > RUNTIMESTAT::None && stat < RUNTIMESTAT::MAX) return true;
  Log::WriteError("Stat type oob " + Tools::numberAndName(stat));
  return false;
}

// The number of rounds in a qualifying race.
std::size_t qualifierCount() { return ResLoadBase::_instance->GeneralConfigs->multiplayerSettings.qualifiers.size(); }

RuntimeStatisticsBase& currentRun() { return *MainBase::instance->RuntimeStatisticsBaseValues; }

}  // namespace

void RuntimeStatisticsBase::AddValue(RUNTIMESTAT stat, std::int32_t value) {
  if (!isCounter(stat)) return;
  std::int32_t& counter = Values[static_cast<std::size_t>(stat)];
  // The sum is formed without a sign because signed overflow is undefined. Past the maximum it
  // wraps, so 2147483647 + 1 becomes -2147483648; negative values still subtract.
  counter = static_cast<std::int32_t>(static_cast<std::uint32_t>(counter) + static_cast<std::uint32_t>(value));
}

void RuntimeStatisticsBase::SetValue(RUNTIMESTAT stat, std::int32_t value) {
  if (isCounter(stat)) Values[static_cast<std::size_t>(stat)] = value;
}

std::int32_t RuntimeStatisticsBase::GetValue(RUNTIMESTAT stat) const {
  return isCounter(stat) ? Values[static_cast<std::size_t>(stat)] : 0;
}

void RuntimeStatisticsBase::Add(RUNTIMESTAT stat, std::int32_t value) { currentRun().AddValue(stat, value); }
void RuntimeStatisticsBase::Set(RUNTIMESTAT stat, std::int32_t value) { currentRun().SetValue(stat, value); }
std::int32_t RuntimeStatisticsBase::Get(RUNTIMESTAT stat) { return currentRun().GetValue(stat); }

void RuntimeStatisticsBase::SaveAndClearRuntimeStatistics(bool clear, bool negateFromSave) {
  // This must come before the clearing, as it reads the counters. Without `clear`, a second call
  // adds the same counters again unless it negates them.
  MainBase::UserDataInstance()->AddStats(*this, negateFromSave ? -1 : 1);
  if (clear) Values.fill(0);
}

// --- the game's own statistics

void RuntimeStatistics::SaveAndClearRuntimeStatistics(bool clear, bool negateFromSave) {
  RuntimeStatisticsBase::SaveAndClearRuntimeStatistics(clear, negateFromSave);
  if (clear) FreeRunDistanceTargetsCompleted = 0;
}

void RuntimeStatistics::ClearCurrentMultiplayerStatistics(bool clearQualifierIndex) {
  if (clearQualifierIndex) {
    multiplayerLocationIndex = 0;
    multiplayerRaceId = 0;
    multiplayerRunsDuration = 0;
    multiplayerPlacements.clear();
    // These two lists get their full length at once, so that a round can be written by its index,
    // while the placements grow with each finished round. The tuning asset must be loaded by now.
    multiplayerResults.assign(qualifierCount(), MultiplayerResult::None);
    multiplayerKeepRunningUsed.assign(qualifierCount(), 0);
  }
  multiplayerLapID = 0;
  raceTime = 0;
  climbTime = 0;
  wallrunTime = 0;
  helicopterTime = 0;
  runTime = 0;
  // Infinity cannot be confused with a finite score, not even with 0.
  lastMultiplayerOpponentScore = std::numeric_limits<float>::infinity();
  multiplayerQualified = false;
}

// With 3 rounds, index 2 is the last: 2 + 1 >= 3. Adding on the left avoids subtracting from an
// unsigned size of 0; without rounds the result is true.
bool RuntimeStatistics::IsLastQualifier() const { return multiplayerLocationIndex + 1u >= qualifierCount(); }
