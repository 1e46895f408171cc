#pragma once

#include "engine/base/Enum.hpp"

// clang-format off
// The ways in which a runner is knocked down. Recorded runs store the numbers.
ENUM(CollisionAnimType, std::uint8_t,
     Default, Fly_Back, Squish_Side, Squish_Down, Col_Front1, Side_Spin_L, Side_Spin_R, Side_Spin_Moving, Col_Front2,
     Drop_Down_Death, Col_Boost_Basic)
// clang-format on
