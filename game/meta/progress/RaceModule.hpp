#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/progress/RaceRecordsPlayerProgress.hpp"
#include "game/opponents/race/RacesAsset.hpp"

#include <cstdint>

// The race that the player is in or will start, over all its rounds; on an object of its own.
class RaceModule : public engine::Behaviour {
public:
  // Made when it is first asked for.
  static engine::Ref<RaceModule> Instance();

  std::int32_t roundsPassed = 0;  // 0 to 2: also the index of the round
  std::int32_t position = 0;      // in the last finished round, from 1 on
  std::int32_t likesCurrent = 0;  // earned in this race
  bool IsDoubleReward = false;
  bool IsRaceCompleted = false;  // its likes are still to be banked

  // The current one; the first when the stored index is beyond the list.
  const RacesAsset::Race& Race() const;
  // An index of the race list; kept with the records, which the caller saves.
  std::int32_t RaceIndex() const { return RaceRecordPlayerProgress->value.raceIndex; }
  void SetRaceIndex(std::int32_t index) { RaceRecordPlayerProgress->value.raceIndex = index; }
  // So many races on, from the last to the first and back; the caller saves.
  void OffsetRaceIndex(std::int32_t step);
  void AddRaceAttempt() { RaceRecordPlayerProgress->value.AddRaceAttempt(RaceIndex()); }
  // A round begins; saves.
  void RecordAttempt();
  // Before a new race.
  void Flush();

  engine::Asset<PlayerProgress::RaceRecordsPlayerProgress> RaceRecordPlayerProgress;

  void onCreate() override;
};
