#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/progress/GameRaceRecord.hpp"
#include "game/meta/saves/RaceRecordsPlayerProgress.hpp"
#include "game/opponents/race/RacesAsset.hpp"

#include <array>
#include <cstdint>

// The race that the player is in or will start next, with all its rounds. This component has an object of its own.
class RaceModule : public engine::Behaviour {
public:
  static constexpr std::int32_t RoundCount = 3;

  // Creates the module on the first call.
  static engine::Ref<RaceModule> Instance();

  std::int32_t roundsPassed = 0;  // rounds finished, 0 to 2; also the index of the current round
  std::int32_t position = 0;      // place in the last finished round, from 1 on
  std::int32_t likesCurrent = 0;  // earned in this race
  bool IsDoubleReward = false;
  bool IsRaceCompleted = false;      // the home screen has still to add `likesCurrent` to the player's likes
  bool IsDebugLikesCurrent = false;  // the same for likes set in the debug panel
  std::array<GameRaceRecord, RoundCount> gameRaceRecords;
  engine::Asset<PlayerProgress::RaceRecordsPlayerProgress> RaceRecordPlayerProgress;

  // --- which race

  // The index in the list of races; 0 if the stored index lies beyond the list. `SetRaceIndex` does not save the
  // record.
  std::int32_t RaceIndex() const;
  void SetRaceIndex(std::int32_t index) { RaceRecordPlayerProgress->value.raceIndex = index; }
  // Moves the index by `step` races; after the last race comes the first, and the other way round.
  void OffsetRaceIndex(std::int32_t step);
  const RacesAsset::Race& Race() const { return GetRace(RaceIndex()); }
  const std::string& RaceID() const { return Race().raceID; }
  const RacesAsset::Race& GetRace(std::int32_t index) const;
  std::int32_t RacesCount() const;

  // --- the race

  // Clears the results before a new race. `position` and `IsRaceCompleted` keep their values.
  void Flush();
  void SetRoundsPassed(std::int32_t rounds) { roundsPassed = rounds; }
  void SetLikesCurrent(std::int32_t likes) { likesCurrent = likes; }
  // True if `position` is good enough to pass this round.
  bool IsQualify() const;
  // If this round ends the race, stores its likes and its prize as unclaimed, so that they are paid even if the program
  // is killed now.
  void KeepWinnings() const;
  bool GetIsUnlockNewRace(std::int32_t /*likes*/) const { return false; }
  std::int32_t TotalDuration() const;
  // The number of rounds in which the player watched a video, however many videos.
  std::int32_t TotalAdsWatch() const;
  std::int32_t TotalLikesCount() const;

  // --- the record of this round

  void AddLikesCurrent(std::int32_t likes);
  void SetPosition(std::int32_t place) { position = round().position = place; }
  void SetRunDuration(std::int32_t seconds) { round().run_duration = seconds; }
  void SetEndReason(std::string_view reason) { round().end_reason = reason; }
  void SetFalls(std::int32_t count) { round().falls = count; }
  void SetHelicopterpercTime(float share) { round().helicopterperc_time = share; }
  void SetBoostTimesUsed(std::int32_t count) { round().boost_times_used = count; }
  void SetEnergyRefill(std::int32_t count) { round().energy_refills = count; }
  void SetEnergyTimesEmpty(std::int32_t count) { round().energy_times_empty = count; }
  void SetJumps(std::int32_t count) { round().jumps = count; }
  void SetWallRuns(std::int32_t count) { round().wallruns = count; }
  void SetTrambolines(std::int32_t count) { round().trambolines = count; }
  void Setloadingtime(std::int32_t seconds) { round().loadingtime = seconds; }
  // These two also update the lasting statistics, and save them.
  void SetAverageFramesPerSecond(std::int32_t fps);
  void WatchAd();

  // --- attempts

  // Counts the start of a race; the caller saves.
  void AddRaceAttempt() { RaceRecordPlayerProgress->value.AddRaceAttempt(RaceIndex()); }
  // Counts the start of a round, and saves.
  void RecordAttempt();
  // The numbers of attempts for each unlocked race.
  PlayerProgress::AttemptCounts RaceAttempts() const;
  PlayerProgress::AttemptCounts GetRoundAttempts(std::int32_t round) const;

  void onCreate() override;

private:
  GameRaceRecord& round() { return gameRaceRecords.at(static_cast<std::size_t>(roundsPassed)); }
};
