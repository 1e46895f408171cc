#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// Splits the area inside a counter-clockwise outline into triangles, and returns three indexes into `outline` for each,
// also counter-clockwise. Empty if the outline is clockwise or crosses itself.
std::vector<std::uint32_t> trianglesOfOutline(std::span<const Vector2> outline);

}  // namespace engine
