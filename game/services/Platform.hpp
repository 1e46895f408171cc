#pragma once

#include "game/util/text/StringExtensions.hpp"

#include <string_view>

namespace YModules {

// The platform whose keys, switches and advertising id the modules use.
enum class Platform { Android, Ios, Other };
inline constexpr Platform platform = Platform::Android;

// Returns true if a key or token of the settings, or a stored text, holds nothing but white space.
inline bool isBlank(std::string_view text) { return stringExtensions::Trim(text).empty(); }

}  // namespace YModules
