/*
 * Runs each query on a thread of its own and lets the caller poll for the result. `beginSend`
 * settles the simulated loss, starts the thread and lists the query; the thread connects, sends
 * and waits for a reply. Both sides share one Connection: the thread fills in the reply and the
 * round trip, then clears `threadAlive`, and `Update` reads them only after that. A query that
 * fails or times out is dropped from the list without being returned.
 */
#include "game/net/discovery/LoadBalancerConnection.hpp"

#include "engine/base/Random.hpp"
#include "engine/net/Socket.hpp"
#include "engine/net/ThreadGroup.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"

#include <algorithm>
#include <chrono>
#include <optional>
#include <system_error>

namespace Network {

namespace {

using Attempt = LoadBalancerConnection::Connection;
using Transport = LoadBalancerConnection::TransportType;

constexpr int connectMillis = 5000, timeoutMillis = 2500, millisAfterFailure = 500;

// Runs before the query's thread starts. The remainder lies in 0 to 99, so 0 percent loses
// nothing, 100 loses everything, and 30 loses the draws 0 to 29. Request and reply are drawn
// separately.
void drawSimulatedLoss(Attempt& attempt) {
  const auto& loss = SettingsBase::_instance->featuresAssetBase->loadBalancerSettings;
  const bool isUdp = attempt.transportType == Transport::UDP;
  const auto sendPacketLossPercentage = isUdp ? loss.udpSendPacketLossPercentage : loss.tcpSendPacketLossPercentage;
  const auto receivePacketLossPercentage =
      isUdp ? loss.udpReceivePacketLossPercentage : loss.tcpReceivePacketLossPercentage;
  std::uint32_t randomInt = 0;
  engine::secureRandom(&randomInt, sizeof randomInt);
  attempt.losesRequest = randomInt % 100 < sendPacketLossPercentage;
  attempt.losesReply = randomInt % 100 < receivePacketLossPercentage;
}

// Returns false if the request could not be sent.
bool exchange(Attempt& attempt, engine::Socket& socket) {
  using Clock = std::chrono::steady_clock;
  if (!socket.connect(connectMillis, attempt.stop)) return false;
  // Taken after connecting, so that a TCP handshake does not count towards the round trip.
  const Clock::time_point start = Clock::now();
  if (!attempt.losesRequest && !socket.send(attempt.request.sendBytes, timeoutMillis, attempt.stop)) return false;
  std::uint8_t buffer[LoadBalancerProtocol::longestReply];
  // No answer counts as 0 bytes and leaves `reply` empty. The result is still true, which spares
  // the query the pause after a failure. A request lost by simulation also waits here.
  const std::size_t count = socket.receive(buffer, timeoutMillis, attempt.stop).value_or(0);
  attempt.ticksRoundTrip = std::chrono::nanoseconds(Clock::now() - start).count() / 100;
  if (!attempt.losesReply) attempt.reply.assign(buffer, buffer + count);
  return true;
}

bool ask(Attempt& attempt) {
  using Kind = engine::Socket::Kind;
  const auto address = engine::IpAddress::parse(attempt.ip);
  if (!address) return false;
  // Declared outside the `try` so that the handler can tell a socket that was never created, which
  // is logged, from a later error, which is not.
  std::optional<engine::Socket> socket;
  try {
    socket.emplace(attempt.transportType == Transport::UDP ? Kind::Udp : Kind::Tcp, *address, attempt.port);
    return exchange(attempt, *socket);
  } catch (const std::system_error& error) {
    if (!socket)
      Log::WriteError("LoadBalancer create socket exception transportType " + engine::nameOf(attempt.transportType) +
                      " addressFamily " + (address->isV6() ? "IPv6" : "IPv4") + " ip " + attempt.ip + " port " +
                      std::to_string(attempt.port) + " " + error.what());
    return false;
  }
}

}  // namespace

std::int64_t LoadBalancerConnection::Connection::pingTicks() const {
  const std::int64_t ticks = std::clamp<std::int64_t>(ticksRoundTrip, 1, Gateway::notPinged);
  if (!isAltPort) return ticks;
  // The penalty is half of `notPinged`. A sum that reaches `notPinged` becomes 10,000 ticks (1 ms)
  // less, so an answer on an alternate port stays below that mark.
  const std::int64_t penalized = ticks + Gateway::notPinged / 2;
  return penalized < Gateway::notPinged ? penalized : Gateway::notPinged - 10'000;
}

LoadBalancerConnection::~LoadBalancerConnection() {
  // Each thread holds its own reference to its Connection, so the flag outlives this list.
  for (const ConnectionPtr& attempt : listWaiting) attempt->stop.set();
}

void LoadBalancerConnection::beginSend(Query query) {
  ConnectionPtr attempt;
  try {
    attempt.reset(new Connection{std::move(query), currentId});
    drawSimulatedLoss(*attempt);
    threads.start([attempt] {
      if (!ask(*attempt)) attempt->stop.wait(millisAfterFailure);
      // Must stay the last write: once `Update` sees false, it reads the reply without a lock.
      attempt->threadAlive = false;
    });
    // Skipped if the thread could not start, since such an entry would never end.
    listWaiting.push_back(attempt);
  } catch (const std::system_error& error) {
    Log::WriteError(std::string("LoadBalancer thread create failed at pos ") + (attempt ? "2 " : "0 ") + error.what() +
                    " threadsCount " + std::to_string(engine::ThreadGroup::countInProcess()));
  } catch (const std::exception& error) {
    Log::WriteError(std::string("LoadBalancer start failed ") + error.what() + "\n" + engine::currentExceptionStack());
  }
}

std::vector<LoadBalancerConnection::ConnectionPtr> LoadBalancerConnection::Update() {
  std::vector<ConnectionPtr> answered;
  std::erase_if(listWaiting, [&](const ConnectionPtr& attempt) {
    if (attempt->threadAlive) return false;
    // Ids are not compared here, so replies to stale queries are returned too.
    if (!attempt->reply.empty()) answered.push_back(attempt);
    return true;
  });
  return answered;
}

}  // namespace Network
