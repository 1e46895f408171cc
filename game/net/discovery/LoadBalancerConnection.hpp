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

// The pending queries of one discovery cycle. Each query has a thread that only sends it and waits for the reply; the
// main thread reads the replies.
class LoadBalancerConnection {
public:
  ENUM_IN_CLASS(TransportType, std::int32_t, UDP, TCP, MAX)

  struct Query {
    TransportType transportType{};
    std::string ip;
    std::uint16_t port = 0;
    bool isAltPort = false;
    bool isTestGateway = false;
    GatewayPtr pingGateway;  // null: asks for the list of gateways
    LoadBalancerProtocol::Request request;
  };

  struct Connection : Query {
    std::int32_t id = 0;  // `currentId` when the query was sent
    bool losesRequest = false, losesReply = false;
    engine::WakeFlag stop;

    // The members below are valid once `threadAlive` is false.
    std::atomic<bool> threadAlive = true;
    std::vector<std::uint8_t> reply;
    std::int64_t ticksRoundTrip = 0;

    // The round trip that counts for the ranking, in ticks. An alternate port is a last resort, and adds a penalty.
    std::int64_t pingTicks() const;
  };
  using ConnectionPtr = std::shared_ptr<Connection>;

  explicit LoadBalancerConnection(engine::ThreadGroup& threads_) : threads(threads_) {}
  // Stops the attempts without waiting for them.
  ~LoadBalancerConnection();
  LoadBalancerConnection(const LoadBalancerConnection&) = delete;

  void beginSend(Query query);
  // Removes the queries that have ended, and returns those that have a reply.
  std::vector<ConnectionPtr> Update();
  const std::vector<ConnectionPtr>& waiting() const { return listWaiting; }

  std::int32_t currentId = 0;         // increase this to make all earlier queries stale
  std::int64_t ticksLastReceive = 0;  // when the last readable list came; 0 if none has
  bool receivedSomething() const { return ticksLastReceive != 0; }

private:
  engine::ThreadGroup& threads;
  std::vector<ConnectionPtr> listWaiting;
};

}  // namespace Network
