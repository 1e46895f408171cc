#pragma once

#include <cstdint>

// Times are stored as 32-bit seconds since 1970, which wrap around, first in 2038. These do so too, and are right
// across that day.
namespace Stamps {

constexpr std::int32_t hoursAfter(std::int32_t stamp, std::int32_t hours) {
  return static_cast<std::int32_t>(stamp + std::int64_t{hours} * 3600);
}
// Negative when `to` is the earlier one.
constexpr std::int32_t secondsBetween(std::int32_t from, std::int32_t to) {
  return static_cast<std::int32_t>(std::int64_t{to} - from);
}

}  // namespace Stamps
