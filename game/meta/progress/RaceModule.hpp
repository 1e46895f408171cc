#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/progress/GameRaceRecord.hpp"
#include "game/meta/saves/RaceRecordsPlayerProgress.hpp"
#include "game/opponents/race/RacesAsset.hpp"

#include <array>
#include <cstdint>

// The race that the player is in or will start, over all its rounds; on an object of its own.
class RaceModule : public engine::Behaviour {
public:
  static constexpr std::int32_t RoundCount = 3;

  // Made when it is first asked for.
  static engine::Ref<RaceModule> Instance();

  std::int32_t roundsPassed = 0;  // 0 to 2: also the index of the round
  std::int32_t position = 0;      // in the last finished round, from 1 on
  std::int32_t likesCurrent = 0;  // earned in this race
  bool IsDoubleReward = false;
  bool IsRaceCompleted = false;      // its likes are still to be banked, by the home screen
  bool IsDebugLikesCurrent = false;  // the same for likes that the debug panel has set
  std::array<GameRaceRecord, RoundCount> gameRaceRecords;
  engine::Asset<PlayerProgress::RaceRecordsPlayerProgress> RaceRecordPlayerProgress;

  // --- which race

  // An index of the race list, 0 in place of a stored one beyond it. Kept with the records, which the caller saves.
  std::int32_t RaceIndex() const;
  void SetRaceIndex(std::int32_t index) { RaceRecordPlayerProgress->value.raceIndex = index; }
  // So many races on, from the last to the first and back.
  void OffsetRaceIndex(std::int32_t step);
  const RacesAsset::Race& Race() const { return GetRace(RaceIndex()); }
  const std::string& RaceID() const { return Race().raceID; }
  const RacesAsset::Race& GetRace(std::int32_t index) const;
  std::int32_t RacesCount() const;

  // --- the race

  // Before a new one. `position` and `IsRaceCompleted` stay.
  void Flush();
  void SetRoundsPassed(std::int32_t rounds) { roundsPassed = rounds; }
  void SetLikesCurrent(std::int32_t likes) { likesCurrent = likes; }
  // `position` is good enough for this round.
  bool IsQualify() const;
  // When this round's place ends the race, its likes and its prize are owed from now on, whatever becomes of the
  // program.
  void KeepWinnings() const;
  bool GetIsUnlockNewRace(std::int32_t /*likes*/) const { return false; }
  std::int32_t TotalDuration() const;
  // Rounds with a video, not videos.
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
  // These two also count in the lasting records, and save them.
  void SetAverageFramesPerSecond(std::int32_t fps);
  void WatchAd();

  // --- attempts

  // A race begins; the caller saves.
  void AddRaceAttempt() { RaceRecordPlayerProgress->value.AddRaceAttempt(RaceIndex()); }
  // A round begins; saves.
  void RecordAttempt();
  // Of the unlocked races.
  PlayerProgress::AttemptCounts RaceAttempts() const;
  PlayerProgress::AttemptCounts GetRoundAttempts(std::int32_t round) const;

  void onCreate() override;

private:
  GameRaceRecord& round() { return gameRaceRecords.at(static_cast<std::size_t>(roundsPassed)); }
};
