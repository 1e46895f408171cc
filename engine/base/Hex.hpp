#pragma once

#include <array>
#include <charconv>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Appends `byte` as two lower-case digits.
inline void appendHex(std::string& to, std::uint8_t byte) {
  constexpr char digits[] = "0123456789abcdef";
  to += digits[byte >> 4];
  to += digits[byte & 15];
}

// Returns red, green, blue and alpha of "#rrggbb" or "#rrggbbaa", or nullopt for any other text.
inline std::optional<std::array<std::uint8_t, 4>> parseHexColor(std::string_view text) {
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
  std::array<std::uint8_t, 4> parts{0, 0, 0, 255};
  for (std::size_t i = 0; i < text.size() / 2; ++i) {
    const char* const digits = text.data() + 1 + 2 * i;
    if (std::from_chars(digits, digits + 2, parts[i], 16).ptr != digits + 2) return std::nullopt;
  }
  return parts;
}

}  // namespace engine
