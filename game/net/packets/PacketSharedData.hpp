#pragma once

#include "game/net/packets/PacketID.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <cstdint>

namespace Network {

class ByteData;

// Both ids start at 1.
struct LocationIdRaceId {
  std::uint8_t locationId = 0;
  std::uint8_t raceId = 0;
};

// Names the race that the runs of a pack belong to.
struct GhostDataPackMetaData_V2 {
  static constexpr std::uint8_t CurrentVersion = 1;
  static constexpr std::int32_t LengthVersion1 = 5, LengthCurrentVersion = LengthVersion1;

  std::uint8_t version = CurrentVersion;  // any version is accepted when reading
  LocationIdRaceId locationIdRaceId;
  std::uint16_t dataGhostCount = 0;

  // Returns false and reads nothing unless exactly five bytes are left in `data`.
  bool Read(ByteData& data);
  void Write(ByteData& data) const;
  void format(auto& io) { io(version, locationIdRaceId.locationId, locationIdRaceId.raceId, dataGhostCount); }
};

struct QualifierIdArenaId {
  std::uint8_t qualifierId = 0;  // the location
  std::uint8_t arenaId = 0;      // the race
};

// The same five bytes, with the field names that the database table of runs still uses.
struct GhostDataPackMetaData {
  std::uint8_t version = GhostDataPackMetaData_V2::CurrentVersion;
  QualifierIdArenaId qualifierIdArenaId;
  std::uint16_t dataGhostCount = 0;

  bool Read(ByteData& data);
  void Write(ByteData& data) const;
};

// Data that players share, such as recorded runs. The same packet requests, delivers and uploads it.
struct PacketSharedData {
  static constexpr PacketID id = PacketID::SharedData;
  enum class Action : std::int8_t { GetByTypeNewerThanTimestamp = 2, Upload = 4 };
  enum class Type : std::int16_t { GhostDataPack = 1 };

  Action action{};
  std::int8_t handleStatus = 0;
  Type type{};
  std::int32_t uniqueId = 0;
  std::int64_t timestamp = 0;  // when an uploaded run was recorded; in a request, the `timestamp` of the last pack
  std::int32_t elemCount = 0;  // the number of runs wanted
  Bytes metaData;
  Bytes url;
  Bytes _data;  // an upload holds one run; in a pack, the length (int32) precedes each run

  static PacketSharedData ghostRequest(LocationIdRaceId race, std::int64_t newerThan, std::int32_t count);
  static PacketSharedData ghostUpload(LocationIdRaceId race, std::int64_t timestamp, Bytes run);
  bool isGhostPack() const;

  void format(auto& io) {
    io(action, handleStatus, type, uniqueId, timestamp, elemCount);
    for (Bytes* const bytes : {&metaData, &url, &_data}) io.bytes32(*bytes);
  }
};

}  // namespace Network

using Network::PacketSharedData;
