/*
 * Looks up country codes in a fixed list and converts them to and from a number.
 */
#include "game/net/session/CountryCodes.hpp"

#include "game/util/text/StringExtensions.hpp"

namespace Network {

bool IsEuropeanUnionCountry(std::string_view country) {
  constexpr std::string_view codes =
      "AD AI AT AW AX BE BG BL BM CW CY CZ DE DK EE ES FI FK FR GB GF GG GI GL GP GR GS HR HU IE IO IT JE KY LI LT LU "
      "LV MC ME MF MQ MS MT NC NL PF PL PM PN PT RE RO SE SH SI SK SM SX TC TF VA VG WF YT ??";
  // The comparison is exact, so codes in lower case are not found.
  bool found = country.empty();
  stringExtensions::ForEachSplit(codes, ' ', [&](std::string_view code) { found |= code == country; });
  return found;
}

std::int32_t PackCountryCodeToInt(std::string_view countryCode) {
  if (countryCode.size() < 2 || (countryCode[0] == 0 && countryCode[1] == 0)) countryCode = "??";
  // "DE" becomes 0x4544. The unsigned casts keep a letter above 127 from spreading its sign into
  // the other byte.
  return static_cast<std::int16_t>(
      static_cast<std::uint8_t>(countryCode[1]) << 8 | static_cast<std::uint8_t>(countryCode[0]));
}

std::string UnpackIntCountryCode(std::int32_t packed) {
  return {static_cast<char>(packed & 0xff), static_cast<char>(packed >> 8 & 0xff)};
}

}  // namespace Network
