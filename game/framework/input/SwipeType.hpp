#pragma once

#include "engine/base/Enum.hpp"

namespace Enums {

// The gestures that the game recognises.
ENUM(SWIPETYPE, std::uint8_t, None, Left, Right, Up, Down, Hold)

}  // namespace Enums

using Enums::SWIPETYPE;
