#pragma once

#include "game/net/packets/PacketSharedData.hpp"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace Quennet::Database {
struct GhostData;
}

// Recorded runs of other players in one race, as the server sent them.
struct GhostPack {
  // The game stores at most this many runs of a pack, and none if the race has as many. It requests at most 250.
  static constexpr std::int32_t mostRuns = 1000;

  Network::LocationIdRaceId race;
  std::int64_t timestamp = 0;  // the next request asks for runs newer than this
  // A run with the id 0 gets a new id when it is stored.
  std::vector<std::shared_ptr<Quennet::Database::GhostData>> runs;

  // Skips runs that cannot be played or belong to another race, and all runs after the first `mostRuns`. Returns
  // nullopt and logs an error if the pack itself is damaged. Callable from any thread.
  static std::optional<GhostPack> ParseGhostsFromSharedDataPacket(const PacketSharedData& packet);
};
