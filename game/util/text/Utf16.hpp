#pragma once

#include "engine/base/Utf8.hpp"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Texts are UTF-8 everywhere but in stored and sent bytes and in counts of characters. What cannot be decoded becomes
// U+FFFD.
std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u16string_view text);
// The number of UTF-16 units.
std::int32_t utf16Length(std::string_view text);
// From the low byte first; an odd last byte counts as a bad unit.
std::string decodeUtf16(std::span<const std::uint8_t> littleEndian);
// Every UTF-16 unit as one byte, "?" for those outside ASCII.
std::string toAscii(std::string_view text);

using engine::appendUtf8;
using engine::takeCharacter;
