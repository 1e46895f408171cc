/*
 * Holds a player's team id and lists it in `FIELDS`.
 */
#pragma once

#include "engine/base/Fields.hpp"

#include <cstdint>

namespace Quennet::NetPlay {

struct PlayerData {
  std::int8_t teamId = 0;
  FIELDS(teamId)
};

}  // namespace Quennet::NetPlay
