#pragma once

#include "engine/base/Enum.hpp"
#include "game/util/time/DateTime.hpp"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {
class MersenneTwister;
struct Color;
struct Color32;
}  // namespace engine

// Small helpers for flags, time and text. SceneTools.hpp has those for scenes and screens.
namespace Tools {

constexpr std::int64_t TicksEpoch = 621355968000000000;  // 1970-01-01

// --- flags, of numbers and of enumerations

template <class T> constexpr auto flagBits(T value) {
  if constexpr (std::is_enum_v<T>)
    return static_cast<std::underlying_type_t<T>>(value);
  else
    return value;
}

constexpr std::int32_t intToFlag(std::int32_t bit) { return static_cast<std::int32_t>(1u << (bit & 31)); }
template <class T, class Flag> constexpr T flagSet(T value, Flag flag) {
  return static_cast<T>(flagBits(value) | static_cast<decltype(flagBits(value))>(flagBits(flag)));
}
template <class T, class Flag> constexpr T flagClear(T value, Flag flag) {
  return static_cast<T>(flagBits(value) & ~static_cast<decltype(flagBits(value))>(flagBits(flag)));
}
constexpr std::int64_t flagClearLong(std::int64_t value, std::int64_t flag) { return value & ~flag; }
// Returns true if all bits of `flag` are set. True for 0.
template <class T, class Flag> constexpr bool flagCheck(T value, Flag flag) { return flagSet(value, flag) == value; }
// Returns true if at least one bit of `flag` is set. False for 0.
template <class T, class Flag> constexpr bool flagContains(T value, Flag flag) {
  return (flagBits(value) & static_cast<decltype(flagBits(value))>(flagBits(flag))) != 0;
}
// Turns an index into a negative number (0 becomes -1) and back.
constexpr std::int32_t IndexToNegativeInt(std::int32_t index) { return ~index; }

// --- clocks, callable from any thread. Epoch seconds count from 1970

std::int64_t getTicks();  // UTC
DateTime getDateTime();   // UTC
DateTime getLocalDateTime();
// Milliseconds since a UTC tick count; negative if it is in the future. Clamped to the range of the type.
std::int32_t timeSince(std::int64_t ticks);
std::int32_t getSecondsSinceEpoch();
// The epoch seconds of the local time.
std::int32_t getSecondsSinceEpochNow();
// The epoch seconds of today's local midnight.
std::int32_t getSecondsSinceEpochFromOnlyFullDays();
constexpr DateTime SecondsSinceEpochToDateTime(std::int32_t seconds) {
  return {seconds * DateTime::ticksPerSecond + TicksEpoch};
}
constexpr std::int32_t secondsSinceEpoch(DateTime time) {
  return static_cast<std::int32_t>((time.ticks - TicksEpoch) / DateTime::ticksPerSecond);
}
// Returns -1 and logs an error if the text is not a date.
std::int32_t getSecondsSinceEpochFromGivenDate(std::string_view text);
// Also returns true if the clock has gone back.
constexpr bool TimerPassed(double start, double current, double duration) {
  return current - start >= duration || current < start - 0.001;
}
// The local time, such as "09:05:00.250".
std::string timeString();

// --- durations in whole seconds, 0 or more

std::string ReturnTimeInMinutesSecondsFormat(std::int32_t seconds);  // "2m 5s"
// "1h 1m", "1m" or, below a minute, "45s" and with the extra space "45 s".
std::string ReturnTimeInHoursMinutesSecondsFormat(std::int32_t seconds, bool extraSpaceToSeconds = false);
std::string ReturnTimeInDaysHoursMinutesSecondsFormat(std::int32_t seconds);                // "1d 1h", then as above
std::string ReturnTimeInMinutesSecondsFormat_SeparatedByColon(std::int32_t seconds);        // "62:05"
std::string ReturnTimeInHoursMinutesSecondsFormat_SeparatedByColons(std::int32_t seconds);  // "01:02:05", "1.01:02:05"

// --- texts

// For error texts, such as "3 HealthCollectable".
template <class E> std::string numberAndName(E value) {
  return std::to_string(engine::toInt(value)) + " " + engine::nameOf(value);
}
// Reads a whole decimal number, with or without blanks around it. Returns nullopt for any other text.
std::optional<std::int32_t> parseInt(std::string_view text);
// The same for a float or double, also with a fraction or an exponent. Returns nullopt if the value is not finite.
template <class Number = float> std::optional<Number> parseFloat(std::string_view text);
std::string AddNumberSpacing(std::string_view number);        // "1 234 567"
std::string ReturnColorHexValue(const engine::Color& color);  // "#FF7F00"
// Puts the text into a rich-text colour tag.
std::string ChangeStringColor(std::string_view text, const engine::Color& color);
std::string ChangeStringColor(std::string_view text, const engine::Color32& color);
std::string bytesToHumanReadable(std::int64_t bytes, std::uint8_t decimals);  // "1.5KB"
// Keeps only the digits and separators of a price, and turns "," into ".".
std::string ParsePrice(std::string_view text);
// Replaces "{0}", "{1}" and so on. A placeholder without an argument stays.
std::string StringFormat(std::string_view format, std::initializer_list<std::string_view> arguments);
// The position of the digit in the first placeholder such as "{0}", or -1 if there is none.
std::int32_t GetArgumentIndexFromString(std::string_view text);
// The number of the first line that contains `part`, counted from 1; -1 if there is none.
std::int32_t GetLineNumberContainingString(std::string_view text, std::string_view part);
// Keeps only letters, digits and other numbers, punctuation and currency signs.
std::string sanitizeRichTextInputText(std::string_view text);
// Returns the path up to its last separator, which is included. This function and the next ignore the first two
// characters when they search.
std::string_view ParseFolderFromFilePath(std::string_view path);
std::string_view ParseFileExtension(std::string_view name);  // ".png"
std::string_view ParseFileName(std::string_view path);

// --- versions

ENUM(CompareResult, std::uint8_t, False, True, ParseFailed)

// "1.2.3" becomes 1 002 003. Returns false and logs an error if a part had to be corrected.
bool generateApplicationVersionInt(std::string_view text, std::int64_t& value);
// Reads two to four numbers with points between them, or a single number, whose minor part becomes 0. A missing part is
// -1. Returns nullopt for any other text.
std::optional<std::array<int, 4>> parseVersion(std::string_view text);
// Compares dotted versions or single numbers. A missing part is less than 0, so "1.2" is below "1.2.0".
CompareResult VersionGreaterOrEqual(std::string_view version, std::string_view versionNeeded, bool printErrorOnFail);
// Missing parts count as 0 here. A single number is compared only with `major`.
CompareResult VersionGreaterOrEqual(
    std::string_view version, int major, int minor, int build, int revision, bool printErrorOnFail);

// --- random numbers

// Returns a random index with a probability in proportion to its weight; -1 without weights. Main thread only.
std::int32_t DoRandomSelect(std::span<const float> weights);
std::int32_t DoRandomSelect(std::span<const float> weights, engine::MersenneTwister& generator);
bool RandomBoolean();
std::string GetRandomName();

// The folder in which the game stores its files.
std::string getPersistentDataPath();

}  // namespace Tools
