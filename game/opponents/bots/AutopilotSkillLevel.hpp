#pragma once

#include "engine/base/Enum.hpp"

// Determines how often a bot in scan mode takes a random action.
ENUM(AutopilotSkillLevel, std::uint8_t, Low, Medium, High, Max, OnlyRandom)
