#include "game/util/Tools.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Random.hpp"
#include "engine/graphics/Color32.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/bytes/DataUtils.hpp"
#include "game/util/text/PlainCharacters.hpp"
#include "game/util/text/Utf16.hpp"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <limits>
#include <optional>

namespace Tools {

namespace {

// The parts of a duration that is given in seconds.
struct Parts {
  std::int32_t days, hours, minutes, seconds;

  explicit Parts(std::int32_t total)
      : days(total / 86'400),
        hours(total / 3600 % 24),
        minutes(total / 60 % 60),
        seconds(total % 60) {}
};

std::string capped(std::int32_t value, std::int32_t most = 999) { return std::to_string(std::min(value, most)); }

std::string twoDigits(std::int32_t value) { return (value < 10 ? "0" : "") + std::to_string(value); }

// The position of the last of these `characters`, without a search in the first two characters of the text.
std::optional<std::size_t> findLast(std::string_view text, std::string_view characters) {
  const std::size_t found = text.find_last_of(characters);
  return found != text.npos && found >= 2 ? std::optional(found) : std::nullopt;
}

constexpr int absent = -1;
using Version = std::array<int, 4>;

// Reads two to four numbers with points between them.
std::optional<Version> parseDotted(std::string_view text) {
  Version version{absent, absent, absent, absent};
  std::size_t count = 0;
  for (bool more = true; more; ++count) {
    const std::size_t point = text.find('.');
    const auto part = parseInt(text.substr(0, point));
    if (count == version.size() || !part || *part < 0) return std::nullopt;
    version[count] = *part;
    more = point != std::string_view::npos;
    text.remove_prefix(more ? point + 1 : text.size());
  }
  return count >= 2 ? std::optional(version) : std::nullopt;
}

CompareResult compare(const Version& version, const Version& needed) {
  return version >= needed ? CompareResult::True : CompareResult::False;
}

CompareResult parseFailed(std::string_view text, bool print) {
  if (print) Log::WriteError("Version parse failed '" + std::string(text) + "'");
  return CompareResult::ParseFailed;
}

}  // namespace

// --- clocks

std::int64_t getTicks() { return engine::Time::utcTicks(); }
DateTime getDateTime() { return {getTicks()}; }
DateTime getLocalDateTime() { return {getTicks() + engine::Time::localOffsetTicks()}; }

std::int32_t timeSince(std::int64_t ticks) {
  using Limits = std::numeric_limits<std::int32_t>;
  return static_cast<std::int32_t>(
      std::clamp<std::int64_t>((getTicks() - ticks) / 10'000, Limits::min(), Limits::max()));
}

std::int32_t getSecondsSinceEpoch() { return secondsSinceEpoch(getDateTime()); }
std::int32_t getSecondsSinceEpochNow() { return secondsSinceEpoch(getLocalDateTime()); }
std::int32_t getSecondsSinceEpochFromOnlyFullDays() { return secondsSinceEpoch(getLocalDateTime().date()); }

std::int32_t getSecondsSinceEpochFromGivenDate(std::string_view text) {
  if (const auto date = DateTime::parse(text)) return secondsSinceEpoch(*date);
  Log::WriteError("Failed to parse date: " + std::string(text));
  return -1;
}

std::string timeString() { return getLocalDateTime().clockText(); }

// --- durations

std::string ReturnTimeInMinutesSecondsFormat(std::int32_t seconds) {
  return capped(seconds / 60) + "m " + std::to_string(seconds % 60) + "s";
}

std::string ReturnTimeInHoursMinutesSecondsFormat(std::int32_t seconds, bool extraSpaceToSeconds) {
  const Parts parts(seconds);
  std::string text;
  if (seconds >= 3600) text = capped(seconds / 3600) + "h ";
  if (parts.minutes > 0) text += std::to_string(parts.minutes) + "m";
  return text.empty() ? std::to_string(parts.seconds) + (extraSpaceToSeconds ? " s" : "s") : text;
}

std::string ReturnTimeInDaysHoursMinutesSecondsFormat(std::int32_t seconds) {
  const Parts parts(seconds);
  if (parts.days <= 0) return ReturnTimeInHoursMinutesSecondsFormat(seconds);
  return capped(parts.days) + "d " + (parts.hours > 0 ? std::to_string(parts.hours) + "h" : "");
}

std::string ReturnTimeInMinutesSecondsFormat_SeparatedByColon(std::int32_t seconds) {
  return twoDigits(std::min(seconds / 60, 999)) + ":" + twoDigits(seconds % 60);
}

std::string ReturnTimeInHoursMinutesSecondsFormat_SeparatedByColons(std::int32_t seconds) {
  if (seconds < 0) return "-" + ReturnTimeInHoursMinutesSecondsFormat_SeparatedByColons(-std::max(seconds, -INT32_MAX));
  const Parts parts(seconds);
  return (parts.days > 0 ? std::to_string(parts.days) + "." : "") + twoDigits(parts.hours) + ":" +
         twoDigits(parts.minutes) + ":" + twoDigits(parts.seconds);
}

// --- texts

template <class Number> static std::optional<Number> wholeTextAs(std::string_view text) {
  const auto isBlank = [](char character) { return character == ' ' || (character >= '\t' && character <= '\r'); };
  while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number value = 0;
  const char* const end = text.data() + text.size();
  const auto [stopped, error] = std::from_chars(text.data(), end, value);
  return error == std::errc() && stopped == end && std::isfinite(value) ? std::optional(value) : std::nullopt;
}

std::optional<std::int32_t> parseInt(std::string_view text) { return wholeTextAs<std::int32_t>(text); }
template <class Number> std::optional<Number> parseFloat(std::string_view text) { return wholeTextAs<Number>(text); }
template std::optional<float> parseFloat(std::string_view);
template std::optional<double> parseFloat(std::string_view);

std::string AddNumberSpacing(std::string_view number) {
  std::string text(number);
  if (text.size() < 3 || text.find(' ') != std::string::npos) return text;
  int characters = 0;
  for (std::size_t i = text.size(); i-- > 1;)
    if ((text[i] & 0xC0) != 0x80 && ++characters % 3 == 0) text.insert(i, 1, ' ');
  return text;
}

std::string ReturnColorHexValue(const engine::Color& color) {
  const auto channel = [](float value) { return static_cast<unsigned>(engine::toInt32(value * 255)); };
  char text[32];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", channel(color.r), channel(color.g), channel(color.b));
  return text;
}

std::string ChangeStringColor(std::string_view text, const engine::Color& color) {
  return "<color=" + ReturnColorHexValue(color) + ">" + std::string(text) + "</color>";
}

std::string ChangeStringColor(std::string_view text, const engine::Color32& color) {
  return ChangeStringColor(text, engine::Color(color));
}

std::string bytesToHumanReadable(std::int64_t bytes, std::uint8_t decimals) {
  static constexpr std::string_view units[] = {"B", "KB", "MB", "GB", "TB", "PB"};
  auto value = static_cast<float>(bytes);
  std::size_t unit = 0;
  for (; value >= 1024; value /= 1024) ++unit;
  return DataUtils::floatToString(value, decimals) + std::string(unit < std::size(units) ? units[unit] : "");
}

std::string ParsePrice(std::string_view text) {
  std::string price;
  for (const char character : text)
    if (std::string_view("0123456789,.").find(character) != std::string_view::npos)
      price += character == ',' ? '.' : character;
  return price;
}

std::string StringFormat(std::string_view format, std::initializer_list<std::string_view> arguments) {
  std::string text;
  while (!format.empty()) {
    const std::size_t open = format.find('{');
    const std::size_t close = open == std::string_view::npos ? open : format.find('}', open);
    if (close == std::string_view::npos) break;
    const auto index = parseInt(format.substr(open + 1, close - open - 1));
    const bool given = index && *index >= 0 && static_cast<std::size_t>(*index) < arguments.size();
    text += format.substr(0, given ? open : open + 1);
    if (given) text += arguments.begin()[*index];
    format.remove_prefix((given ? close : open) + 1);
  }
  return text += format;
}

std::int32_t GetArgumentIndexFromString(std::string_view text) {
  for (std::size_t i = 0; i + 2 < text.size(); ++i)
    if (text[i] == '{' && text[i + 2] == '}') return static_cast<std::int32_t>(i + 1);
  return -1;
}

std::int32_t GetLineNumberContainingString(std::string_view text, std::string_view part) {
  const std::size_t at = text.find(part);
  if (at == std::string_view::npos) return -1;
  return static_cast<std::int32_t>(std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(at), '\n')) + 1;
}

std::string sanitizeRichTextInputText(std::string_view text) {
  std::string clean;
  while (!text.empty())
    if (const char32_t character = takeCharacter(text); isPlainCharacter(character)) appendUtf8(clean, character);
  return clean;
}

std::string_view ParseFolderFromFilePath(std::string_view path) {
  const auto separator = findLast(path, "/\\");
  return separator ? path.substr(0, *separator + 1) : std::string_view();
}

std::string_view ParseFileExtension(std::string_view name) {
  const auto point = findLast(name, ".");
  return point ? name.substr(*point) : std::string_view();
}

std::string_view ParseFileName(std::string_view path) { return path.substr(path.find_last_of("/\\") + 1); }

// --- versions

bool generateApplicationVersionInt(std::string_view text, std::int64_t& value) {
  bool good = true;
  const auto complain = [&](const std::string& what) {
    Log::WriteError(what + " string " + std::string(text));
    good = false;
  };
  value = 0;
  auto position = static_cast<std::int32_t>(std::count(text.begin(), text.end(), '.'));
  constexpr std::int32_t mostParts = 6;  // 64 bits have room for six parts of three digits
  if (position >= mostParts) {
    complain("version has too many octets");
    return false;
  }
  std::int64_t unit = 1;
  for (std::string_view rest = text; position >= 0; --position, unit *= 1000) {
    const std::size_t point = rest.rfind('.');
    const std::string_view part = rest.substr(point + 1);
    rest = rest.substr(0, point == std::string_view::npos ? 0 : point);

    const std::string where = " pos " + std::to_string(position);
    const auto number = parseInt(part);
    if (!number)
      complain("int parse failed at" + where);
    else if (*number >= 1000)
      complain("version octet is too big " + std::string(part) + where);
    else if (*number < 0)
      complain("version octet is negative " + std::string(part) + where);
    value += std::clamp(number.value_or(0), 0, 999) * unit;
  }
  return good;
}

std::optional<Version> parseVersion(std::string_view text) {
  auto dotted = parseDotted(text);
  if (const auto number = parseInt(text); !dotted && number) dotted = {*number, 0, absent, absent};
  return dotted;
}

CompareResult VersionGreaterOrEqual(std::string_view version, std::string_view versionNeeded, bool printErrorOnFail) {
  const auto have = parseVersion(version), need = parseVersion(versionNeeded);
  if (!have || !need) return parseFailed(have ? versionNeeded : version, printErrorOnFail);
  return compare(*have, *need);
}

CompareResult VersionGreaterOrEqual(
    std::string_view version, int major, int minor, int build, int revision, bool printErrorOnFail) {
  if (auto dotted = parseDotted(version)) {
    for (int& part : *dotted) part = std::max(part, 0);
    return compare(*dotted, {major, minor, build, revision});
  }
  if (const auto number = parseInt(version)) return *number >= major ? CompareResult::True : CompareResult::False;
  return parseFailed(version, printErrorOnFail);
}

// --- chance

namespace {

template <class Real> std::int32_t select(std::span<const float> weights, Real uniform) {
  Real sum = 0;
  for (const float weight : weights) sum += weight;
  Real rest = sum * uniform;
  for (std::size_t i = 0; i < weights.size(); ++i) {
    if (rest < weights[i]) return static_cast<std::int32_t>(i);
    rest -= weights[i];
  }
  return static_cast<std::int32_t>(weights.size()) - 1;
}

}  // namespace

std::int32_t DoRandomSelect(std::span<const float> weights) { return select(weights, engine::Random::value()); }

std::int32_t DoRandomSelect(std::span<const float> weights, engine::MersenneTwister& generator) {
  return select(weights, generator.next() * (1.0 / 4294967295.0));
}

bool RandomBoolean() { return engine::Random::range(0, 2) == 1; }

std::string GetRandomName() {
  static constexpr std::string_view first[] = {"Al", "Be", "Ca", "Da", "El", "Jo", "Ka", "Li", "Mi", "Ro"};
  static constexpr std::string_view second[] = {"bin", "dan", "fer", "la", "mon", "na", "ra", "sa", "ta", "vin"};
  return std::string(first[engine::Random::range(0, 10)]) + std::string(second[engine::Random::range(0, 10)]);
}

std::string getPersistentDataPath() { return engine::System::persistentFolder().string(); }

}  // namespace Tools
