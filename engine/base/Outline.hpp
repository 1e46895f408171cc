#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// Fills an outline that runs against the clock: three indexes for each triangle, also against the clock. Empty for one
// that runs the other way or cannot be filled because it crosses itself.
std::vector<std::uint32_t> trianglesOfOutline(std::span<const Vector2> outline);

}  // namespace engine
