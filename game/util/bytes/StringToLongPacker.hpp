#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Network {

// Short ASCII texts as numbers; other characters become "?".
struct StringToLongPacker {
  // The first eight characters, the first one in the lowest byte.
  static std::int64_t pack(std::string_view text);
  static std::string unpack(std::int64_t value);

  // Eight characters a number, the first one in the highest byte; what has no room is dropped.
  static void PackLongAsciiStringToLongs(std::string_view text, std::span<std::int64_t> output);
  static std::string UnpackLongAsciiString(std::span<const std::int64_t> input);
};

}  // namespace Network

using Network::StringToLongPacker;
