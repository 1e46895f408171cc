#include "game/opponents/ghosts/GhostPool.hpp"

#include "engine/time/Time.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/net/session/PacketHandler.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/tables/GhostData.hpp"

namespace GhostPool {

namespace {

bool hasEnough(const RacesAsset::Race& race, std::int32_t& missing) {
  return IsGhostCountEnough(race.nonSeedDataGhostCount, race.nonSeedDataGhostUniqueSpotsCount, missing);
}

std::vector<LocationIdRaceId> racesThatAreShort() {
  std::vector<LocationIdRaceId> ids;
  const auto& locations = ResLoad::instance->races->Locations;
  for (std::size_t location = 0; location < locations.size(); ++location)
    for (std::size_t index = 0; index < locations[location].races.size(); ++index) {
      const RacesAsset::Race& race = locations[location].races[index];
      if (std::int32_t missing = 0; race.Used && !hasEnough(race, missing))
        ids.push_back({static_cast<std::uint8_t>(location + 1), static_cast<std::uint8_t>(index + 1)});
    }
  return ids;
}

engine::Routine checkRace(engine::Ref<PacketHandler> session, LocationIdRaceId ids) {
  const auto count = makeCountJob(ids);
  DatabaseBase::_instance.load()->executeAsync(count);
  for (float waited = 0; !count->isDone(); waited += engine::Time::unscaledFrameTime()) {
    if (waited >= 10) {
      Log::WriteError("CountGhostData timeout");
      co_return;
    }
    co_await engine::nextFrame;
  }
  RacesAsset::Race* const race = findRace(ids);
  if (!race) co_return;
  noteCount(*race, *count);
  std::int32_t missing = 0;
  if (!hasEnough(*race, missing)) co_await DownloadGhostDatasFromServer(session, ids, race->largestTimestamp, missing);
}

}  // namespace

bool IsGhostCountEnough(
    std::int32_t nonSeedDataGhostCount, std::int32_t uniqueSpotCount, std::int32_t& needToGetCount) {
  needToGetCount = 250 - nonSeedDataGhostCount;
  return needToGetCount <= 0 && uniqueSpotCount >= 75;
}

engine::Routine CheckAndDownloadGhostDatasFromServer(
    engine::Ref<PacketHandler> session, std::vector<LocationIdRaceId> races) {
  if (ResLoad::instance && ResLoad::instance->multiplayer) {
    if (races.empty()) races = racesThatAreShort();
    session->ghostsDownloadedCount = 0;
    for (const LocationIdRaceId race : races) co_await checkRace(session, race);
  } else {
    Log::WriteError("Multiplayer asset instance null");
  }
  session->ghostDataDownloadOngoing = false;
}

engine::Routine DownloadGhostDatasFromServer(
    engine::Ref<PacketHandler> session, LocationIdRaceId race, std::int64_t timestamp, std::int32_t needToGetCount) {
  if (!SettingsBase::_instance->featuresAssetBase->networking) co_return;
  while (session->queuedBytesOnServer > 0) co_await engine::nextFrame;

  const PacketSharedData request = PacketSharedData::ghostRequest(race, timestamp, needToGetCount);
  for (int refusals = 0; !session->SendPacket_SharedData(request, false);) {
    if (++refusals == 3) co_return;
    co_await engine::realSeconds(5);
  }

  // The server tells in its reply to the ping how many bytes it is going to send.
  const auto answered = std::make_shared<bool>();
  session->sendPing(
      0, [answered](std::int64_t) { *answered = true; }, true);
  float waited = 0;
  for (; !*answered && waited < 5; waited += engine::Time::unscaledFrameTime()) co_await engine::nextFrame;
  for (; session->queuedBytesOnServer > 0 && waited < 60; waited += engine::Time::unscaledFrameTime())
    co_await engine::nextFrame;
  if (session->queuedBytesOnServer > 0) session->disconnect();
}

RacesAsset::Race* findRace(LocationIdRaceId ids) {
  using std::to_string;
  if (!ResLoad::instance || !ResLoad::instance->races) return nullptr;
  auto& locations = ResLoad::instance->races->Locations;
  if (ids.locationId < 1 || ids.locationId > locations.size()) {
    Log::WriteError("LocationId oob " + to_string(ids.locationId) + " max " + to_string(locations.size()));
    return nullptr;
  }
  auto& races = locations[ids.locationId - 1].races;
  if (ids.raceId >= 1 && ids.raceId <= races.size()) return &races[ids.raceId - 1];
  Log::WriteError("LocationId " + to_string(ids.locationId) + " raceId oob " + to_string(ids.raceId) + " max " +
                  to_string(races.size()));
  return nullptr;
}

std::shared_ptr<Quennet::Database::CountGhostData> makeCountJob(LocationIdRaceId race) {
  const auto job = Quennet::Database::makeJob<Quennet::Database::CountGhostData>(race.raceId, race.locationId);
  job->extraWhereClause = "AND runId > 0";
  return job;
}

void noteCount(RacesAsset::Race& race, const Quennet::Database::CountGhostData& count) {
  race.nonSeedDataGhostCount = count.total();
  race.nonSeedDataGhostUniqueSpotsCount = static_cast<std::int32_t>(count.spots.size());
}

}  // namespace GhostPool
