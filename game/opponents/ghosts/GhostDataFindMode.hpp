#pragma once

#include "engine/base/Enum.hpp"

// How recorded runs are chosen for a race.
ENUM(GhostDataFindMode, std::int32_t, None, Random, Linear, MAX)
