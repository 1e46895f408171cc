#pragma once

#include <cstdint>
#include <string_view>

// What follows the number of a place in a race: "st", "nd" and "rd" for the first three, "th" for all others. In
// English: show it through Loc::translated.
constexpr std::string_view placeSuffix(std::int32_t place) {
  return place == 1 ? "st" : place == 2 ? "nd" : place == 3 ? "rd" : "th";
}
