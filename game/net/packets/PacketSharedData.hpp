#pragma once

#include "game/net/packets/PacketID.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <cstdint>

namespace Network {

class ByteData;

// Both from 1 on.
struct LocationIdRaceId {
  std::uint8_t locationId = 0;
  std::uint8_t raceId = 0;
};

// Which race the runs of a pack belong to.
struct GhostDataPackMetaData_V2 {
  static constexpr std::uint8_t CurrentVersion = 1;
  static constexpr std::int32_t LengthVersion1 = 5, LengthCurrentVersion = LengthVersion1;

  std::uint8_t version = CurrentVersion;  // any is read
  LocationIdRaceId locationIdRaceId;
  std::uint16_t dataGhostCount = 0;

  // False, reading nothing, unless there are exactly its five bytes.
  bool Read(ByteData& data);
  void Write(ByteData& data) const;
  void format(auto& io) { io(version, locationIdRaceId.locationId, locationIdRaceId.raceId, dataGhostCount); }
};

struct QualifierIdArenaId {
  std::uint8_t qualifierId = 0;  // the location
  std::uint8_t arenaId = 0;      // the race
};

// The same five bytes under the names that the table of runs still uses.
struct GhostDataPackMetaData {
  std::uint8_t version = GhostDataPackMetaData_V2::CurrentVersion;
  QualifierIdArenaId qualifierIdArenaId;
  std::uint16_t dataGhostCount = 0;

  bool Read(ByteData& data);
  void Write(ByteData& data) const;
};

// Data that players share, such as recorded runs: asked for, handed out or uploaded.
struct PacketSharedData {
  static constexpr PacketID id = PacketID::SharedData;
  enum class Action : std::int8_t { GetByTypeNewerThanTimestamp = 2, Upload = 4 };
  enum class Type : std::int16_t { GhostDataPack = 1 };

  Action action{};
  std::int8_t handleStatus = 0;
  Type type{};
  std::int32_t uniqueId = 0;
  std::int64_t timestamp = 0;  // of an uploaded run; a request repeats that of the last pack
  std::int32_t elemCount = 0;  // runs wanted
  Bytes metaData;
  Bytes url;
  Bytes _data;  // one uploaded run as it is; in a pack each run stands behind its length, an int32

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
