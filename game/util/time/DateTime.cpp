/*
 * Turns tick counts into calendar fields and texts, and parses texts back into ticks. The calendar
 * fields go through dayOf, which drops the time of day and moves the day count to the 1970 epoch
 * of std::chrono. parse runs a Reader over the text. The Reader notes a mismatch in `good` and
 * reads on, so parse must test it before using a result.
 */
#include "game/util/time/DateTime.hpp"

#include <array>
#include <charconv>
#include <chrono>
#include <cstdio>

namespace {

using std::chrono::year_month_day;

constexpr std::int64_t daysTo1970 = 719'162;

std::chrono::sys_days dayOf(DateTime time) {
  return std::chrono::sys_days(std::chrono::days(time.ticks / DateTime::ticksPerDay - daysTo1970));
}

// snprintf returns the length of the uncut text, so a result must stay under 64 characters.
template <class... Numbers> std::string print(const char* format, Numbers... numbers) {
  char buffer[64];
  return {buffer, static_cast<std::size_t>(std::snprintf(buffer, sizeof buffer, format, numbers...))};
}

// Reads a date and time from left to right. `good` becomes false at the first mismatch, and stays false.
struct Reader {
  std::string_view text;
  bool good = true;

  bool take(char character) {
    if (text.empty() || text.front() != character) return false;
    text.remove_prefix(1);
    return true;
  }
  void expect(char character) { good = take(character) && good; }
  // Takes at most maxDigits characters, but fewer digits will do: "9:" gives 9. from_chars accepts
  // a minus sign, so negative values are refused here. Without a number nothing is consumed and
  // the result is 0.
  int number(std::size_t maxDigits, int last) {
    int value = 0;
    const std::string_view digits = text.substr(0, maxDigits);
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    good = good && error == std::errc() && value >= 0 && value <= last;
    text.remove_prefix(end - digits.data());
    return value;
  }
  // The first digit weighs a tenth of a second: "25" gives 2 * 1,000,000 + 5 * 100,000 ticks.
  // After seven digits the unit is 0, so further ones are consumed but add nothing.
  std::int64_t fraction() {
    std::int64_t ticks = 0;
    good = good && !text.empty() && text.front() >= '0' && text.front() <= '9';
    for (std::int64_t unit = DateTime::ticksPerSecond / 10; !text.empty() && text.front() >= '0' && text.front() <= '9';
         unit /= 10, text.remove_prefix(1))
      ticks += unit * (text.front() - '0');
    return ticks;
  }
  void skipBlanks() {
    while (take(' ')) {}
  }
};

}  // namespace

int DateTime::year() const { return static_cast<int>(year_month_day(dayOf(*this)).year()); }
int DateTime::month() const { return static_cast<int>(static_cast<unsigned>(year_month_day(dayOf(*this)).month())); }
int DateTime::day() const { return static_cast<int>(static_cast<unsigned>(year_month_day(dayOf(*this)).day())); }

int DateTime::dayOfYear() const {
  const std::chrono::sys_days day = dayOf(*this);
  // 1 January is 0 days from itself, hence the + 1.
  return static_cast<int>((day - std::chrono::sys_days(year_month_day(day).year() / 1 / 1)).count()) + 1;
}

int DateTime::weekday() const { return static_cast<int>(std::chrono::weekday(dayOf(*this)).iso_encoding()); }

std::string DateTime::text() const {
  const std::int64_t seconds = ticks % ticksPerDay / ticksPerSecond;
  return dayText() + print(" %02d:%02d:%02d",
                         static_cast<int>(seconds / 3600),
                         static_cast<int>(seconds / 60 % 60),
                         static_cast<int>(seconds % 60));
}

std::string DateTime::dayText() const { return print("%04d-%02d-%02d", year(), month(), day()); }

std::string DateTime::clockText() const {
  const std::int64_t millis = ticks % ticksPerDay / (ticksPerSecond / 1000);
  return print("%02d:%02d:%02d.%03d",
      static_cast<int>(millis / 3'600'000),
      static_cast<int>(millis / 60'000 % 60),
      static_cast<int>(millis / 1000 % 60),
      static_cast<int>(millis % 1000));
}

std::optional<DateTime> DateTime::parse(std::string_view text) {
  Reader reader{text};
  reader.skipBlanks();
  int year = 0, month = 0, day = 0;
  // A slash among the first three characters means that the month comes first. Without a slash,
  // find returns npos, which is large and selects the year-first form.
  if (reader.text.find('/') < 3) {
    month = reader.number(2, 12);
    reader.expect('/');
    day = reader.number(2, 31);
    reader.expect('/');
    year = reader.number(4, 9999);
  } else {
    year = reader.number(4, 9999);
    reader.expect('-');
    month = reader.number(2, 12);
    reader.expect('-');
    day = reader.number(2, 31);
  }
  const year_month_day date(std::chrono::year(year),
      std::chrono::month(static_cast<unsigned>(month)),
      std::chrono::day(static_cast<unsigned>(day)));
  // Catches what the ranges let through: 30 February, and zeros for year, month or day. It has to
  // come before the conversion to days.
  if (!reader.good || year == 0 || !date.ok()) return std::nullopt;
  std::int64_t ticks = ((std::chrono::sys_days(date).time_since_epoch().count()) + daysTo1970) * ticksPerDay;

  if (!reader.take('T')) reader.skipBlanks();
  if (!reader.text.empty()) {
    std::int64_t seconds = reader.number(2, 23) * 3600;
    reader.expect(':');
    seconds += reader.number(2, 59) * 60;
    // Seconds may be absent: "9:05" gives 9 * 3600 + 5 * 60 = 32,700.
    if (reader.take(':')) seconds += reader.number(2, 59);
    ticks += seconds * ticksPerSecond;
    if (reader.take('.')) ticks += reader.fraction();
    reader.skipBlanks();
  }
  // Tests `good` again for the time of day, and refuses leftover characters.
  if (!reader.good || !reader.text.empty()) return std::nullopt;
  return DateTime{ticks};
}
