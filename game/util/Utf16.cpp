#include "game/util/Utf16.hpp"

namespace {

constexpr char32_t replacement = 0xFFFD;

bool isHighSurrogate(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool isLowSurrogate(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

// The units come from `unitAt(i)`.
template <class UnitAt> std::string joinUnits(std::size_t count, UnitAt unitAt) {
  std::string result;
  result.reserve(count);
  for (std::size_t i = 0; i < count; ++i) {
    char32_t character = unitAt(i);
    if (isHighSurrogate(character) && i + 1 < count && isLowSurrogate(unitAt(i + 1)))
      character = 0x10000 + ((character - 0xD800) << 10) + (unitAt(++i) - 0xDC00);
    appendUtf8(result, character);
  }
  return result;
}

}  // namespace

char32_t takeCharacter(std::string_view& text) {
  const auto first = static_cast<std::uint8_t>(text.front());
  text.remove_prefix(1);
  if (first < 0x80) return first;
  const std::size_t following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first > 0xF4) return replacement;
  char32_t character = first & (0x3F >> following);
  for (std::size_t i = 0; i < following; ++i) {
    if (text.empty() || (text.front() & 0xC0) != 0x80) return replacement;
    character = character << 6 | (text.front() & 0x3F);
    // Over-long forms, surrogates and numbers beyond the last character end at their second byte.
    if (i == 0 && ((following == 2 && (character < 0x20 || (character >= 0x360 && character < 0x380))) ||
                      (following == 3 && (character < 0x10 || character >= 0x110))))
      return replacement;
    text.remove_prefix(1);
  }
  return character;
}

void appendUtf8(std::string& text, char32_t character) {
  if (isHighSurrogate(character) || isLowSurrogate(character) || character > 0x10FFFF) character = replacement;
  const auto tail = [&](int shift) { text += static_cast<char>(0x80 | (character >> shift & 0x3F)); };
  if (character < 0x80) {
    text += static_cast<char>(character);
  } else if (character < 0x800) {
    text += static_cast<char>(0xC0 | character >> 6);
    tail(0);
  } else if (character < 0x10000) {
    text += static_cast<char>(0xE0 | character >> 12);
    tail(6), tail(0);
  } else {
    text += static_cast<char>(0xF0 | character >> 18);
    tail(12), tail(6), tail(0);
  }
}

std::u16string toUtf16(std::string_view text) {
  std::u16string result;
  result.reserve(text.size());
  while (!text.empty()) {
    const char32_t character = takeCharacter(text);
    if (character < 0x10000) {
      result += static_cast<char16_t>(character);
    } else {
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
