#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A point in time, in ticks of 100 ns since the year 1. Whoever creates it decides whether it is UTC or local time.
struct DateTime {
  std::int64_t ticks = 0;

  static constexpr std::int64_t ticksPerSecond = 10'000'000;
  static constexpr std::int64_t ticksPerDay = 86'400 * ticksPerSecond;

  int year() const;
  int month() const;      // 1 to 12
  int day() const;        // 1 to 31
  int dayOfYear() const;  // 1 to 366
  int weekday() const;    // Monday 1 to Sunday 7
  // Midnight of the same day.
  DateTime date() const { return {ticks - ticks % ticksPerDay}; }

  std::string text() const;       // "2024-03-01 09:05:00", the format of stored times
  std::string dayText() const;    // "2024-03-01"
  std::string clockText() const;  // "09:05:00.250"
  // Reads "2024-03-01" or "03/01/2024", alone or with a time of day: "9:05", "09:05:00", "T09:05:00.25". Returns
  // nullopt for any other text.
  static std::optional<DateTime> parse(std::string_view text);

  auto operator<=>(const DateTime&) const = default;
};
