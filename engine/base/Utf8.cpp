/*
 * Decodes and encodes UTF-8 one character at a time. Decoding takes at least one byte per call,
 * even from damaged text, so a loop over a text ends.
 */
#include "engine/base/Utf8.hpp"

#include <cstdint>

namespace engine {

namespace {

constexpr char32_t replacement = 0xFFFD;

}  // namespace

char32_t takeCharacter(std::string_view& text) {
  const auto first = static_cast<std::uint8_t>(text.front());
  text.remove_prefix(1);
  if (first < 0x80) return first;
  const std::size_t following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  // 80 to BF cannot begin a character, C0 and C1 begin only over-long forms, and F5 and above
  // would exceed U+10FFFF.
  if (first < 0xC2 || first > 0xF4) return replacement;
  // E2 82 AC has two following bytes: E2 & 0F gives 2, then 82 and finally 20AC.
  char32_t character = first & (0x3F >> following);
  for (std::size_t i = 0; i < following; ++i) {
    // The wrong byte stays in `text`, since it may begin the next character.
    if (text.empty() || (text.front() & 0xC0) != 0x80) return replacement;
    character = character << 6 | (text.front() & 0x3F);
    // The second byte already shows an over-long form, a surrogate or a number beyond the last character.
    if (i == 0 && ((following == 2 && (character < 0x20 || (character >= 0x360 && character < 0x380))) ||
                      (following == 3 && (character < 0x10 || character >= 0x110))))
      return replacement;
    text.remove_prefix(1);
  }
  return character;
}

void appendUtf8(std::string& text, char32_t character) {
  if ((character >= 0xD800 && character < 0xE000) || character > 0x10FFFF) character = replacement;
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

}  // namespace engine
