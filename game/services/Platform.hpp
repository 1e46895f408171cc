#pragma once

#include "game/util/text/StringExtensions.hpp"

#include <string_view>

namespace YModules {

// Whose keys, switches and advertising identifier the modules use.
enum class Platform { Android, Ios, Other };
inline constexpr Platform platform = Platform::Android;

// Of a key or token in the settings, and of stored texts.
inline bool isBlank(std::string_view text) { return stringExtensions::Trim(text).empty(); }

}  // namespace YModules
