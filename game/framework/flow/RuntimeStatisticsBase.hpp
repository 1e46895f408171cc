#pragma once

#include "engine/base/Enum.hpp"

#include <array>
#include <cstdint>

namespace Quennet::Base {

// Changed through MainBase::SetGameState only.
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
// What is counted in a run, and over a lifetime in the save data, where the numbers are stored.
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

// The tally of the current run, and the state of the application.
class RuntimeStatisticsBase {
public:
  virtual ~RuntimeStatisticsBase() = default;

  GAMESTATE gameState() const { return GameState; }
  GAMESTATE SetGameState(GAMESTATE state) { return GameState = state; }

  // A number that is no counter is logged, changes nothing and reads as 0.
  void AddValue(RUNTIMESTAT stat, std::int32_t value);
  void SetValue(RUNTIMESTAT stat, std::int32_t value);
  std::int32_t GetValue(RUNTIMESTAT stat) const;
  void ResetValue(RUNTIMESTAT stat) { SetValue(stat, 0); }

  // The same on the main behaviour's record.
  static void Add(RUNTIMESTAT stat, std::int32_t value);
  static void Set(RUNTIMESTAT stat, std::int32_t value);
  static std::int32_t Get(RUNTIMESTAT stat);
  static void Reset(RUNTIMESTAT stat) { Set(stat, 0); }

  // Adds the counters into the lifetime statistics, or takes them out again, and then sets them to 0 if asked to.
  virtual void SaveAndClearRuntimeStatistics(bool clear, bool negateFromSave);

private:
  GAMESTATE GameState = GAMESTATE::DatabaseLoad;
  std::array<std::int32_t, static_cast<std::size_t>(RUNTIMESTAT::MAX)> Values{};
};
