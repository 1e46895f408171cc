#pragma once

#include "engine/base/Enum.hpp"

// The stage that a block or the side route of a junction has reached.
// clang-format off
ENUM(ObjectStatus, std::uint8_t,
     None, Ready, Loading, Loaded, Active, Inactive, ToBePooled, Pooled, ToBeDestoyed, Destroyed)
// clang-format on
