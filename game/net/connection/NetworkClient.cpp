/*
 * Keeps the game connected to a gateway. Each frame it watches the open connection, makes an
 * attempt that has reached `Encrypted` the new connection, and starts further attempts while there
 * is none. The threaded and the asynchronous mode each have their own attempt list and connection;
 * `manualThreading` picks the mode of new attempts, and `established` hides the difference from
 * senders. `tryConnecting` asks for a gateway, chooses the address family by the counters of
 * tries, and leaves the rest to `addConnection`.
 */
#include "game/net/connection/NetworkClient.hpp"

#include "engine/base/Registration.hpp"
#include "engine/net/AsyncSocket.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/net/connection/ServerConnection.hpp"
#include "game/net/connection/ThreadedConnection.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <cstdlib>
#include <functional>

COMPONENT(NetworkClient, engine::Behaviour);

namespace Network {

namespace {

constexpr float secondsBetweenTries = 5;
constexpr std::ptrdiff_t mostAttempts = 3;
// Milliseconds.
constexpr std::int32_t TimeoutConnecting = 4'000, TimeoutHandshake = 10'000, TimeoutEncrypted = 60'000;
constexpr std::int32_t pauseBeforeRestart = 1'000;

NetworkPacketHandler& session() { return *NetworkPacketHandler::instance; }

}  // namespace

NetworkClient::NetworkClient() = default;
NetworkClient::~NetworkClient() = default;

void NetworkClient::onCreate() {
  // A second component destroys itself, so `instance` keeps pointing to the first.
  if (instance) {
    Log::WriteError("multiple instances");
    engine::destroy(&object());
    return;
  }
  instance = this;
}

void NetworkClient::onFrame() {
  // Comes before `pickWinner`, so that an attempt that is ready can replace a connection that has
  // just ended. In the other order it would be closed as surplus.
  checkThreadedConnection();
  pickWinner(listThreadedConnectionAttempts, conThreaded);
  checkConnections();

  if (!checkingNetworkStatus) return;
  timeSinceLastConnectTry += engine::Time::unscaledFrameTime();
  // Running asynchronous attempts hold back a new try. Threaded ones don't; they are limited by
  // their number below.
  if (onHold || established() || !listConnectionAttempts.empty()) return;
  // In the asynchronous mode, the pause is skipped while the gateway's other address is still
  // untried.
  if (timeSinceLastConnectTry <= secondsBetweenTries && (manualThreading || !otherGatewayAddressNotTried)) return;
  timeSinceLastConnectTry = 0;
  if (std::ssize(listThreadedConnectionAttempts) < mostAttempts) tryConnecting();
}

// --- connecting

void NetworkClient::setNewServer(std::string ipv4, std::uint16_t port4, std::string ipv6, std::uint16_t /*port6*/) {
  serverSet = true;
  hostDNS = std::move(ipv4);
  hostDNS6 = std::move(ipv6);
  _hostGamePort = port4;
  forgetTries();
  // A gateway with only an IPv4 address gets an IPv6 address derived from it. If that fails, the
  // text stays empty and IPv6 is left out.
  if (nat64 && !hostDNS.empty() && hostDNS6.empty()) hostDNS6 = nat64->createIPv6_EmbeddedIPv4(hostDNS);
}

void NetworkClient::forgetTries() {
  tried_ipv4 = tried_ipv6 = 0;
  otherGatewayAddressNotTried = false;
}

void NetworkClient::stopCheckingNetwork() { checkingNetworkStatus = serverSet = false; }

bool NetworkClient::tryConnecting() {
  // Attempts that are still running count as success, so repeated calls start nothing new.
  if (!listConnectionAttempts.empty()) return true;
  // No asynchronous attempt is left here, so this ends leftover threaded attempts and any open
  // connection.
  if (!manualThreading) shutdownSocket();
  // Must come before the addresses are read, because it may move on to another gateway.
  if (!ensureGateway()) return false;
  if (!noDNSCheck) {
    Log::WriteError("noDNSCheck == 0 not implemented");
    return false;
  }

  const FeatureOnOffAssetBase& features = *SettingsBase::_instance->featuresAssetBase;
  const bool has4 = !features.disable_ipv4 && !hostDNS.empty(), has6 = !features.disable_ipv6 && !hostDNS6.empty();
  // The family with fewer tries is next, and `tryIPv6First` decides a tie: at 1 to 1 it picks IPv6
  // if set, otherwise IPv4.
  const bool isTurnOf6 = tryIPv6First ? tried_ipv6 <= tried_ipv4 : tried_ipv6 < tried_ipv4;
  // With both flags set, IPv6 first gets a try alone: at 0 to 0 it is its turn, and at 1 to 0 both
  // start together.
  triedTogether = has4 && has6 && tryIPv4andIPv6Simultaneous && !(tryIPv6First && isTurnOf6);
  bool started = false;
  if (triedTogether) {
    started = tryFamily(true);
    if (started) tryFamily(false);
  } else if (has4 || has6) {
    started = tryFamily(has6 && (!has4 || isTurnOf6));
  }
  otherGatewayAddressNotTried = has4 && has6 && !triedTogether && (tried_ipv4 == 0 || tried_ipv6 == 0);
  return started;
}

// Takes the next gateway once both addresses of the current one were tried. Returns false if there is none.
bool NetworkClient::ensureGateway() {
  const FeatureOnOffAssetBase& features = *SettingsBase::_instance->featuresAssetBase;
  // An address is used up if it is missing, disabled or already tried.
  const bool usedUp = (hostDNS6.empty() || tried_ipv6 != 0 || features.disable_ipv6) &&
                      (hostDNS.empty() || tried_ipv4 != 0 || features.disable_ipv4);
  // If the session has no other gateway, the old addresses stay in use, provided that `serverSet`
  // still holds. It is an error only if there are no addresses either.
  if ((!serverSet || usedUp) && !session().setNewServer() && hostDNS.empty() && hostDNS6.empty()) {
    Log::WriteError("no gateway available?");
    return false;
  }
  return serverSet;
}

bool NetworkClient::tryFamily(bool ipv6) {
  // Counted before the attempt, so that an address that can't be parsed is used up too.
  ++(ipv6 ? tried_ipv6 : tried_ipv4);
  return addConnection(ipv6 ? hostDNS6 : hostDNS, _hostGamePort);
}

bool NetworkClient::addConnection(const std::string& address, std::uint16_t port) {
  const auto ip = engine::IpAddress::parse(address);
  if (!ip) {
    Log::WriteError("parse failed '" + address + "'");
    return false;
  }
  // `bind_front` stores a copy of `check`, so the hook stays valid after this call, and later
  // changes to the settings don't affect it.
  const CertificateCheck check{pinnedCertificates, certCheck_AlwaysUseHardcodedBackupCertificates};
  const Connection::Setup setup{.ip = *ip,
      .port = port,
      .listener = &session(),
      .encrypted = encrypted,
      .hostName = hostDNSUnresolvedOverride.empty() ? hostDNSUnresolved : hostDNSUnresolvedOverride,
      .verify = std::bind_front(&CertificateCheck::certValidation_tls1_0, check),
      .connectTimeoutMillis = connectTimeout,
      .handshakeTimeoutMillis = handshakeTimeout,
      .simulateDelayMillis = simulateDelayMillis};
  const auto list = [](auto& attempts, auto attempt) {
    if (attempt) attempts.push_back(attempt);
    return attempt != nullptr;
  };
  if (!manualThreading) {
    if (!ioThread) ioThread = std::make_unique<engine::IoThread>();
    return list(listConnectionAttempts, ServerConnection::start(setup, *ioThread));
  }
  const auto isSame = [&](const auto& other) { return other->setup.ip == *ip && other->setup.port == port; };
  // At the limit this returns true without a new attempt, because enough are already running for
  // this address.
  return std::ranges::count_if(listThreadedConnectionAttempts, isSame) >= mostAttempts ||
         list(listThreadedConnectionAttempts, ThreadedConnection::start(setup, threads));
}

// --- watching

template <class Mode>
void NetworkClient::pickWinner(std::vector<std::shared_ptr<Mode>>& attempts, std::shared_ptr<Mode>& winner) {
  // Returning true removes the attempt from the list. The winner lives on in `winner`.
  std::erase_if(attempts, [&](const std::shared_ptr<Mode>& attempt) {
    // Only attempts of a mode with `startsAgain` can wait for a restart. They must stay listed
    // although they were closed, or `checkConnection` couldn't start them again.
    if constexpr (requires { attempt->startsAgain; })
      if (attempt->startsAgain) return false;
    if (attempt->getState() != State::Encrypted) return attempt->hasEnded();
    // If two attempts are ready in the same frame, the first in the list wins; `established` is
    // then set and the second is closed.
    if (established()) {
      attempt->close();
    } else {
      winner = attempt;
      connected = true;
      session().addMessage(MessageType::Encrypted, attempt->ticksStart);
    }
    return true;
  });
}

template <class Mode> void NetworkClient::drop(std::shared_ptr<Mode>& connection) {
  // The member is cleared before the close, so `established` no longer returns this connection.
  std::exchange(connection, nullptr)->close();
  connected = false;
  if (NetworkPacketHandler::instance) session().addMessage(MessageType::Disconnected, 0);
}

void NetworkClient::checkThreadedConnection() {
  if (!conThreaded) return;
  if (conThreaded->hasEnded()) return drop(conThreaded);
  float &sincePing = conThreaded->timeSinceLastPingAttempt, &silence = conThreaded->timeSinceLastAlive;
  if (conThreaded->takeSignOfLife()) silence = 0;
  sincePing += engine::Time::unscaledFrameTime();
  silence += engine::Time::unscaledFrameTime();
  // The counters are in seconds, the limits in milliseconds. In a frame that sends a ping, the
  // silence is not tested until the next frame.
  if (sincePing * 1000 >= static_cast<float>(timeUntilPing)) {
    sincePing = 0;
    session().sendPing(0, nullptr, true);
  } else if (silence * 1000 >= TimeoutEncrypted) {
    drop(conThreaded);
  }
}

// Handles the connection and the attempts of the asynchronous mode.
void NetworkClient::checkConnections() {
  checkAsyncConnection();
  for (std::shared_ptr<ServerConnection>& attempt : listConnectionAttempts) checkConnection(attempt);
  pickWinner(listConnectionAttempts, con);
}

void NetworkClient::checkAsyncConnection() {
  if (!con) return;
  if (con->hasEnded() || con->millisInState() >= TimeoutEncrypted) return drop(con);
  // `abs` makes a large negative difference, as after a clock that jumped back, lead to a ping
  // too.
  if (std::abs(std::int64_t{Tools::timeSince(con->ticksLastPing)}) < timeUntilPing) return;
  con->ticksLastPing = Tools::getTicks();
  session().sendPing(0, nullptr, true);
}

void NetworkClient::checkConnection(std::shared_ptr<ServerConnection>& attempt) {
  const State state = attempt->getState();
  const std::int64_t millis = attempt->millisInState();
  // Attempts that were started together get half the time, 2'000 instead of 4'000 milliseconds.
  if (state == State::Connecting && millis >= TimeoutConnecting / (triedTogether ? 2 : 1)) {
    attempt->close();
  } else if (state == State::Handshake && millis >= TimeoutHandshake) {
    attempt->close();
    // Without an open connection, the closed attempt stays listed and the branch below restarts it
    // after the pause.
    attempt->startsAgain = !con;
  } else if (attempt->startsAgain && millis >= pauseBeforeRestart) {
    // Cleared first, so that `pickWinner` can remove the ended attempt if no restart follows.
    attempt->startsAgain = false;
    if (con || onHold) return;
    // Replaces the entry in place, because the caller is looping over the list. The restart
    // doesn't count as another try of the address.
    if (const auto again = ServerConnection::start(attempt->setup, *ioThread)) attempt = again;
  }
}

// --- connected

Connection* NetworkClient::established() const { return con ? static_cast<Connection*>(con.get()) : conThreaded.get(); }

bool NetworkClient::sendData(std::span<const std::uint8_t> bytes) {
  if (established()) return established()->sendData(bytes);
  Log::WriteError("no connection open. Cannot send data");
  return false;
}

std::string NetworkClient::getConnectedServerIp() const { return established() ? established()->setup.ip.text() : ""; }

std::int32_t NetworkClient::numWritesOngoing() const { return con ? con->numWritesOngoing() : 0; }

void NetworkClient::shutdownSocket() {
  for (const auto& attempt : std::exchange(listThreadedConnectionAttempts, {})) attempt->close();
  for (const auto& attempt : std::exchange(listConnectionAttempts, {})) attempt->close();
  if (conThreaded) drop(conThreaded);
  if (con) drop(con);
}

void NetworkClient::endThreads() {
  // Closing comes first, because `join` would otherwise wait for connections that are still open.
  shutdownSocket();
  threads.join();
  ioThread = nullptr;
}

}  // namespace Network
