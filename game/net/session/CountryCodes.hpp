#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Countries as two letters; "??" is none.
namespace Network {

// Where European rules on personal data hold, and wherever the country is not known.
bool IsEuropeanUnionCountry(std::string_view country);
// Into 16 bits, the first letter lowest.
std::int32_t PackCountryCodeToInt(std::string_view countryCode);
std::string UnpackIntCountryCode(std::int32_t packed);

}  // namespace Network
