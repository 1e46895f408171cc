/*
 * Builds the packets that request or upload recorded runs, and converts the metadata that names
 * their race. Both metadata types share one layout: GhostDataPackMetaData does its reading and
 * writing through GhostDataPackMetaData_V2.
 */
#include "game/net/packets/PacketSharedData.hpp"

#include "game/util/bytes/ByteFormat.hpp"

namespace Network {

bool GhostDataPackMetaData_V2::Read(ByteData& data) {
  if (data.len - data.pos != LengthCurrentVersion) return false;
  readRecord(data, *this);
  return true;
}

void GhostDataPackMetaData_V2::Write(ByteData& data) const {
  // Writes CurrentVersion in place of the object's own `version`, so metadata read with another
  // version goes out as 1. This also holds for GhostDataPackMetaData.
  writeRecord(data, GhostDataPackMetaData_V2{CurrentVersion, locationIdRaceId, dataGhostCount});
}

bool GhostDataPackMetaData::Read(ByteData& data) {
  // Reads into a temporary, so a refused read leaves this object unchanged.
  GhostDataPackMetaData_V2 read;
  if (!read.Read(data)) return false;
  *this = {read.version, {read.locationIdRaceId.locationId, read.locationIdRaceId.raceId}, read.dataGhostCount};
  return true;
}

void GhostDataPackMetaData::Write(ByteData& data) const {
  const auto [locationId, raceId] = qualifierIdArenaId;
  GhostDataPackMetaData_V2{version, {locationId, raceId}, dataGhostCount}.Write(data);
}

// `runs` is 0 in a request and 1 in an upload.
static Bytes packMetaData(LocationIdRaceId race, std::uint16_t runs) {
  ByteData data = ByteData::writer(GhostDataPackMetaData_V2::LengthCurrentVersion);
  GhostDataPackMetaData_V2{.locationIdRaceId = race, .dataGhostCount = runs}.Write(data);
  return data.m_data->ToArray();
}

PacketSharedData PacketSharedData::ghostRequest(LocationIdRaceId race, std::int64_t newerThan, std::int32_t count) {
  return {.action = Action::GetByTypeNewerThanTimestamp,
      .type = Type::GhostDataPack,
      .timestamp = newerThan,
      .elemCount = count,
      .metaData = packMetaData(race, 0)};
}

PacketSharedData PacketSharedData::ghostUpload(LocationIdRaceId race, std::int64_t timestamp, Bytes run) {
  return {.action = Action::Upload,
      .type = Type::GhostDataPack,
      .timestamp = timestamp,
      .elemCount = 1,
      .metaData = packMetaData(race, 1),
      ._data = std::move(run)};
}

bool PacketSharedData::isGhostPack() const {
  // Either the action or the type is enough, so an Upload packet of type GhostDataPack also passes
  // if its status fits.
  return (action == Action::GetByTypeNewerThanTimestamp || type == Type::GhostDataPack) &&
         (handleStatus == 1 || handleStatus == 13);
}

}  // namespace Network
