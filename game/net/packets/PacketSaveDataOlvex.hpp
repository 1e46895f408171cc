#pragma once

#include "game/net/packets/PacketID.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <cstdint>

namespace Network {

// The player's save data; sent in both directions.
struct PacketSaveDataOlvex {
  static constexpr PacketID id = PacketID::SaveDataOlvex;

  std::int32_t version = 0;    // the format version of `saveData`
  std::int32_t timestamp = 0;  // when the save was made, in seconds since 1970 (UTC)
  std::int32_t generationCount = 0;
  Bytes saveData;
  Bytes hash;

  void format(auto& io) {
    io(version, timestamp, generationCount);
    io.bytes32(saveData);
    io.bytes16(hash);
  }
};

}  // namespace Network

using Network::PacketSaveDataOlvex;
