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

// Keeps enough runs of other players in the database. The PacketHandler starts the check and stores what comes.
namespace GhostPool {

using Network::LocationIdRaceId;

// 250 runs from 75 spots. The count that is missing is 0 or less when only spots are.
bool IsGhostCountEnough(std::int32_t nonSeedDataGhostCount, std::int32_t uniqueSpotCount, std::int32_t& needToGetCount);

// Counts the runs of one race after another and asks the server for those that are short. Without a list: all races
// that are `Used` and not known to have enough.
engine::Routine CheckAndDownloadGhostDatasFromServer(
    engine::Ref<PacketHandler> session, std::vector<LocationIdRaceId> races);
// Ends when the server has sent all that it has queued, or cannot be asked.
engine::Routine DownloadGhostDatasFromServer(
    engine::Ref<PacketHandler> session, LocationIdRaceId race, std::int64_t timestamp, std::int32_t needToGetCount);

// None before the table of races is loaded and, with an error, for ids outside it.
RacesAsset::Race* findRace(LocationIdRaceId ids);
// Of the runs that players have made; the caller queues it.
std::shared_ptr<Quennet::Database::CountGhostData> makeCountJob(LocationIdRaceId race);
void noteCount(RacesAsset::Race& race, const Quennet::Database::CountGhostData& count);

}  // namespace GhostPool
