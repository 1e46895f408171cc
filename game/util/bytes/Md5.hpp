#pragma once

#include <array>
#include <cstdint>
#include <span>

// Only for formats that others have defined with MD5. It is no protection against forgery.
std::array<std::uint8_t, 16> md5(std::span<const std::uint8_t> bytes);
