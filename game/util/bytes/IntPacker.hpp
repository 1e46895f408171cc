#pragma once

#include <cstdint>

namespace Quennet::Collections {

// Packs bytes into one integer and unpacks them. `b1` is the lowest byte.
struct IntPacker {
  static constexpr std::int32_t Int24Min = -8388608;
  static constexpr std::int32_t Int24Max = 8388607;

  static constexpr std::int16_t BytesToShort(std::uint8_t b1, std::uint8_t b2) {
    return static_cast<std::int16_t>(b1 | b2 << 8);
  }
  static constexpr std::int32_t BytesToInt(std::uint8_t b1, std::uint8_t b2, std::uint8_t b3, std::uint8_t b4 = 0) {
    return static_cast<std::int32_t>(b1 | b2 << 8 | b3 << 16 | std::uint32_t(b4) << 24);
  }
  // Returns the lowest byte.
  static constexpr std::uint8_t ShortToBytes(std::int16_t key, std::uint8_t& b2) {
    b2 = static_cast<std::uint8_t>(key >> 8);
    return static_cast<std::uint8_t>(key);
  }
  static constexpr void IntToBytes(std::int32_t key, std::uint8_t& b1, std::uint8_t& b2, std::uint8_t& b3) {
    b1 = static_cast<std::uint8_t>(key);
    b2 = static_cast<std::uint8_t>(key >> 8);
    b3 = static_cast<std::uint8_t>(key >> 16);
  }
  static constexpr void IntToBytes(
      std::int32_t key, std::uint8_t& b1, std::uint8_t& b2, std::uint8_t& b3, std::uint8_t& b4) {
    IntToBytes(key, b1, b2, b3);
    b4 = static_cast<std::uint8_t>(key >> 24);
  }
  // Packs a signed 24-bit number, and a byte below it.
  static constexpr std::int32_t Int24AndUint8ToInt(std::int32_t int24, std::uint8_t uint8) {
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(int24) << 8 | uint8);
  }
  static constexpr void IntToInt24AndUint8(std::int32_t value, std::int32_t& int24, std::uint8_t& uint8) {
    int24 = value >> 8;
    uint8 = static_cast<std::uint8_t>(value);
  }
};

}  // namespace Quennet::Collections

using Quennet::Collections::IntPacker;
