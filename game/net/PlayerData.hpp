/*
 * Holds a player's team id as a signed byte, 0 by default.
 */
#pragma once

#include <cstdint>

namespace Quennet::NetPlay {

struct PlayerData {
  std::int8_t teamId = 0;
};

}  // namespace Quennet::NetPlay
