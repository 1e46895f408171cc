#pragma once

#include "game/util/bytes/ByteArray.hpp"

#include <string>
#include <string_view>

// The standard alphabet, padded with "=".
std::string toBase64(std::span<const std::uint8_t> bytes);
// None when the text is no base64; blanks and line ends are skipped.
Bytes fromBase64(std::string_view text);
