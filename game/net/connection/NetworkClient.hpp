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

// Owns the connection to the server. Tries the addresses of one gateway after another, keeps the first attempt that
// succeeds, pings the server, and drops the connection when the server falls silent. Sits on the same object as the
// session. Main thread only.
class NetworkClient : public engine::Behaviour {
public:
  using State = Connection::State;

  static inline engine::Ref<NetworkClient> instance;
  // The version of this layer. PacketHandler quits the game at its start if it expects another one.
  static inline std::int16_t GeneralAssets_NetworkClientChanges_2 = 2;

  NetworkClient();
  ~NetworkClient() override;

  // --- set in the scene

  std::string hostDNS;  // the host name of the gateways; `setNewServer` replaces it with an IPv4 address
  std::uint16_t hostGamePort = 9051;
  std::uint16_t hostGamePort6 = 9053;  // not used: IPv6 connects to the same port as IPv4
  bool encrypted = true;
  bool manualThreading = true;  // true: ThreadedConnection; false: ServerConnection
  bool noDNSCheck = true;       // must be true; false is not implemented, and nothing is tried
  bool tryIPv6First = false;
  bool tryIPv4andIPv6Simultaneous = false;
  bool certCheck_AlwaysUseHardcodedBackupCertificates = false;
  // These are in milliseconds.
  std::int32_t timeUntilPing = 25'000;
  std::int32_t connectTimeout = 30'000;   // used only by ThreadedConnection
  std::int32_t handshakeTimeout = 5'000;  // the same; each failed handshake in a row adds 1000, at most 5000
  std::int32_t simulateDelayMillis = 0;

  // --- who the server is

  std::vector<engine::Certificate> pinnedCertificates;
  std::string hostDNSUnresolved;          // the host name that the server's certificate must bear
  std::string hostDNSUnresolvedOverride;  // the name of a test gateway; replaces `hostDNSUnresolved` unless empty
  std::optional<Nat64> nat64;             // derives the IPv6 address of a gateway that has only an IPv4 address

  // --- connecting

  bool checkingNetworkStatus = false;  // whether new attempts are started
  bool onHold = false;                 // true: no new attempt starts; nothing resets it
  float timeSinceLastConnectTry = 0;   // seconds since the last attempt; above 5 the next one starts
  bool connected = false;

  void setNewServer(std::string ipv4, std::uint16_t port4, std::string ipv6, std::uint16_t port6);
  // Marks both addresses of the gateway as not tried.
  void forgetTries();
  // Returns true if an attempt was started or if one of the asynchronous mode is still running.
  bool tryConnecting();
  bool hasAttempts() const { return !listThreadedConnectionAttempts.empty() || !listConnectionAttempts.empty(); }
  void stopCheckingNetwork();
  // Closes the connection and all attempts. Data already passed to `sendData` is still sent.
  void shutdownSocket();
  // Does the same as `shutdownSocket`, then waits until all network threads have ended.
  void endThreads();

  // --- connected

  bool sendData(std::span<const std::uint8_t> bytes);
  std::string getConnectedServerIp() const;  // empty without a connection
  // The number of pending writes in the asynchronous mode; 0 in the threaded mode.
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
