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

// Finds the servers. A cycle resolves the host, asks the load balancers at its addresses for the list of gateways until
// one answers, and ranks the list by pings; then the gateways are handed out one at a time. A list may instead name a
// test gateway, whose own load balancer is asked next. Main thread only, and nothing here waits.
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
    std::uint16_t port = 0;     // of the game; its load balancer has the next one
    std::string replyKey;       // that the load balancers mask their lists with
    std::string gatewaySuffix;  // of the hosts that may be test gateways, with its first dot
    std::string applicationVersion;
  };

  // Asks one gateway after another: for the list, pass after pass, or once for a ping.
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
    // "UDP", "TCP_ping_alt"
    std::string ToString() const;
  };

  // The client learns the server's name and the network's NAT64 form, the listener hears of replies.
  GatewayList(Setup setup, NetworkClient& client, ConnectionListener& listener);

  const Setup setup;
  bool tryAlternatePorts = true;  // after ten seconds, for networks that block ours
  std::vector<std::uint16_t> listAlternateUdpPorts = {123, 443};
  std::vector<Events> listEvents;  // for the session to take

  void Update(std::int32_t elapsedMillis, bool onHold);
  void startDnsLookup(const std::string& host, bool isTestGateway);
  const std::string& getHostDns() const { return testGateway ? testGateway->ip4 : setup.originalDns; }
  std::uint16_t getHostPort() const { return testGateway ? testGateway->port4 : setup.port; }
  // A new cycle; its queries leave once a look-up has succeeded.
  void startCheckingLoadBalancer();
  void stopCheckingLoadBalancer();
  void applicationResumed();
  // What a load balancer has answered to this query.
  void callback_loadbalancer(std::vector<Gateway> gateways, const LoadBalancerConnection::Query& query);

  // The best one that serves this version, has room and was not handed out before. None, once, when all were.
  GatewayPtr getNextGateway(std::int16_t version);
  bool gotGatewayWithRightVersion() const;
  void forgetTriedGateways() { listGatewaysTried.clear(); }
  const std::vector<GatewayPtr>& gateways() const { return listGateways; }
  bool isPortAlternateUdp(std::uint16_t port) const;

  // None outside a cycle.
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

  engine::ThreadGroup threads;  // ends after the connection, which stops them
  std::optional<LoadBalancerConnection> loadBalancer;
  std::vector<LoadBalancerRoutineData> routines;
  bool loadBalancerHandled = false;  // a list was merged in this cycle
  bool loadBalancerDone = false;     // and no test gateway is to follow
  bool loadBalancerDoneHandled = false;
  bool udpListSeen = false;  // since the start or the last resume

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
