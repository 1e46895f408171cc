#include "game/util/bytes/DataUtils.hpp"

#include "engine/base/Random.hpp"
#include "game/util/bytes/Base64.hpp"
#include "game/util/bytes/Sha512.hpp"

#include <array>
#include <charconv>
#include <cmath>
#include <limits>

namespace DataUtils {

namespace {

std::span<const std::uint8_t> bytesOf(std::string_view text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

std::int32_t printInteger(std::int32_t value, char* to) {
  return static_cast<std::int32_t>(std::to_chars(to, to + 11, value).ptr - to);
}

template <class Whole, class Number> std::string fixedPoint(Number value, std::uint8_t decimals) {
  if (std::isnan(value)) return "NaN";
  std::string text = value < 0 ? "-" : "";
  const Number magnitude = std::abs(value);
  if (std::isinf(magnitude)) return text + "Infinity";

  constexpr Whole most = std::numeric_limits<Whole>::max();
  const Whole whole = magnitude < static_cast<Number>(most) ? static_cast<Whole>(magnitude) : most;
  text += std::to_string(whole);
  if (decimals == 0) return text;

  Number fraction = magnitude - std::trunc(magnitude);
  for (int i = 0; i < decimals; ++i) fraction *= 10;
  const std::string digits = std::to_string(static_cast<std::uint64_t>(std::min<Number>(fraction, Number(1e18))));
  text += '.';
  if (digits.size() < decimals) text.append(decimals - digits.size(), '0');
  return text + digits;
}

}  // namespace

void cutDataFromArrayStart(std::span<std::uint8_t> array, std::int32_t count, std::int32_t dataLeft) {
  if (count <= 0 || dataLeft <= 0) return;
  const auto start = array.begin();
  std::copy(start + count, start + count + dataLeft, start);
  std::fill(start + std::max(count, dataLeft), start + count + dataLeft, std::uint8_t(0));
}

std::string intToString(std::int32_t value) { return std::to_string(value); }

std::int32_t intToStringCharArr(std::int32_t value, std::span<char> array, std::int32_t offset) {
  char digits[11];
  const std::int32_t count = printInteger(value, digits);
  std::copy_n(digits, count, array.begin() + offset);
  return count;
}

std::int32_t intToStringByteArr(std::int32_t value, std::span<std::uint8_t> array, std::int32_t offset) {
  return intToStringCharArr(value, {reinterpret_cast<char*>(array.data()), array.size()}, offset);
}

std::string floatToString(float value, std::uint8_t decimals) { return fixedPoint<std::int32_t>(value, decimals); }

std::string doubleToString(double value, std::uint8_t decimals) {
  if (std::abs(value) <= 1e16 || !std::isfinite(value)) return fixedPoint<std::int64_t>(value, decimals);
  char text[32];
  return {text, std::to_chars(text, std::end(text), value).ptr};
}

std::string randomString(std::int32_t length) {
  std::string text(static_cast<std::size_t>(std::max(length, 0)), '\0');
  randomString(text, length);
  return text;
}

void randomString(std::span<char> array, std::int32_t length) {
  // Skips the highest bytes, which would make the first characters of the alphabet more likely than the others.
  constexpr std::size_t fair = 256 / chars.size() * chars.size();
  std::array<std::uint8_t, 64> bytes;
  std::size_t next = bytes.size();
  for (std::int32_t i = 0; i < length;) {
    if (next == bytes.size()) {
      engine::secureRandom(bytes.data(), bytes.size());
      next = 0;
    }
    const std::uint8_t byte = bytes[next++];
    if (byte < fair) array[i++] = chars[byte % chars.size()];
  }
}

std::string base64Hashed(std::string_view text) { return base64Hashed(bytesOf(text)); }

std::string base64Hashed(std::span<const std::uint8_t> bytes) { return toBase64(Sha512().add(bytes).finish()); }

std::string base64HashedSalted(std::string_view text, std::string& salt) {
  salt = randomString(8);
  return toBase64(Sha512().add(bytesOf(text)).add(bytesOf(salt)).finish());
}

bool arraysMatch(std::span<const std::uint8_t> a, std::span<const std::uint8_t> b) { return std::ranges::equal(a, b); }

Bytes encrypt_XOR(std::span<const std::uint8_t> input, std::span<const std::uint8_t> key) {
  const Bytes result = copyBytes(input);
  encrypt_XOR_noAlloc(*result, key);
  return result;
}

void encrypt_XOR_noAlloc(std::span<std::uint8_t> array, std::span<const std::uint8_t> key) {
  std::size_t at = 0;
  for (std::uint8_t& byte : array) {
    byte ^= key[at];
    if (++at == key.size()) at = 0;
  }
}

}  // namespace DataUtils
