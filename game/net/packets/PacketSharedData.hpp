#pragma once

#include "game/util/bytes/ByteArray.hpp"

#include <cstdint>

// Data that players share, such as recorded runs: asked for, handed out or uploaded.
struct PacketSharedData {
  static constexpr std::int16_t PacketID = 32;

  std::int8_t action = 0;
  std::int16_t type = 0;
  std::int64_t timestamp = 0;
  std::int32_t elemCount = 0;
  Bytes metaData;
  Bytes url;
  Bytes data;
};
