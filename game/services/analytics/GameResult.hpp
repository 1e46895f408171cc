#pragma once

#include "engine/base/Enum.hpp"

// How a run ended.
ENUM(GameResult, std::uint8_t, death, mission_complete, give_up, multiplayer_win)
