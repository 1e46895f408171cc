#pragma once

#include <cstdint>

// Times are stored as 32-bit seconds since 1970, which overflow in 2038. These functions wrap around in the same way,
// so they stay right across that date.
namespace Stamps {

constexpr std::int32_t hoursAfter(std::int32_t stamp, std::int32_t hours) {
  return static_cast<std::int32_t>(stamp + std::int64_t{hours} * 3600);
}
// Negative if `to` is earlier than `from`.
constexpr std::int32_t secondsBetween(std::int32_t from, std::int32_t to) {
  return static_cast<std::int32_t>(std::int64_t{to} - from);
}

}  // namespace Stamps
