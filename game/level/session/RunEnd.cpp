// The end of a run: statistics, results and saving.

#include "engine/scene/SceneObject.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RenderTimeCollector.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/net/packets/PacketSharedData.hpp"
#include "game/net/session/PacketHandler.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/persistence/tables/GhostData.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/skills/LikesSystem.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/services/analytics/LevelCompleteRecorder.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/ui/tutorials/GuideHolder.hpp"
#include "game/ui/widgets/FadingGroup.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <limits>

namespace {

using RunHeader = Quennet::GhostData::MetaData;

RuntimeStatistics& runRecord() { return *Main::instance->RuntimeStatisticsValues; }

// Copies the figures of this round into the `RaceModule`. `RunEnded` calls it before the results
// are shown, because the results screen gets its position from there. Without a
// `MultiplayerController` the position is 1.
void recordRound(const LevelController& level) {
  const RuntimeStatistics& run = runRecord();
  RaceModule& race = *RaceModule::Instance();
  race.SetPosition(level.multiplayerController ? level.multiplayerController->CurrentPlacement() : 1);
  race.SetAverageFramesPerSecond(level.AverageFramesPerSecond());
  race.SetRunDuration(run.GetValue(RUNTIMESTAT::SecondsRunned));
  race.SetEndReason(race.IsQualify() ? "win" : "lose");
  race.SetFalls(run.GetValue(RUNTIMESTAT::Falls));
  // The share of the race spent in the helicopter, rounded to hundredths: 7 of 60 seconds give
  // 0.12. The lower limit of 0.1 prevents a division by 0 if the run ends before the race time has
  // started.
  race.SetHelicopterpercTime(engine::roundHalfToEven(run.helicopterTime / std::max(run.raceTime, 0.1f) * 100) / 100);
  race.SetBoostTimesUsed(run.GetValue(RUNTIMESTAT::Boosts));
  race.SetEnergyRefill(run.GetValue(RUNTIMESTAT::EnergyRefills));
  race.SetEnergyTimesEmpty(run.GetValue(RUNTIMESTAT::EnergyDepleted));
  race.SetJumps(run.GetValue(RUNTIMESTAT::CountJump));
  race.SetWallRuns(run.GetValue(RUNTIMESTAT::Wallruns));
  race.SetTrambolines(run.GetValue(RUNTIMESTAT::Trampolines));
  race.Setloadingtime(engine::toInt32(run.loadTimeSeconds));
}

void reportPlayerTotals() {
  Analytics& analytics = *Analytics::Instance;
  const RaceModule& race = *RaceModule::Instance();
  const UserDataBase& save = *MainBase::UserDataInstance();
  // Adds the current round to the saved total, as the total is reported before the player data is
  // saved.
  analytics.SetTotalRoundPlayed(save.getStat(RUNTIMESTAT::RoundPlayed) + 1);
  analytics.SetTotalAdsWatch(save.getStat(RUNTIMESTAT::TotalAdsWatched) + race.TotalAdsWatch());
  // `RaceIndex` is shifted by one for the recorder, so index 0 reads record 1.
  const LevelRecord earlier = LevelCompleteRecorder::Instance()->Get(race.RaceIndex() + 1);
  analytics.SetAvgFps(earlier.FpsAvg());
  analytics.SetMedianFps(earlier.FpsMedian());
  analytics.SetAvgLikesCount(earlier.LikesCountAvg());
}

// Needs `runEndedResult`, which `RunEnded` sets beforehand, and a `MultiplayerController`, which
// `recordRace` is only called with.
void TryRecordGiveUp(const LevelController& level) {
  RuntimeStatistics& run = runRecord();
  if (level.runEndedResult != Analytics::GAME_RESULT::give_up) return;
  run.multiplayerResults.at(run.multiplayerLocationIndex) = RuntimeStatistics::MultiplayerResult::quit;
  // A player who gives up is placed behind all opponents still in the race: with 3 alive, the
  // placement is 4. The size check keeps the list from growing beyond one placement per result.
  if (run.multiplayerPlacements.size() < run.multiplayerResults.size())
    run.multiplayerPlacements.push_back(static_cast<std::uint8_t>(level.multiplayerController->opponentsAlive + 1));
}

void TryStoreGuide() {
  UserDataBase& save = *MainBase::UserDataInstance();
  // The exchange resets the guide, so a second call finds `None`. The saved value only ever goes
  // up: with 4 saved, a guide numbered 3 changes nothing.
  const std::int32_t shown = engine::toInt(std::exchange(GuideHolder::guide, GUIDE::None));
  if (save.getInt(IntValues::FarthestGuide_Seen) < shown) save.setInt(IntValues::FarthestGuide_Seen, shown);
}

// --- recorded runs

void completeHeader(GhostDataRecorder& recorder, std::int32_t distanceTravelled) {
  // Must run before `Serialize`, so that the stream is written with a complete header. The
  // duration comes from the level, so it is the same source for bots and player.
  recorder.metaData.runDurationMillis = LevelController::instance->runDurationMicros / 1000;
  // The distance is counted from where the runner started: 500 travelled with a starting offset of
  // -60 gives a length of 560.
  recorder.metaData.runLength = distanceTravelled - engine::toInt32(recorder.GetStartingOffsetZ());
}

// `runId` is passed separately because bot runs are stored under an id that is not written to
// their header.
void storeRun(const RunHeader& header, std::int64_t runId, Bytes stream) {
  namespace Db = Quennet::Database;
  // The row is shared with the job, which can outlive this call, and the stream is moved into it.
  // The timestamp is the time of storing, not the one in the header.
  const auto row = std::make_shared<Db::GhostData>(Db::GhostData{.arenaId = header.multiplayerRaceId,
      .qualifierId = header.locationId,
      .spot = header.spot,
      .timestamp = Tools::getSecondsSinceEpoch(),
      .score = header.score,
      .distance = header.runLength,
      .characterId = header.characterId,
      .runId = runId,
      .rawData = std::move(stream)});
  Database::instance->executeAsync(Db::makeJob<Db::CreateGhostData>(row));
}

// Sends the timestamp from the header, so the caller must have set it. The race id is narrowed to
// one byte and must therefore lie between 0 and 255.
void uploadRun(const RunHeader& header, Bytes stream) {
  const Network::LocationIdRaceId race{header.locationId, static_cast<std::uint8_t>(header.multiplayerRaceId)};
  PacketHandler::instance->SendPacket_SharedData(
      PacketSharedData::ghostUpload(race, header.timestamp, std::move(stream)), true);
}

// Stores the runs of the bots, which are used as the first runs of the pool. Their ids are negative, and do not come
// from the random numbers of the level, which are the same for each level with the same seed.
void TrySaveGhostData(const LevelController& level) {
  const FeatureOnOff& features = *Settings::instance->features();
  if (!features.saveBotGhostDatas) return;
  for (const engine::Ref<engine::SceneObject> object : level.multiplayerController->characterSceneObjects) {
    const auto bot = object ? object->getComponent<MainCharacterController>() : nullptr;
    // The object can be gone by now, and a run that is still being recorded has no end to store.
    // Such entries are skipped, and the others are still saved.
    if (!bot || !bot->ghostDataRecorder || !bot->ghostDataRecorder->hasEnded()) continue;
    GhostDataRecorder& recorder = *bot->ghostDataRecorder;
    // The length is only known after this call, so the check against the minimum distance has to
    // follow it.
    completeHeader(recorder, bot->BasicRunner->GetRunDistanceTravelled());
    if (recorder.metaData.runLength < features.botMinDistanceToSave) continue;
    // `GetRandomRunId` returns at least 1, so the negated id is at most -1 and cannot overflow.
    const std::int64_t runId = -LevelController::GetRandomRunId(Main::instance->RandomGenerator);
    storeRun(recorder.metaData, runId, recorder.Serialize());
  }
}

// The duration adds up over all locations of the race, while the uses of keep running are counted
// per location. Winnings are kept only for `multiplayer_win`.
void recordRace(LevelController& level) {
  RuntimeStatistics& run = runRecord();
  TryRecordGiveUp(level);
  run.multiplayerRunsDuration += run.GetValue(RUNTIMESTAT::SecondsRunned);
  run.multiplayerKeepRunningUsed.at(run.multiplayerLocationIndex) += run.GetValue(RUNTIMESTAT::KeepRunningUsed);
  TrySaveGhostData(level);
  if (level.runEndedResult == Analytics::GAME_RESULT::multiplayer_win) RaceModule::Instance()->KeepWinnings();
}

}  // namespace

