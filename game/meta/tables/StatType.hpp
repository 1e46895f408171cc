#pragma once

#include "engine/base/Enum.hpp"

// The abilities of a runner that can be improved.
ENUM(StatType, std::int32_t, NONE, run, climb, wallrun)
