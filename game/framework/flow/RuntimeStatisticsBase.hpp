#pragma once

#include "engine/base/Enum.hpp"

#include <array>
#include <cstdint>

namespace Quennet::Base {

// The state of the application. Change it only through MainBase::SetGameState.
ENUM(GAMESTATE,
    std::uint8_t,
    DatabaseLoad,
    Init,
    MainMenu,
    LoadingScreen,
    Game,
    ModelPreview,
    MissionArea,
    MenuWithoutHome,
    RestartMission)

// clang-format off
// The counters of a run. The save data contains their sums over all runs, so the numbers are stored.
ENUM(RUNTIMESTAT, std::int32_t,
     None, CountRuns, FreeRunDistanceRunned, SecondsRunned, CoinsCollected, CandiesCollected, CoinStreaksCollected,
     CountJump, CountSwipeLeft, CountSwipeRight, CountSlide, CountPowerupsCollected, CountMissionItemCollected,
     SpeedIncreaseCount, JunctionsTaken, CurrentBlockDifficulty, CountPowerCollected, CountEnergyCollected,
     MissionDistanceRan, KeepRunningUsed, GlovesUsed, NOT_USED_21, StarsGained, NearMiss, StuntsPerformed,
     MultiplayerDistanceRunned, BlockZiplineIndex, Falls, Trampolines, Wallruns, Collisions, LandingRolls, Faceplants,
     Ziplines, Boosts, EnergyRefills, EnergyDepleted, TurboAvailable, GiveUps, RoundPlayed, TotalAdsWatched, MAX)
// clang-format on

}  // namespace Quennet::Base

using Quennet::Base::GAMESTATE;
using Quennet::Base::RUNTIMESTAT;

// The counters of the present run, and the state of the application.
class RuntimeStatisticsBase {
public:
  virtual ~RuntimeStatisticsBase() = default;

  GAMESTATE gameState() const { return GameState; }
  GAMESTATE SetGameState(GAMESTATE state) { return GameState = state; }

  // For an unknown `stat`, these log an error; nothing is changed, and the value is 0.
  void AddValue(RUNTIMESTAT stat, std::int32_t value);
  void SetValue(RUNTIMESTAT stat, std::int32_t value);
  std::int32_t GetValue(RUNTIMESTAT stat) const;
  void ResetValue(RUNTIMESTAT stat) { SetValue(stat, 0); }

  // The same for the statistics in MainBase.
  static void Add(RUNTIMESTAT stat, std::int32_t value);
  static void Set(RUNTIMESTAT stat, std::int32_t value);
  static std::int32_t Get(RUNTIMESTAT stat);
  static void Reset(RUNTIMESTAT stat) { Set(stat, 0); }

  // Adds the counters to the sums in the save data, or subtracts them. With `clear`, then resets the counters to 0.
  virtual void SaveAndClearRuntimeStatistics(bool clear, bool negateFromSave);

private:
  GAMESTATE GameState = GAMESTATE::DatabaseLoad;
  std::array<std::int32_t, static_cast<std::size_t>(RUNTIMESTAT::MAX)> Values{};
};
