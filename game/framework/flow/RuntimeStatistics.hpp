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
// How the next level brings the runner to its starting site.
ENUM(LevelStartType, std::uint8_t, RotateCameraAndRunToTargetSite, TeleportToTargetSite)

}  // namespace Enums

using Enums::LevelStartType;
using Enums::PLAYMODE;

// The game's run record: also the mode of play, how the next level starts, and the rounds of a qualifying race.
class RuntimeStatistics : public RuntimeStatisticsBase {
public:
  ENUM_IN_CLASS(MultiplayerResult, std::uint8_t, None, win, qualified, lose, quit, podium)

  PLAYMODE PlayMode() const { return playMode; }
  PLAYMODE SetPlayMode(PLAYMODE mode) { return playMode = mode; }

  std::int32_t FreeRunDistanceTargetsCompleted = 0;
  LevelStartType levelStartType = LevelStartType::RotateCameraAndRunToTargetSite;
  bool isLevelStartInstant = false;  // without a start sequence
  Site levelStartingSite{1};

  std::uint8_t multiplayerLapID = 0;
  std::uint8_t multiplayerLocationIndex = 0;  // the round: an index of the tuning asset's qualifiers
  std::int16_t multiplayerRaceId = 0;
  std::int32_t multiplayerRunsDuration = 0;  // seconds, all rounds
  // One entry a finished round.
  std::vector<std::uint8_t> multiplayerPlacements;
  // One entry a round.
  std::vector<MultiplayerResult> multiplayerResults;
  std::vector<std::int32_t> multiplayerKeepRunningUsed;
  float lastMultiplayerOpponentScore = 0;
  bool multiplayerQualified = false;
  Quennet::Base::GUIPANEL multiplayerStartedFromPanel{1};  // the home screen

  float loadTimeSeconds = 0;  // real time
  // Seconds of the current round.
  float raceTime = 0;
  float climbTime = 0;
  float wallrunTime = 0;
  float helicopterTime = 0;
  float runTime = 0;

  // Resets the values of the round and, with `clearQualifierIndex`, the whole race.
  void ClearCurrentMultiplayerStatistics(bool clearQualifierIndex);
  bool IsLastQualifier() const;
  void SaveAndClearRuntimeStatistics(bool clear, bool negateFromSave) override;

private:
  PLAYMODE playMode = PLAYMODE::None;
};
