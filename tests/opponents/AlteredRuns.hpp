#pragma once

#include "game/util/bytes/Crc32.hpp"

#include <vector>

// Gives an altered run the checksum that fits it, in its last four bytes.
inline void seal(std::vector<std::uint8_t>& stream) {
  if (stream.size() < 4) return;
  const std::uint32_t crc = crc32(std::span(stream).first(stream.size() - 4));
  for (std::size_t i = 0; i < 4; ++i) stream[stream.size() - 1 - i] = static_cast<std::uint8_t>(crc >> 8 * i);
}
