#pragma once

#include <array>
#include <cstdint>
#include <span>

// For formats of others that use it; it proves nothing.
std::array<std::uint8_t, 16> md5(std::span<const std::uint8_t> bytes);
