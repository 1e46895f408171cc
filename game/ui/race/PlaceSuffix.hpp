#pragma once

#include <cstdint>
#include <string_view>

// The English ending of a place in a race: "st", "nd" and "rd" for the first three, "th" for all others. Show it
// through Loc::translated.
constexpr std::string_view placeSuffix(std::int32_t place) {
  return place == 1 ? "st" : place == 2 ? "nd" : place == 3 ? "rd" : "th";
}
