/*
 * Stores a colour in four bytes and converts it from and to the float Color, where a byte comes
 * back unchanged.
 */
#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>

namespace engine {

// A colour in four bytes.
struct Color32 {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  FIELDS(r, g, b, a)

  constexpr Color32() = default;
  constexpr Color32(std::uint8_t r_, std::uint8_t g_, std::uint8_t b_, std::uint8_t a_ = 255)
      : r(r_),
        g(g_),
        b(b_),
        a(a_) {}
  constexpr Color32(const Color& c) : r(toByte(c.r)), g(toByte(c.g)), b(toByte(c.b)), a(toByte(c.a)) {}
  constexpr bool operator==(const Color32&) const = default;
  constexpr operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

private:
  // Adding 0.5 before the cut rounds to the nearest byte: 0.5 becomes 128, and anything above 1
  // becomes 255.
  static constexpr std::uint8_t toByte(float v) { return static_cast<std::uint8_t>(clamp01(v) * 255.0f + 0.5f); }
};

}  // namespace engine
