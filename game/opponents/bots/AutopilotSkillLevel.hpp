#pragma once

#include "engine/base/Enum.hpp"

// How often a driver in scan mode does something at random.
ENUM(AutopilotSkillLevel, std::uint8_t, Low, Medium, High, Max, OnlyRandom)
