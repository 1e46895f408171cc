#pragma once

#include "engine/scene/Ref.hpp"
#include "engine/time/Routine.hpp"
#include "game/net/packets/PacketSharedData.hpp"
#include "game/opponents/race/RacesAsset.hpp"

#include <cstdint>
#include <memory>
#include <vector>

class PacketHandler;
namespace Quennet::Database {
class CountGhostData;
}

// Keeps enough runs of other players in the database. The `PacketHandler` starts the check and stores the runs that
// arrive.
namespace GhostPool {

using Network::LocationIdRaceId;

// Returns true for at least 250 runs from at least 75 spots. `needToGetCount` receives the number of missing runs; it
// is 0 or less if only spots are missing.
bool IsGhostCountEnough(std::int32_t nonSeedDataGhostCount, std::int32_t uniqueSpotCount, std::int32_t& needToGetCount);

// Counts the runs of each race and requests the missing ones from the server. If `races` is empty, checks all races
// that are `Used` and not known to have enough runs.
engine::Routine CheckAndDownloadGhostDatasFromServer(
    engine::Ref<PacketHandler> session, std::vector<LocationIdRaceId> races);
// Ends when the server has sent all queued runs, or cannot be reached.
engine::Routine DownloadGhostDatasFromServer(
    engine::Ref<PacketHandler> session, LocationIdRaceId race, std::int64_t timestamp, std::int32_t needToGetCount);

// Returns null if the table of races is not loaded yet. Logs an error and returns null for ids outside the table.
RacesAsset::Race* findRace(LocationIdRaceId ids);
// Creates the job that counts the runs made by players. The caller queues it.
std::shared_ptr<Quennet::Database::CountGhostData> makeCountJob(LocationIdRaceId race);
void noteCount(RacesAsset::Race& race, const Quennet::Database::CountGhostData& count);

}  // namespace GhostPool
