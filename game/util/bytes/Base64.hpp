#pragma once

#include "game/util/bytes/ByteArray.hpp"

#include <string>
#include <string_view>

// Uses the standard alphabet, and "=" for padding.
std::string toBase64(std::span<const std::uint8_t> bytes);
// Returns null if the text is not valid base64. Skips blanks and line ends.
Bytes fromBase64(std::string_view text);
