#pragma once

#include "game/util/bytes/ByteArray.hpp"

#include <algorithm>
#include <span>
#include <string>
#include <string_view>

// Low-level helpers for bytes, digits and hashes. Callable from any thread.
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
// Removes the first `count` bytes of a receive buffer: moves the `dataLeft` bytes behind them to its start.
void cutDataFromArrayStart(std::span<std::uint8_t> array, std::int32_t count, std::int32_t dataLeft);

// --- numbers as text

std::string intToString(std::int32_t value);
// Write the digits from `offset` on, and return how many characters that took.
std::int32_t intToStringCharArr(std::int32_t value, std::span<char> array, std::int32_t offset);
std::int32_t intToStringByteArr(std::int32_t value, std::span<std::uint8_t> array, std::int32_t offset);
// Return exactly `decimals` decimals, cut off and not rounded.
std::string floatToString(float value, std::uint8_t decimals);
std::string doubleToString(double value, std::uint8_t decimals);

// Wraps around at an overflow. Returns 1 if `exponent` is below 1.
constexpr std::int64_t IntPow(std::int64_t base, std::int32_t exponent) {
  std::uint64_t power = 1;
  for (; exponent > 0; --exponent) power *= static_cast<std::uint64_t>(base);
  return static_cast<std::int64_t>(power);
}

// --- secrets

// Return or write random characters of `chars` that nobody can predict.
std::string randomString(std::int32_t length);
void randomString(std::span<char> array, std::int32_t length);
// Return the SHA-512 hash as base64 text.
std::string base64Hashed(std::string_view text);
std::string base64Hashed(std::span<const std::uint8_t> bytes);
// Hashes the text with eight random characters behind it, which it returns in `salt`.
std::string base64HashedSalted(std::string_view text, std::string& salt);

bool arraysMatch(std::span<const std::uint8_t> a, std::span<const std::uint8_t> b);
// Combine the bytes with `key`, which repeats as often as needed and must not be empty.
Bytes encrypt_XOR(std::span<const std::uint8_t> input, std::span<const std::uint8_t> key);
void encrypt_XOR_noAlloc(std::span<std::uint8_t> array, std::span<const std::uint8_t> key);

}  // namespace DataUtils
