#pragma once

#include "engine/base/Utf8.hpp"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// All texts in memory are UTF-8. UTF-16 is only used in stored and sent bytes, and for counting characters. What cannot
// be decoded becomes U+FFFD.
std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u16string_view text);
// The number of UTF-16 units.
std::int32_t utf16Length(std::string_view text);
// Decodes little-endian bytes. An odd last byte counts as a bad unit.
std::string decodeUtf16(std::span<const std::uint8_t> littleEndian);
// Returns one byte for each UTF-16 unit, and "?" for those outside ASCII.
std::string toAscii(std::string_view text);

using engine::appendUtf8;
using engine::takeCharacter;
