#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Network {

// Packs short ASCII texts into integers. Other characters become "?".
struct StringToLongPacker {
  // Takes the first eight characters, the first one into the lowest byte.
  static std::int64_t pack(std::string_view text);
  static std::string unpack(std::int64_t value);

  // Packs eight characters into each number, the first one into the highest byte. Drops what does not fit.
  static void PackLongAsciiStringToLongs(std::string_view text, std::span<std::int64_t> output);
  static std::string UnpackLongAsciiString(std::span<const std::int64_t> input);
};

}  // namespace Network

using Network::StringToLongPacker;
