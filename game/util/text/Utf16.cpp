/*
 * Converts between UTF-8 and UTF-16 one character at a time. Loops over UTF-8 let takeCharacter
 * shorten their view until it is empty. In the other direction toUtf8 and decodeUtf16 differ in
 * how they fetch a unit, and share joinUnits for pairing surrogates. Characters from 0x10000 count
 * as two units throughout, so toUtf16, utf16Length and toAscii agree on the length.
 */
#include "game/util/text/Utf16.hpp"

namespace {

constexpr char32_t replacement = 0xFFFD;

bool isHighSurrogate(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool isLowSurrogate(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

// `unitAt(i)` returns the unit at index i.
template <class UnitAt> std::string joinUnits(std::size_t count, UnitAt unitAt) {
  std::string result;
  result.reserve(count);
  for (std::size_t i = 0; i < count; ++i) {
    char32_t character = unitAt(i);
    // A high surrogate needs a low one right behind it: 0xD83D, 0xDE00 gives 0x10000 + (0x3D <<
    // 10) + 0x200 = 0x1F600. The second unit is consumed by the ++i.
    if (isHighSurrogate(character) && i + 1 < count && isLowSurrogate(unitAt(i + 1)))
      character = 0x10000 + ((character - 0xD800) << 10) + (unitAt(++i) - 0xDC00);
    appendUtf8(result, character);
  }
  return result;
}

}  // namespace

std::u16string toUtf16(std::string_view text) {
  std::u16string result;
  result.reserve(text.size());
  while (!text.empty()) {
    const char32_t character = takeCharacter(text);
    if (character < 0x10000) {
      result += static_cast<char16_t>(character);
    } else {
      // The upper ten bits of the offset from 0x10000 come first, the lower ten second.
      result += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
      result += static_cast<char16_t>(0xDC00 + ((character - 0x10000) & 0x3FF));
    }
  }
  return result;
}

std::string toUtf8(std::u16string_view text) {
  return joinUnits(text.size(), [&](std::size_t i) -> char32_t { return text[i]; });
}

std::int32_t utf16Length(std::string_view text) {
  std::int32_t length = 0;
  while (!text.empty()) length += takeCharacter(text) < 0x10000 ? 1 : 2;
  return length;
}

std::string decodeUtf16(std::span<const std::uint8_t> bytes) {
  std::string result =
      joinUnits(bytes.size() / 2, [&](std::size_t i) -> char32_t { return bytes[2 * i] | bytes[2 * i + 1] << 8; });
  if (bytes.size() % 2 != 0) appendUtf8(result, replacement);
  return result;
}

std::string toAscii(std::string_view text) {
  std::string result;
  result.reserve(text.size());
  while (!text.empty()) {
    const char32_t character = takeCharacter(text);
    if (character < 0x80)
      result += static_cast<char>(character);
    else
      result.append(character < 0x10000 ? 1 : 2, '?');
  }
  return result;
}
