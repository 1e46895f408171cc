#pragma once

#include "game/net/packets/PacketID.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <cstdint>

namespace Network {

// The save data, in both directions.
struct PacketSaveDataOlvex {
  static constexpr PacketID id = PacketID::SaveDataOlvex;

  std::int32_t version = 0;    // of the blob
  std::int32_t timestamp = 0;  // UTC seconds when it was made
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
