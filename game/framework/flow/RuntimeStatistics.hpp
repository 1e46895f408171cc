#pragma once

#include "game/framework/flow/RuntimeStatisticsBase.hpp"

#include <cstdint>
#include <vector>

enum class Site : std::uint8_t;

namespace Quennet::Base {
enum class GUIPANEL : std::uint8_t;
}

namespace Enums {

ENUM(PLAYMODE, std::uint8_t, None, free_run, mission_, multiplayer, MAX)
// How the runner gets to the starting site of the next level.
ENUM(LevelStartType, std::uint8_t, RotateCameraAndRunToTargetSite, TeleportToTargetSite)

}  // namespace Enums

using Enums::LevelStartType;
using Enums::PLAYMODE;

// The game's statistics of a run. This class also holds the mode of play, how the next level starts, and the rounds of
// a qualifying race.
class RuntimeStatistics : public RuntimeStatisticsBase {
public:
  ENUM_IN_CLASS(MultiplayerResult, std::uint8_t, None, win, qualified, lose, quit, podium)

  PLAYMODE PlayMode() const { return playMode; }
  PLAYMODE SetPlayMode(PLAYMODE mode) { return playMode = mode; }

  std::int32_t FreeRunDistanceTargetsCompleted = 0;
  LevelStartType levelStartType = LevelStartType::RotateCameraAndRunToTargetSite;
  bool isLevelStartInstant = false;  // no start sequence
  Site levelStartingSite{1};

  std::uint8_t multiplayerLapID = 0;
  std::uint8_t multiplayerLocationIndex = 0;  // index of the round in the tuning asset's qualifiers
  std::int16_t multiplayerRaceId = 0;
  std::int32_t multiplayerRunsDuration = 0;  // seconds in all rounds
  // One entry for each finished round.
  std::vector<std::uint8_t> multiplayerPlacements;
  // One entry for each round.
  std::vector<MultiplayerResult> multiplayerResults;
  std::vector<std::int32_t> multiplayerKeepRunningUsed;
  float lastMultiplayerOpponentScore = 0;
  bool multiplayerQualified = false;
  Quennet::Base::GUIPANEL multiplayerStartedFromPanel{1};  // 1 is the home screen

  float loadTimeSeconds = 0;  // unscaled
  // Seconds in the present round.
  float raceTime = 0;
  float climbTime = 0;
  float wallrunTime = 0;
  float helicopterTime = 0;
  float runTime = 0;

  // Resets the values of the round. With `clearQualifierIndex`, resets the whole race.
  void ClearCurrentMultiplayerStatistics(bool clearQualifierIndex);
  bool IsLastQualifier() const;
  void SaveAndClearRuntimeStatistics(bool clear, bool negateFromSave) override;

private:
  PLAYMODE playMode = PLAYMODE::None;
};