// Closes the run exactly once; a further call only logs both results. The order matters: the
// statistics are collected first, then the results are shown, then the data is saved, and the
// analytics come last.
void LevelController::RunEnded(Analytics::GAME_RESULT gameResult) {
  if (runEndedCalled)
    return Log::WriteError("RunEnded already called with result " + engine::nameOf(runEndedResult) +
                           " current result " + engine::nameOf(gameResult));
  const bool gaveUp = gameResult == Analytics::GAME_RESULT::give_up;
  // Before the level is initialized, the character may not be there to take a new state.
  if (gaveUp && InitializeDone())
    MainCharacterController_->ActiveController->SetResumingState(MovementController::ContinueId);
  // The result and the flag are set before the rest, because `recordRace` reads the result, and a
  // call from inside one of the steps below must already be turned away.
  runEndedResult = gameResult;
  runEndedCalled = true;

  LikesSystem::Instance->RunEnded();
  RenderTimeCollector::instance->snapshotsToCapture = 0;
  UIController::instance->PauseButton->SetVisible(false);
  recordRound(*this);
  reportPlayerTotals();
  if (gameplayCanvas) gameplayCanvas->HideGameplayUI();
  if (multiplayerController)
    recordRace(*this);
  else if (playMode() != PLAYMODE::free_run)
    Log::WriteError("Unhandled playMode " + engine::nameOf(playMode()));
  // A player who gives up gets no results screen, although the round has been recorded.
  if (gameplayCanvas && !gaveUp)
    gameplayCanvas->ShowResults(RaceModule::Instance()->position, false, runRecord().raceTime);

  NavigationBar::SetLocked(false);
  // Comes before the save, so that the guide seen in this run is part of the saved data.
  TryStoreGuide();
  DataHandler::instance->savePlayerData();
  Analytics::Instance->RunEnded(playMode(), gameResult, levelAttempt);
}

