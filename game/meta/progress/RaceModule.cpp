/*
 * Holds the race in progress across scenes: which race it is, how many rounds are over, and one
 * record for each round. The setters write to the record that `roundsPassed` selects, so it must
 * be moved on only when a round's results are complete. The chosen race and the attempt counts
 * live in a saved record, and the winnings of a race that has ended are kept separately until
 * `Flush` strikes them off.
 */
#include "game/meta/progress/RaceModule.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/opponents/race/RacesAsset.hpp"

COMPONENT(RaceModule, engine::Behaviour);

namespace {

engine::Ref<RaceModule> theRaceModule;

// Adds up one field over all rounds. Rounds not played yet hold zeros and do not change the sum; a
// bool field counts 1 for each round where it is true.
template <class Field> std::int32_t sumOfRounds(const RaceModule& race, Field GameRaceRecord::*field) {
  std::int32_t sum = 0;
  for (const GameRaceRecord& record : race.gameRaceRecords) sum += record.*field;
  return sum;
}

}  // namespace

engine::Ref<RaceModule> RaceModule::Instance() {
  if (!theRaceModule) engine::SceneObject::create("RaceModule")->addComponent<RaceModule>();
  return theRaceModule;
}

void RaceModule::onCreate() {
  theRaceModule = this;
  engine::keepAcrossScenes(&object());
  MetaContent::loadSaved(RaceRecordPlayerProgress, "Meta/RaceRecordPlayerProgress");
  likesCurrent = UnclaimedWinnings::Likes();
  // Likes left unclaimed by an earlier session are taken up again as a completed race, so that the
  // home screen still pays them.
  IsRaceCompleted = likesCurrent > 0;
}

// --- which race

std::int32_t RaceModule::RaceIndex() const {
  const std::int32_t stored = RaceRecordPlayerProgress->value.raceIndex;
  // An empty list gives 0 as well, which `GetRace` then rejects with an exception.
  return stored > 0 && stored < RacesCount() ? stored : 0;
}

void RaceModule::OffsetRaceIndex(std::int32_t step) {
  // The remainder of a negative step is negative, so `count` is added first. With 5 races, index 0
  // and step -7, this is (0 + 5 - 2) % 5 = 3. An empty list is skipped, as a remainder by 0 is
  // undefined.
  if (const std::int32_t count = RacesCount(); count > 0) SetRaceIndex((RaceIndex() + count + step % count) % count);
}

const RacesAsset::Race& RaceModule::GetRace(std::int32_t index) const {
  return ResLoad::instance->races->playedRaces().at(static_cast<std::size_t>(index));
}

std::int32_t RaceModule::RacesCount() const {
  return static_cast<std::int32_t>(ResLoad::instance->races->playedRaces().size());
}

// --- the race

void RaceModule::Flush() {
  roundsPassed = 0;
  likesCurrent = 0;
  IsDoubleReward = false;
  gameRaceRecords = {};
  UnclaimedWinnings::StrikeOffRace();
}

bool RaceModule::IsQualify() const {
  // The limit is inclusive and belongs to the current round, so this must be asked after
  // `SetPosition` and before `roundsPassed` moves on.
  return position <= Race().QualifyingPositions().at(static_cast<std::size_t>(roundsPassed));
}

void RaceModule::KeepWinnings() const {
  // The race ends with the third round, where `roundsPassed` is 2, or with an earlier round that
  // is not passed. The second argument is therefore true only if the last round was passed.
  if (roundsPassed + 1 >= RoundCount || !IsQualify()) UnclaimedWinnings::SetRace(likesCurrent, IsQualify());
}

std::int32_t RaceModule::TotalDuration() const { return sumOfRounds(*this, &GameRaceRecord::run_duration); }
std::int32_t RaceModule::TotalAdsWatch() const { return sumOfRounds(*this, &GameRaceRecord::adswatched); }
std::int32_t RaceModule::TotalLikesCount() const { return sumOfRounds(*this, &GameRaceRecord::likes); }

// --- the record of this round

void RaceModule::AddLikesCurrent(std::int32_t likes) {
  // Both are needed: `likesCurrent` is paid out, while `TotalLikesCount` adds up the records.
  // `SetLikesCurrent` changes only the first, so the two can differ.
  likesCurrent += likes;
  round().likes += likes;
}

void RaceModule::SetAverageFramesPerSecond(std::int32_t fps) {
  round().avgfps = fps;
  RaceRecordPlayerProgress->value.AppendAverageFramesPerSecond(static_cast<float>(fps));
  RaceRecordPlayerProgress->Save();
}

void RaceModule::WatchAd() {
  // Two videos in one round leave one flag set, but raise the lasting count by 2.
  round().adswatched = true;
  ++RaceRecordPlayerProgress->value.adsWatchCount;
  RaceRecordPlayerProgress->Save();
}

// --- attempts

void RaceModule::RecordAttempt() {
  RaceRecordPlayerProgress->value.AddRoundAttempt(RaceIndex(), roundsPassed);
  RaceRecordPlayerProgress->Save();
}

PlayerProgress::AttemptCounts RaceModule::RaceAttempts() const {
  return RaceRecordPlayerProgress->value.GetRaceAttempts(RaceUnlocker::UnlockedRaceCount());
}

PlayerProgress::AttemptCounts RaceModule::GetRoundAttempts(std::int32_t round) const {
  return RaceRecordPlayerProgress->value.GetRoundAttempts(RaceUnlocker::UnlockedRaceCount(), round);
}
