#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

// Hashes a text to the same number in every run. The result is never 0, which stands for "no name". Used for animator
// states, animator parameters and shader properties.
constexpr std::int32_t hash(std::string_view text) {
  std::uint32_t value = 2166136261u;
  for (const char c : text) value = (value ^ static_cast<std::uint8_t>(c)) * 16777619u;
  return value == 0 ? 1 : static_cast<std::int32_t>(value);
}

}  // namespace engine
