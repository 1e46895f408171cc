/*
 * Defines a one-byte enumeration with one mode, Default, before COUNT.
 */
#pragma once

#include "engine/base/Enum.hpp"

ENUM(GameMode, std::uint8_t, Default, COUNT)
