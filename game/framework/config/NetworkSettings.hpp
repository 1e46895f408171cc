#pragma once

#include "engine/base/Fields.hpp"

#include <cstdint>
#include <string>

// Where the server is, and what the game and the server must agree on.
struct NetworkSettings {
  // Empty and 0 leave those of the NetworkClient in the scene.
  std::string host;
  std::uint16_t port = 0;
  std::int64_t projectId = 0;
  std::string puzzlePrefix;   // of the text that the puzzle of a registration hashes
  std::string replyKey;       // that the load balancers mask their lists with
  std::string gatewaySuffix;  // ".example.com": the hosts that a list may name
  std::string certificates;   // the pinned ones, as PEM text

  FIELDS(host, port, projectId, puzzlePrefix, replyKey, gatewaySuffix, certificates)
};
