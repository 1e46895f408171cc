#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Country codes of two letters; "??" stands for an unknown country.
namespace Network {

// Returns true where European rules on personal data apply, and for an unknown country.
bool IsEuropeanUnionCountry(std::string_view country);
// Packs both letters into 16 bits, the first letter into the low byte.
std::int32_t PackCountryCodeToInt(std::string_view countryCode);
std::string UnpackIntCountryCode(std::int32_t packed);

}  // namespace Network