// Completes the header of the player's run, then uploads it, stores it, or both, depending on the
// features. The timestamp and run id must be set before `Serialize`. The stream is copied for each
// target, since both may need it.
void LevelController::SaveGhostDataAsync(GhostDataRecorder& ghostDataRecorder, std::int32_t distanceTravelled) {
  RunHeader& header = ghostDataRecorder.metaData;
  completeHeader(ghostDataRecorder, distanceTravelled);
  header.timestamp = Tools::getSecondsSinceEpoch();
  header.runId = GetRandomRunId(Main::instance->RandomGenerator);
  const Bytes stream = ghostDataRecorder.Serialize();

  const FeatureOnOff& features = *Settings::instance->features();
  if (features.networking && features.sendOwnGhostDataToServer) uploadRun(header, stream);
  if (features.saveOwnGhostDatas && !features.ghostLocalPlaybackTest) storeRun(header, header.runId, stream);
}

static std::int64_t genrand_int64(engine::MersenneTwister& mtRandom) {
  // The first draw has a statement of its own, which fixes the order of the two draws; within one
  // expression the order would be open, and the same seed could give different ids. The first draw
  // forms the upper 32 bits: draws of 1 and 2 give 4294967298.
  const std::uint64_t high = mtRandom.next();
  return static_cast<std::int64_t>(high << 32 | mtRandom.next());
}

std::int64_t LevelController::GetRandomRunId(engine::MersenneTwister& mtRandom) {
  const std::int64_t draw = genrand_int64(mtRandom);
  // Keeps ids between 1 and the largest 64-bit value: -5 becomes 5, and 0 becomes 1, since 0 is
  // the id of a substitute run. The smallest value has no positive counterpart, so `std::abs`
  // would overflow on it, and it is handled first.
  return draw == std::numeric_limits<std::int64_t>::min() ? 1 : std::max<std::int64_t>(std::abs(draw), 1);
}

// The score is simply the distance run, taken from the statistics.
std::int32_t LevelController::CurrentRunScore() const {
  return RuntimeStatisticsBase::Get(RUNTIMESTAT::FreeRunDistanceRunned);
}

// Destroys the objects but leaves their entries in the list, so code that walks the list later has
// to check each one for null, as `TrySaveGhostData` does. The `MultiplayerController` must exist.
void LevelController::DestroyAllBotSceneObjects() {
  for (const engine::Ref<engine::SceneObject> object : multiplayerController->characterSceneObjects)
    engine::destroy(object);
}
