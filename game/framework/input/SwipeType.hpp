#pragma once

#include "engine/base/Enum.hpp"

namespace Enums {

// What a gesture was taken for.
ENUM(SWIPETYPE, std::uint8_t, None, Left, Right, Up, Down, Hold)

}  // namespace Enums

using Enums::SWIPETYPE;
