#pragma once

#include "engine/scene/Behaviour.hpp"

#include <atomic>
#include <cstdint>
#include <memory>

namespace Network {

// One connection to a server.
struct ServerConnection {
  std::atomic<std::int32_t> _writesOngoing = 0;  // kept by the threads of the network
};

// Owns the connection to the server.
class NetworkClient : public engine::Behaviour {
public:
  static inline engine::Ref<NetworkClient> instance;

  bool onHold = false;                // no new attempt starts
  float timeSinceLastConnectTry = 0;  // seconds; above 5 the next attempt starts
  std::shared_ptr<ServerConnection> con;

  void onCreate() override { instance = this; }
};

}  // namespace Network

using Network::NetworkClient;
