#pragma once

#include "engine/base/Enum.hpp"

// How far a block or the side route of a junction has come in its life.
// clang-format off
ENUM(ObjectStatus, std::uint8_t,
     None, Ready, Loading, Loaded, Active, Inactive, ToBePooled, Pooled, ToBeDestoyed, Destroyed)
// clang-format on
