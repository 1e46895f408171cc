#pragma once

#include "engine/base/Enum.hpp"

// What a runner can get better at.
ENUM(StatType, std::int32_t, NONE, run, climb, wallrun)
