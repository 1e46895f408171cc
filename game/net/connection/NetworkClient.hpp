#pragma once

#include "engine/net/ThreadGroup.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/net/connection/CertificateCheck.hpp"
#include "game/net/connection/Connection.hpp"
#include "game/net/connection/Nat64.hpp"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {
class IoThread;
}

namespace Network {

class ServerConnection;
class ThreadedConnection;

// Owns the connection to the server: it tries the addresses of one gateway after another, keeps the first attempt that
// gets through, pings it and drops it when it falls silent. It shares its object with the session. Main thread only.
class NetworkClient : public engine::Behaviour {
public:
  using State = Connection::State;

  static inline engine::Ref<NetworkClient> instance;
  // Counts the changes of this layer that a game's session must follow; one that expects another number quits.
  static inline std::int16_t GeneralAssets_NetworkClientChanges_2 = 2;

  NetworkClient();
  ~NetworkClient() override;

  // --- set in the scene

  std::string hostDNS;  // the gateways' host, until setNewServer puts an IPv4 address here
  std::uint16_t hostGamePort = 9051;
  std::uint16_t hostGamePort6 = 9053;  // not used: both families connect to the first
  bool encrypted = true;
  bool manualThreading = true;  // ThreadedConnection, else ServerConnection
  bool noDNSCheck = true;       // off, nothing is tried
  bool tryIPv6First = false;
  bool tryIPv4andIPv6Simultaneous = false;
  bool certCheck_AlwaysUseHardcodedBackupCertificates = false;
  // Milliseconds.
  std::int32_t timeUntilPing = 25'000;
  std::int32_t connectTimeout = 30'000;   // the threaded mode's limits
  std::int32_t handshakeTimeout = 5'000;  // grows with every failure
  std::int32_t simulateDelayMillis = 0;

  // --- who the server is

  std::vector<engine::Certificate> pinnedCertificates;
  std::string hostDNSUnresolved;          // the name that its certificate must bear
  std::string hostDNSUnresolvedOverride;  // that of a test gateway
  std::optional<Nat64> nat64;             // gives an IPv6 address to a gateway that has none

  // --- connecting

  bool checkingNetworkStatus = false;  // it keeps trying
  bool onHold = false;                 // no new attempt starts, ever
  float timeSinceLastConnectTry = 0;   // seconds; above 5 the next attempt starts
  bool connected = false;

  void setNewServer(std::string ipv4, std::uint16_t port4, std::string ipv6, std::uint16_t port6);
  // Both addresses of the gateway are worth a try again.
  void forgetTries();
  // True when an attempt was started or, in the asynchronous mode, is running.
  bool tryConnecting();
  bool hasAttempts() const { return !listThreadedConnectionAttempts.empty() || !listConnectionAttempts.empty(); }
  void stopCheckingNetwork();
  // Closes the connection and all attempts. What was sent still leaves.
  void shutdownSocket();
  // The same, and waits until no thread can call the session any more.
  void endThreads();

  // --- connected

  bool sendData(std::span<const std::uint8_t> bytes);
  std::string getConnectedServerIp() const;  // empty without a connection
  // Of the asynchronous mode.
  std::int32_t numWritesOngoing() const;

  void onCreate() override;
  void onFrame() override;
  void onDestroy() override { endThreads(); }

  FIELDS(hostDNS,
      hostGamePort,
      hostGamePort6,
      encrypted,
      manualThreading,
      noDNSCheck,
      tryIPv6First,
      tryIPv4andIPv6Simultaneous,
      certCheck_AlwaysUseHardcodedBackupCertificates,
      timeUntilPing,
      connectTimeout,
      handshakeTimeout,
      simulateDelayMillis)

private:
  Connection* established() const;
  bool ensureGateway();
  bool tryFamily(bool ipv6);
  bool addConnection(const std::string& address, std::uint16_t port);
  void checkThreadedConnection();
  void checkConnections();
  void checkAsyncConnection();
  void checkConnection(std::shared_ptr<ServerConnection>& attempt);
  template <class Mode> void pickWinner(std::vector<std::shared_ptr<Mode>>& attempts, std::shared_ptr<Mode>& winner);
  template <class Mode> void drop(std::shared_ptr<Mode>& connection);

  bool serverSet = false;
  std::string hostDNS6;
  std::uint16_t _hostGamePort = 0;
  std::int32_t tried_ipv4 = 0, tried_ipv6 = 0;
  bool otherGatewayAddressNotTried = false;
  bool triedTogether = false;

  std::vector<std::shared_ptr<ThreadedConnection>> listThreadedConnectionAttempts;
  std::shared_ptr<ThreadedConnection> conThreaded;
  engine::ThreadGroup threads;

  std::vector<std::shared_ptr<ServerConnection>> listConnectionAttempts;
  std::shared_ptr<ServerConnection> con;
  std::unique_ptr<engine::IoThread> ioThread;
};

}  // namespace Network

using Network::NetworkClient;
