#pragma once

#include "engine/net/ThreadGroup.hpp"
#include "game/net/discovery/DNSLookup.hpp"
#include "game/net/discovery/Gateway.hpp"
#include "game/net/discovery/LoadBalancerConnection.hpp"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Network {

class ConnectionListener;
class NetworkClient;

// Finds the gateways, the servers that the game connects to. One cycle resolves the host name, asks the load balancers
// at its addresses for the list of gateways until one answers, and sorts the list by ping times. `getNextGateway` then
// returns one gateway at a time. The list may instead name a test gateway, whose own load balancer is asked next. Main
// thread only; no function blocks.
class GatewayList {
public:
  using TransportType = LoadBalancerConnection::TransportType;
  enum class Events : std::uint8_t {
    None,
    LoadBalancerDone,
    UpdateRequired,
    FirstPingReceived,
    AllPingsReceived,
    DnsAnswered
  };

  struct Setup {
    std::int16_t networkVersion = 0;
    std::string originalDns;
    std::uint16_t port = 0;     // the game port; the load balancer listens on the next port
    std::string replyKey;       // part of the key that masks the load balancer's replies
    std::string gatewaySuffix;  // the domain of the hosts that may be test gateways, with its leading dot
    std::string applicationVersion;
  };

  // One series of queries to the gateways: either asks for the list in repeated passes, or pings each gateway once.
  struct LoadBalancerRoutineData {
    TransportType transportType{};
    bool isPing = false;
    bool usingAlternativePort = false;
    std::int32_t delayMillis = 0;  // until its next step
    std::int32_t numSent = 0;
    std::int32_t loopNumber = 0;
    bool inPass = false;
    std::vector<GatewayPtr> listGatewaysTried;

    std::int32_t gapAfterGateway() const;
    std::int32_t pauseAfterPass() const;
    // A name for the log, such as "UDP" or "TCP_ping_alt".
    std::string ToString() const;
  };

  // Sets the server's name and the NAT64 prefix in `client`, and reports replies to `listener`.
  GatewayList(Setup setup, NetworkClient& client, ConnectionListener& listener);

  const Setup setup;
  // After ten seconds, also asks at `listAlternateUdpPorts`, for networks that block the usual port.
  bool tryAlternatePorts = true;
  std::vector<std::uint16_t> listAlternateUdpPorts = {123, 443};
  std::vector<Events> listEvents;  // the session reads and clears these

  void Update(std::int32_t elapsedMillis, bool onHold);
  void startDnsLookup(const std::string& host, bool isTestGateway);
  const std::string& getHostDns() const { return testGateway ? testGateway->ip4 : setup.originalDns; }
  std::uint16_t getHostPort() const { return testGateway ? testGateway->port4 : setup.port; }
  // Starts a new cycle. Its queries are sent once a DNS lookup has succeeded.
  void startCheckingLoadBalancer();
  void stopCheckingLoadBalancer();
  void applicationResumed();
  // Takes the list that a load balancer returned for `query`.
  void callback_loadbalancer(std::vector<Gateway> gateways, const LoadBalancerConnection::Query& query);

  // Returns the best gateway that accepts `version`, has room and was not returned before. After the last one it
  // returns null once, and then starts from the first again. `version` 0 stands for any.
  GatewayPtr getNextGateway(std::int16_t version);
  bool gotGatewayWithRightVersion() const;
  void forgetTriedGateways() { listGatewaysTried.clear(); }
  const std::vector<GatewayPtr>& gateways() const { return listGateways; }
  bool isPortAlternateUdp(std::uint16_t port) const;

  // Null outside a cycle.
  const LoadBalancerConnection* connection() const { return loadBalancer ? &*loadBalancer : nullptr; }
  const std::vector<LoadBalancerRoutineData>& runningRoutines() const { return routines; }
  bool isResolving() const { return dnsLookup.has_value(); }
  bool hasResolved() const { return dnsLookupOk; }
  bool hasList() const { return loadBalancerDoneHandled; }

private:
  enum class TestGatewayProgress : std::uint8_t { None, WantToStart, WaitingForDnsReply, WaitingForLoadBalancer, Done };

  struct DnsAnswer {
    std::string ipv4;
    std::vector<std::string> listIpv6;
  };

  void checkDnsLookup(bool onHold);
  void handleDnsLookup(const DNSLookup::Lookup& lookup);
  void checkLoadbalancer(std::int32_t elapsedMillis);
  bool LoadBalancerRoutine(LoadBalancerRoutineData& routine, std::int32_t elapsedMillis);
  void send(LoadBalancerRoutineData& routine, const GatewayPtr& gateway, const std::string& ip, std::uint16_t gamePort);
  void handleListReply(const LoadBalancerConnection::Connection& attempt);
  void findNat64(const std::string& queriedIp6, const std::vector<Gateway>& gateways);
  void addGatewaysFromDnsReply(const DnsAnswer& answer, std::uint16_t port, std::int16_t version);
  bool mayBeTestGateway(const Gateway& gateway) const;
  void startCheckingPings();
  void handlePingReply(const LoadBalancerConnection::Connection& attempt);
  void checkPingSweep(std::int32_t elapsedMillis);
  void postFirstPing();

  NetworkClient& client;
  ConnectionListener& listener;

  std::optional<DNSLookup> dnsLookup;
  std::int64_t dnsLookupLastAttempt = 0;  // ticks
  std::int32_t dnsLookupAttempts = 0;
  bool dnsLookupOk = false;
  DnsAnswer dnsAnswer, dnsAnswerTestGw;

  engine::ThreadGroup threads;  // destroyed after `loadBalancer`, which stops them
  std::optional<LoadBalancerConnection> loadBalancer;
  std::vector<LoadBalancerRoutineData> routines;
  bool loadBalancerHandled = false;  // a list was accepted in this cycle
  bool loadBalancerDone = false;     // the list is final: no test gateway has to be asked
  bool loadBalancerDoneHandled = false;
  bool udpListSeen = false;  // a list has come over UDP since the start or the last resume

  bool pingSweep = false;
  std::int32_t pingsReceived = 0;
  std::int32_t pingSweepElapsedMillis = 0;
  bool firstPingReceivedEventFired = false;

  std::optional<Gateway> testGateway;
  TestGatewayProgress testGatewayProgress = TestGatewayProgress::None;

  std::vector<GatewayPtr> listGateways;
  std::vector<GatewayPtr> listGatewaysTried;
};

}  // namespace Network
