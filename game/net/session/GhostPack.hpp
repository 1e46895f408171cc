#pragma once

#include "game/net/packets/PacketSharedData.hpp"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace Quennet::Database {
struct GhostData;
}

// Other players' runs of one race, as the server has sent them.
struct GhostPack {
  // The game stores this many runs of a pack, and none for a race that has as many already. It asks for 250 at most.
  static constexpr std::int32_t mostRuns = 1000;

  Network::LocationIdRaceId race;
  std::int64_t timestamp = 0;                                       // the next request asks for what is newer
  std::vector<std::shared_ptr<Quennet::Database::GhostData>> runs;  // one with the id 0 gets one when it is stored

  // Runs that cannot be played or belong elsewhere are left out, and so are all behind the first `mostRuns`. None, with
  // an error, when the pack itself is damaged. Any thread.
  static std::optional<GhostPack> ParseGhostsFromSharedDataPacket(const PacketSharedData& packet);
};
