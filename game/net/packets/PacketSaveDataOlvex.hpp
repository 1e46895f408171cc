#pragma once

#include "game/util/bytes/ByteArray.hpp"

#include <cstdint>

// The save data, in both directions.
struct PacketSaveDataOlvex {
  static constexpr std::int16_t PacketID = 31;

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
