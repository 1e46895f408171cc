#pragma once

#include "engine/base/Fields.hpp"

#include <cstdint>
#include <string>

// The address of the server, and the values on which the game and the server must agree.
struct NetworkSettings {
  // If `host` is empty or `port` is 0, the value of the NetworkClient in the scene is used.
  std::string host;
  std::uint16_t port = 0;
  std::int64_t projectId = 0;
  std::string puzzlePrefix;   // start of the text that is hashed for the puzzle of a registration
  std::string replyKey;       // key with which the load balancers mask their lists
  std::string gatewaySuffix;  // such as ".example.com": the end of the host names that a list may contain
  std::string certificates;   // pinned certificates, as PEM text

  FIELDS(host, port, projectId, puzzlePrefix, replyKey, gatewaySuffix, certificates)
};
