#pragma once

#include "engine/base/Enum.hpp"

// The leagues.
ENUM(VictoryRoadTier, std::int32_t, Newbie, Iron, Bronze, Silver, Gold, COUNT)
