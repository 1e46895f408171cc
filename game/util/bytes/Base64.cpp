#include "game/util/bytes/Base64.hpp"

#include <algorithm>
#include <array>

namespace {

constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

constexpr auto values = [] {
  std::array<std::int8_t, 256> table{};
  table.fill(-1);
  for (std::size_t i = 0; i < alphabet.size(); ++i) table[static_cast<std::uint8_t>(alphabet[i])] = i;
  return table;
}();

}  // namespace

std::string toBase64(std::span<const std::uint8_t> bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    const std::size_t count = std::min<std::size_t>(3, bytes.size() - i);
    std::uint32_t group = 0;
    for (std::size_t k = 0; k < 3; ++k) group = group << 8 | (k < count ? bytes[i + k] : 0);
    for (std::size_t k = 0; k < 4; ++k) text += k <= count ? alphabet[group >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

Bytes fromBase64(std::string_view text) {
  const Bytes bytes = makeBytes();
  bytes->reserve(text.size() / 4 * 3);
  std::uint32_t group = 0;
  int count = 0, padding = 0;
  for (const char character : text) {
    if (character == ' ' || character == '\t' || character == '\r' || character == '\n') continue;
    if (character == '=') {
      ++padding;
      continue;
    }
    const std::int8_t value = values[static_cast<std::uint8_t>(character)];
    if (value < 0 || padding > 0) return nullptr;
    group = group << 6 | static_cast<std::uint32_t>(value);
    if (++count % 4 == 0)
      for (const int shift : {16, 8, 0}) bytes->push_back(static_cast<std::uint8_t>(group >> shift));
  }
  const int rest = count % 4;
  if (rest == 1 || padding != (4 - rest) % 4) return nullptr;
  if (rest > 1) bytes->push_back(static_cast<std::uint8_t>(group >> (rest == 2 ? 4 : 10)));
  if (rest > 2) bytes->push_back(static_cast<std::uint8_t>(group >> 2));
  return bytes;
}
