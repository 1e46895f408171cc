#pragma once

#include "engine/base/Enum.hpp"

// The method by which recorded runs are chosen for a race.
ENUM(GhostDataFindMode, std::int32_t, None, Random, Linear, MAX)
