#pragma once

#include "engine/base/Enum.hpp"

// The lanes, counted from the middle one.
// clang-format off
ENUM(LANE, std::int8_t,
     Left_5 = -5, Left_4, Left_3, Left_2, Left, Middle, Right, Right_2, Right_3, Right_4, Right_5)

// The heights of lane objects and runners. `B3` lies below the ground.
ENUM(LAYER, std::uint8_t, Bottom, H1, H2, H3, H4, H5, H6, H7, H8, H9, H10, H11, H12, B3)
// clang-format on
