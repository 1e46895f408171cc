#pragma once

#include "engine/base/Enum.hpp"
#include "engine/net/WakeFlag.hpp"
#include "game/net/discovery/Gateway.hpp"
#include "game/net/discovery/LoadBalancerProtocol.hpp"

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class ThreadGroup;
}

namespace Network {

// The questions of one discovery cycle that are on their way to load balancers. Each has a thread that sends it and
// waits for the reply, and does nothing else: what a reply means is worked out on the main thread.
class LoadBalancerConnection {
public:
  ENUM_IN_CLASS(TransportType, std::int32_t, UDP, TCP, MAX)

  struct Query {
    TransportType transportType{};
    std::string ip;
    std::uint16_t port = 0;
    bool isAltPort = false;
    bool isTestGateway = false;
    GatewayPtr pingGateway;  // none asks for the list
    LoadBalancerProtocol::Request request;
  };

  struct Connection : Query {
    std::int32_t id = 0;  // currentId when it was sent
    bool losesRequest = false, losesReply = false;
    engine::WakeFlag stop;

    // The rest is there once the thread has ended.
    std::atomic<bool> threadAlive = true;
    std::vector<std::uint8_t> reply;
    std::int64_t ticksRoundTrip = 0;

    // What counts for the ranking: an alternate port is a last resort.
    std::int64_t pingTicks() const;
  };
  using ConnectionPtr = std::shared_ptr<Connection>;

  explicit LoadBalancerConnection(engine::ThreadGroup& threads_) : threads(threads_) {}
  // Stops the attempts without waiting for them.
  ~LoadBalancerConnection();
  LoadBalancerConnection(const LoadBalancerConnection&) = delete;

  void beginSend(Query query);
  // Takes out the attempts that have ended, and gives those that have a reply.
  std::vector<ConnectionPtr> Update();
  const std::vector<ConnectionPtr>& waiting() const { return listWaiting; }

  std::int32_t currentId = 0;         // counting it up makes all earlier attempts stale
  std::int64_t ticksLastReceive = 0;  // of a list that could be read
  bool receivedSomething() const { return ticksLastReceive != 0; }

private:
  engine::ThreadGroup& threads;
  std::vector<ConnectionPtr> listWaiting;
};

}  // namespace Network
