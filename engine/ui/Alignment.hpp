#pragma once

#include "engine/base/Enum.hpp"

namespace engine {

ENUM(Alignment, std::uint8_t, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// The column from the left and the row from the top: 0, 1 or 2.
constexpr int columnOf(Alignment alignment) { return static_cast<int>(alignment) % 3; }
constexpr int rowOf(Alignment alignment) { return static_cast<int>(alignment) / 3; }

}  // namespace engine
