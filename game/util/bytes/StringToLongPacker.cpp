#include "game/util/bytes/StringToLongPacker.hpp"

#include "game/util/text/Utf16.hpp"

#include <algorithm>

namespace Network {

namespace {

// `shift(i)` is the bit position of character i.
template <class Shift> std::int64_t join(std::string_view ascii, Shift shift) {
  std::uint64_t value = 0;
  for (std::size_t i = 0; i < 8 && i < ascii.size(); ++i)
    value |= std::uint64_t(static_cast<std::uint8_t>(ascii[i])) << shift(i);
  return static_cast<std::int64_t>(value);
}

// Returns false at the end of the text.
template <class Shift> bool split(std::int64_t value, std::string& text, Shift shift) {
  for (std::size_t i = 0; i < 8; ++i) {
    const auto byte = static_cast<std::uint8_t>(value >> shift(i));
    if (byte == 0) return false;
    text += byte < 0x80 ? static_cast<char>(byte) : '?';
  }
  return true;
}

constexpr auto lowFirst = [](std::size_t i) { return 8 * i; };
constexpr auto highFirst = [](std::size_t i) { return 56 - 8 * i; };

}  // namespace

std::int64_t StringToLongPacker::pack(std::string_view text) { return join(toAscii(text), lowFirst); }

std::string StringToLongPacker::unpack(std::int64_t value) {
  std::string text;
  split(value, text, lowFirst);
  return text;
}

void StringToLongPacker::PackLongAsciiStringToLongs(std::string_view text, std::span<std::int64_t> output) {
  const std::string ascii = toAscii(text);
  std::string_view rest = ascii;
  for (std::int64_t& value : output) {
    value = join(rest, highFirst);
    rest.remove_prefix(std::min<std::size_t>(8, rest.size()));
  }
}

std::string StringToLongPacker::UnpackLongAsciiString(std::span<const std::int64_t> input) {
  std::string text;
  for (const std::int64_t value : input)
    if (!split(value, text, highFirst)) break;
  return text;
}

}  // namespace Network
