#pragma once

#include "game/util/bytes/ByteArray.hpp"

#include <algorithm>
#include <span>
#include <string>
#include <string_view>

// Low-level helpers for bytes, digits and digests; any thread.
namespace DataUtils {

constexpr std::string_view chars = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

// --- order of bytes

inline void Reverse(std::uint8_t* buffer, std::int32_t offset, std::int32_t length) {
  if (length > 1) std::reverse(buffer + offset, buffer + offset + length);
}
inline void Reverse2(std::uint8_t* buffer) { Reverse(buffer, 0, 2); }
inline void Reverse4(std::uint8_t* buffer) { Reverse(buffer, 0, 4); }
inline void Reverse8(std::uint8_t* buffer) { Reverse(buffer, 0, 8); }
template <class Array> void reverse(Array& array, std::int32_t offset, std::int32_t length) {
  if (length > 1) std::reverse(std::begin(array) + offset, std::begin(array) + offset + length);
}
// Drops the first `count` bytes of a receive buffer: the `dataLeft` bytes behind them move to its start.
void cutDataFromArrayStart(std::span<std::uint8_t> array, std::int32_t count, std::int32_t dataLeft);

// --- numbers as text

std::string intToString(std::int32_t value);
// Write the digits from `offset` on and return how many characters there are.
std::int32_t intToStringCharArr(std::int32_t value, std::span<char> array, std::int32_t offset);
std::int32_t intToStringByteArr(std::int32_t value, std::span<std::uint8_t> array, std::int32_t offset);
// Exactly this many decimals, cut off, not rounded.
std::string floatToString(float value, std::uint8_t decimals);
std::string doubleToString(double value, std::uint8_t decimals);

// Wraps around where it gets too large; 1 for an exponent below 1.
constexpr std::int64_t IntPow(std::int64_t base, std::int32_t exponent) {
  std::uint64_t power = 1;
  for (; exponent > 0; --exponent) power *= static_cast<std::uint64_t>(base);
  return static_cast<std::int64_t>(power);
}

// --- secrets

// Of `chars`, from a source that nobody can foresee.
std::string randomString(std::int32_t length);
void randomString(std::span<char> array, std::int32_t length);
// SHA-512 as base64 text.
std::string base64Hashed(std::string_view text);
std::string base64Hashed(std::span<const std::uint8_t> bytes);
// With eight random characters behind the text.
std::string base64HashedSalted(std::string_view text, std::string& salt);

bool arraysMatch(std::span<const std::uint8_t> a, std::span<const std::uint8_t> b);
// With a key that is used again and again; it must not be empty.
Bytes encrypt_XOR(std::span<const std::uint8_t> input, std::span<const std::uint8_t> key);
void encrypt_XOR_noAlloc(std::span<std::uint8_t> array, std::span<const std::uint8_t> key);

}  // namespace DataUtils
