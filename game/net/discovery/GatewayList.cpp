/*
 * Finds the gateways that the game may connect to and sorts them by ping.
 * `startCheckingLoadBalancer` begins a cycle and `Update` moves it on: the addresses from DNS are
 * asked for a list of gateways, the first usable list replaces them, and a ping sweep then ranks
 * it. If the list names a test gateway, the lookup and the request are repeated for that host
 * before the sweep. Raising `loadBalancer->currentId` separates these steps, because replies to
 * requests with an older id are ignored. Results go out through `listEvents`, the fields of
 * `client` and `getNextGateway`.
 */
#include "game/net/discovery/GatewayList.hpp"

#include "game/framework/core/Log.hpp"
#include "game/net/connection/ConnectionListener.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace Network {

namespace {

constexpr std::uint16_t alternateGamePort = 443;

// Returns the first wanted gateway that is not in `tried` and records it there. When none is left,
// it returns null once and clears `tried`, so the next call starts over at the front. Pointers are
// compared, not contents: after a new list arrives, all its gateways count as not tried.
template <class Wanted>
GatewayPtr takeNext(const std::vector<GatewayPtr>& gateways, std::vector<GatewayPtr>& tried, Wanted wanted) {
  for (const GatewayPtr& gateway : gateways)
    if (wanted(*gateway) && std::ranges::count(tried, gateway) == 0) return tried.emplace_back(gateway);
  tried.clear();
  return nullptr;
}

GatewayPtr makeGateway(std::string ip4, std::string ip6, std::uint16_t port, std::int16_t version, float usage) {
  return std::make_shared<Gateway>(Gateway{std::move(ip4), std::move(ip6), port, port, version, version, usage});
}

MessageType replyMessage(const LoadBalancerConnection::Query& query) {
  return query.transportType == LoadBalancerConnection::TransportType::UDP ? MessageType::UdpReply
                                                                           : MessageType::TcpReply;
}

}  // namespace

GatewayList::GatewayList(Setup setup_, NetworkClient& client_, ConnectionListener& listener_)
    : setup(std::move(setup_)),
      client(client_),
      listener(listener_) {}

void GatewayList::Update(std::int32_t elapsedMillis, bool onHold) {
  if (testGatewayProgress == TestGatewayProgress::WantToStart && !onHold) {
    // Outdates the requests to the main host, so that a late reply to them is ignored.
    if (loadBalancer) ++loadBalancer->currentId;
    testGatewayProgress = TestGatewayProgress::WaitingForDnsReply;
    startDnsLookup(testGateway->ip4, true);
  }
  if (dnsLookup) checkDnsLookup(onHold);
  if (loadBalancer && dnsLookupOk && !dnsLookup && !onHold) checkLoadbalancer(elapsedMillis);
}

void GatewayList::applicationResumed() {
  dnsLookupLastAttempt = 0;
  dnsLookupAttempts = 0;
  // UDP has to prove itself again after a pause. Until it does, the TCP pings of a sweep start
  // without their delay of 5000 ms.
  udpListSeen = false;
}

// Version 0 accepts gateways of every version. A null result ends one round through the list, and
// the next call begins another.
GatewayPtr GatewayList::getNextGateway(std::int16_t version) {
  return takeNext(listGateways, listGatewaysTried, [version](const Gateway& gateway) {
    return !gateway.isFull() && (version == 0 || gateway.serves(version));
  });
}

bool GatewayList::gotGatewayWithRightVersion() const {
  return std::ranges::any_of(listGateways, [this](const GatewayPtr& one) { return one->serves(setup.networkVersion); });
}

bool GatewayList::isPortAlternateUdp(std::uint16_t port) const {
  return std::ranges::count(listAlternateUdpPorts, port) > 0;
}

// --- the host's addresses

void GatewayList::startDnsLookup(const std::string& host, bool isTestGateway) {
  // Saves the name for the certificate check now, because `setNewServer` later overwrites
  // `hostDNS` with an address.
  if (client.hostDNSUnresolved.empty()) client.hostDNSUnresolved = client.hostDNS;
  // Replaces a `DNSLookup` that may still have lookups running. Their threads hold their own
  // reference to the lookup, and their results are dropped.
  dnsLookup.emplace().startLookup(host, getHostPort(), isTestGateway);
  dnsLookupLastAttempt = Tools::getTicks();
  dnsLookupOk = false;
}

void GatewayList::checkDnsLookup(bool onHold) {
  if (const auto lookup = dnsLookup->getFinishedLookup()) handleDnsLookup(*lookup);
  if (dnsLookup->getNumJobsWaiting() > 0) return;
  if (dnsLookupOk) {
    dnsLookup.reset();
    // The lookup of the main host needs nothing more, since the routines already exist. For the
    // test gateway, a new id starts a separate round of requests.
    if (testGatewayProgress != TestGatewayProgress::WaitingForDnsReply) return;
    testGatewayProgress = TestGatewayProgress::WaitingForLoadBalancer;
    if (!loadBalancer) loadBalancer.emplace(threads);
    ++loadBalancer->currentId;
    return;
  }
  const std::int64_t waited = std::abs(std::int64_t{Tools::timeSince(dnsLookupLastAttempt)});
  // The wait grows with each retry: 5000 ms before the first, 7000 ms after eight of them, and
  // 10000 ms from twenty on.
  if (onHold || waited < std::min(5000 + 250 * dnsLookupAttempts, 10'000)) return;
  dnsLookupLastAttempt = Tools::getTicks();
  dnsLookup->startLookup(getHostDns(), getHostPort(), testGateway.has_value());
  ++dnsLookupAttempts;
}

void GatewayList::handleDnsLookup(const DNSLookup::Lookup& lookup) {
  const std::string ip4 = lookup.getIP(), ip6 = lookup.getIPv6();
  // Leaves `dnsLookupOk` false, which makes `checkDnsLookup` try again after its wait.
  if (ip4.empty() && ip6.empty()) return;
  dnsLookupOk = true;
  dnsLookupAttempts = 0;
  (lookup.isTestGateway ? dnsAnswerTestGw : dnsAnswer) = {ip4, lookup.listIpv6};
  if (!ip6.empty()) client.nat64.reset();  // the device may be on another network by now

  const std::size_t searched = listGateways.size();
  // Until a list arrives, the host itself is taken to serve the game's version without any load,
  // so `getNextGateway` can already offer it.
  listGateways.insert(listGateways.begin(), makeGateway(ip4, ip6, lookup.port, setup.networkVersion, 0));
  for (std::size_t i = 1; i < lookup.listIpv6.size(); ++i) {
    const auto hasIt = [&](const GatewayPtr& gateway) { return gateway->ip6 == lookup.listIpv6[i]; };
    if (std::ranges::none_of(std::span(listGateways).first(searched), hasIt))
      listGateways.push_back(makeGateway("", lookup.listIpv6[i], lookup.port, setup.networkVersion, 0));
  }
  listEvents.push_back(Events::DnsAnswered);
}

// --- a cycle

void GatewayList::startCheckingLoadBalancer() {
  loadBalancer.emplace(threads);
  loadBalancerHandled = loadBalancerDone = loadBalancerDoneHandled = false;
  pingSweep = firstPingReceivedEventFired = false;
  if (std::exchange(testGatewayProgress, TestGatewayProgress::None) != TestGatewayProgress::None)
    startDnsLookup(testGateway->ip4, false);
  testGateway.reset();

  // UDP starts at once and TCP after 5 seconds. If UDP brings a list before that,
  // `startCheckingPings` replaces the routines and TCP is not asked for the list at all. The
  // alternate ports follow after 10 seconds.
  routines = {{.transportType = TransportType::UDP}, {.transportType = TransportType::TCP, .delayMillis = 5000}};
  if (!tryAlternatePorts || listAlternateUdpPorts.empty()) return;
  for (const TransportType transport : {TransportType::UDP, TransportType::TCP})
    routines.push_back({.transportType = transport, .usingAlternativePort = true, .delayMillis = 10'000});
}

void GatewayList::stopCheckingLoadBalancer() {
  // A sweep that is stopped early also reports its end, and the exchange keeps it from being
  // reported twice.
  if (std::exchange(pingSweep, false)) listEvents.push_back(Events::AllPingsReceived);
  loadBalancer.reset();
  routines.clear();
}

void GatewayList::checkLoadbalancer(std::int32_t elapsedMillis) {
  for (const auto& attempt : loadBalancer->Update())
    if (attempt->id == loadBalancer->currentId)
      attempt->pingGateway ? handlePingReply(*attempt) : handleListReply(*attempt);

  if (loadBalancerDone && !std::exchange(loadBalancerDoneHandled, true)) {
    if (!gotGatewayWithRightVersion()) {
      listEvents.push_back(Events::UpdateRequired);
      // The return is needed: `stopCheckingLoadBalancer` has destroyed `loadBalancer`, which the
      // steps below use.
      return stopCheckingLoadBalancer();
    }
    listEvents.push_back(Events::LoadBalancerDone);
    startCheckingPings();
  }
  if (pingSweep) checkPingSweep(elapsedMillis);

  for (auto routine = routines.begin(); routine != routines.end();)
    routine = LoadBalancerRoutine(*routine, elapsedMillis) ? routine + 1 : routines.erase(routine);

  if (pingSweep && routines.empty() && loadBalancer->waiting().empty()) {
    // Comes before the stop, so that FirstPingReceived precedes AllPingsReceived even if no
    // gateway answered.
    postFirstPing();
    stopCheckingLoadBalancer();
  }
}

// --- asking

std::int32_t GatewayList::LoadBalancerRoutineData::gapAfterGateway() const {
  const bool isPlainUdp = transportType == TransportType::UDP && !usingAlternativePort;
  if (isPing) return isPlainUdp && numSent < 20 ? 20 : 100;
  // `numSent` already includes the requests just sent. After a first gateway with two addresses it
  // is 2, which gives 350 ms for plain UDP and 2700 ms for the others. The gap stops growing at 95
  // requests, with 5000 and 12000 ms.
  const std::int32_t gap = std::min(50 * numSent + 250, 5000);
  return isPlainUdp ? gap : 2 * gap + 2000;
}

std::int32_t GatewayList::LoadBalancerRoutineData::pauseAfterPass() const {
  // The first pass is followed by 1 second, the fifth and later ones by 5; alternate ports add 2.5
  // seconds.
  return 1000 * std::min(loopNumber, 5) + (usingAlternativePort ? 2500 : 0);
}

std::string GatewayList::LoadBalancerRoutineData::ToString() const {
  return engine::nameOf(transportType) + (isPing ? "_ping" : "") + (usingAlternativePort ? "_alt" : "");
}

// Runs one step of `routine`. Returns false when it has ended.
bool GatewayList::LoadBalancerRoutine(LoadBalancerRoutineData& routine, std::int32_t elapsedMillis) {
  constexpr std::size_t mostWaiting = 20;
  if (routine.delayMillis > 0) {
    // Time that overshoots remains as a negative rest and shortens the next wait, because gaps are
    // added to it. A delay of 100 ms after a frame of 130 leaves -30, and a gap of 350 then
    // becomes 320.
    routine.delayMillis -= elapsedMillis;
    return true;
  }
  // The first step of a pass counts the pass and skips the limit. Later steps wait half a second
  // at a time while 20 or more requests are unanswered.
  if (!std::exchange(routine.inPass, true)) {
    ++routine.loopNumber;
  } else if (loadBalancer->waiting().size() >= mostWaiting) {
    routine.delayMillis += 500;
    return true;
  }
  // Full gateways are asked for the list, too: when all are full, only they can tell that there is room again.
  const GatewayPtr gateway = takeNext(
      listGateways, routine.listGatewaysTried, [&](const Gateway& next) { return !routine.isPing || !next.isFull(); });
  if (!gateway) {
    routine.inPass = false;
    routine.delayMillis += routine.pauseAfterPass();
    // A ping routine ends after one pass, whereas a list routine pauses and then asks all gateways
    // again.
    return !routine.isPing;
  }
  send(routine, gateway, gateway->ip4, gateway->port4);
  send(routine, gateway, gateway->ip6, gateway->port6);
  routine.delayMillis += routine.gapAfterGateway();
  return true;
}

void GatewayList::send(
    LoadBalancerRoutineData& routine, const GatewayPtr& gateway, const std::string& ip, std::uint16_t gamePort) {
  if (ip.empty()) return;
  // Counts real requests only, so a gateway with one address lengthens the gaps less than one with
  // two.
  ++routine.numSent;
  const auto& alternates = listAlternateUdpPorts;
  // Each pass uses the next alternate port: with three of them, passes 1 and 4 both use the first.
  // Otherwise the request goes to the port above the game port, such as 9052 for 9051.
  const bool isAltPort = (routine.usingAlternativePort || gamePort == alternateGamePort) && !alternates.empty();
  loadBalancer->beginSend({.transportType = routine.transportType,
      .ip = ip,
      .port = isAltPort ? alternates[(routine.loopNumber - 1) % alternates.size()] : std::uint16_t(gamePort + 1),
      .isAltPort = isAltPort,
      .isTestGateway = testGatewayProgress == TestGatewayProgress::WaitingForLoadBalancer,
      .pingGateway = routine.isPing ? gateway : nullptr,
      .request = LoadBalancerProtocol::makeRequest(
          routine.isPing, LoadBalancerProtocol::versionWord(setup.applicationVersion), setup.networkVersion)});
}

// --- the list

void GatewayList::handleListReply(const LoadBalancerConnection::Connection& attempt) {
  const bool isIPv6 = DNSLookup::getDnsInfo(attempt.ip) == DNSLookup::DnsInfo::IPv6;
  const std::string endPoint = (isIPv6 ? "[" + attempt.ip + "]" : attempt.ip) + ":" + std::to_string(attempt.port);
  // An IPv6 address does not tell the IPv4 address of the same host, so that one comes from the
  // DNS answer that belongs to the request.
  const std::string& ownIp4 = isIPv6 ? (attempt.isTestGateway ? dnsAnswerTestGw : dnsAnswer).ipv4 : attempt.ip;
  auto gateways = LoadBalancerProtocol::readReply(attempt.reply, {attempt.request, setup.replyKey, endPoint, ownIp4});
  if (!gateways) return;
  // Must run before the next line, which moves the list away.
  if (isIPv6) findNat64(attempt.ip, *gateways);
  callback_loadbalancer(std::move(*gateways), attempt);
  loadBalancer->ticksLastReceive = Tools::getTicks();
}

// On a NAT64 network, the IPv6 address that answered contains the IPv4 address of one of the gateways.
void GatewayList::findNat64(const std::string& queriedIp6, const std::vector<Gateway>& gateways) {
  const auto sample = engine::IpAddress::parse(queriedIp6);
  if (!sample) return Log::WriteError("ip6 parse failed " + queriedIp6);
  client.nat64.reset();
  for (const Gateway& gateway : gateways) {
    // The first match is kept. Entries with a host name or without an IPv4 address are skipped,
    // since there is nothing to compare.
    if (client.nat64 || DNSLookup::getDnsInfo(gateway.ip4) != DNSLookup::DnsInfo::IPv4) continue;
    if (const auto ip4 = engine::IpAddress::parse(gateway.ip4))
      client.nat64 = Nat64::checkIPv4EmbeddedInIPv6(*ip4, *sample);
    else
      Log::WriteError("gw ip4 parse failed " + gateway.ip4);
  }
}

void GatewayList::callback_loadbalancer(std::vector<Gateway> gateways, const LoadBalancerConnection::Query& query) {
  const bool isOfTestGateway = testGatewayProgress == TestGatewayProgress::WaitingForLoadBalancer;
  // The first list of a cycle wins. A list from the test gateway is accepted just while it is
  // awaited, so its second reply changes nothing.
  if (gateways.empty() || (query.isTestGateway ? !isOfTestGateway : loadBalancerHandled)) return;

  listGateways.clear();
  for (Gateway& gateway : gateways) {
    // A list that came through an alternate port makes the game connect through the alternate game
    // port, too.
    if (query.isAltPort) gateway.port4 = gateway.port6 = alternateGamePort;
    listGateways.push_back(std::make_shared<Gateway>(gateway));
  }
  // `minmax` requires a list that is not empty, which the check above ensures. The addresses from
  // DNS get the oldest version, so they do not promise a newer one than the list does.
  const auto [oldest, newest] = std::ranges::minmax(gateways, {}, &Gateway::version);
  if (isOfTestGateway) {
    addGatewaysFromDnsReply(dnsAnswerTestGw, testGateway->port4, oldest.version);
    client.hostDNSUnresolvedOverride = testGateway->ip4;
    testGatewayProgress = TestGatewayProgress::Done;
  } else {
    addGatewaysFromDnsReply(dnsAnswer, setup.port, oldest.version);
  }
  loadBalancerHandled = true;
  udpListSeen |= query.transportType == TransportType::UDP;
  listener.addMessage(replyMessage(query), 0);

  // The gateway of a version that is still being tested stands at the end of the list.
  const Gateway& last = gateways.back();
  // With the versions 5, 5 and 6, a game of version 6 goes on to the last gateway, while a game of
  // version 5 uses the list as it is. The list of a test gateway cannot lead to another one.
  if (!isOfTestGateway && oldest.version != newest.version && last.version == newest.version &&
      mayBeTestGateway(last)) {
    testGateway = last;
    // `loadBalancerDone` stays false, so no sweep starts yet. `Update` begins the lookup of the
    // new host once the game is not on hold.
    testGatewayProgress = TestGatewayProgress::WantToStart;
    listGateways.clear();
  } else {
    loadBalancerDone = true;
  }
}

// TLS will check the certificate for this host name, and a list is easily forged, so only our own hosts are accepted.
bool GatewayList::mayBeTestGateway(const Gateway& gateway) const {
  // The leading dot makes the suffix match whole labels: .example.org accepts gw.example.org but
  // not myexample.org. An empty suffix, with which every name ends, accepts nothing.
  const bool isOurs = gateway.ip4 == setup.originalDns ||
                      (setup.gatewaySuffix.starts_with('.') && gateway.ip4.ends_with(setup.gatewaySuffix));
  return isOurs && gateway.version == setup.networkVersion &&
         DNSLookup::getDnsInfo(gateway.ip4) == DNSLookup::DnsInfo::Dns;
}

// Keeps the addresses from the DNS lookup as a fallback, behind the best three gateways of the list.
void GatewayList::addGatewaysFromDnsReply(const DnsAnswer& answer, std::uint16_t port, std::int16_t version) {
  // `listed` is a copy, so entries inserted by `add` do not count as listed. An empty address does
  // count, which keeps it from being added.
  const auto isListed = [port, listed = listGateways](std::string Gateway::*family, const std::string& ip) {
    return ip.empty() || std::ranges::any_of(
                             listed, [&](const GatewayPtr& one) { return (*one).*family == ip && one->port4 == port; });
  };
  const bool lacksIp4 = !isListed(&Gateway::ip4, answer.ipv4);
  const auto add = [&](const std::string& ip6) {
    // A load of 0.75 stays below the limit of `isFull`, so `getNextGateway` still offers these
    // entries. In a list of two they go to the end, in a longer one behind the third.
    listGateways.insert(listGateways.begin() + std::min<std::ptrdiff_t>(std::ssize(listGateways), 3),
        makeGateway(lacksIp4 ? answer.ipv4 : "", ip6, port, version, 0.75f));
  };
  bool added = false;
  for (const std::string& ip6 : answer.listIpv6) {
    if (isListed(&Gateway::ip6, ip6)) continue;
    add(ip6);
    added = true;
  }
  // The IPv4 address normally comes along with each added IPv6 address. It gets an entry of its
  // own if there was none to add.
  if (lacksIp4 && !added) add("");
}

// --- ranking it

void GatewayList::startCheckingPings() {
  ++loadBalancer->currentId;
  pingSweep = true;
  pingsReceived = pingSweepElapsedMillis = 0;
  routines.clear();
  // A single gateway needs no ranking. Without routines, `checkLoadbalancer` ends the sweep as
  // soon as no request is waiting.
  if (listGateways.size() < 2) return postFirstPing();
  routines = {{.transportType = TransportType::UDP, .isPing = true},
      {.transportType = TransportType::TCP, .isPing = true, .delayMillis = udpListSeen ? 5000 : 0}};
}

void GatewayList::handlePingReply(const LoadBalancerConnection::Connection& attempt) {
  if (attempt.reply.size() != LoadBalancerProtocol::bytesNeededForPing) return;
  // Both addresses of a gateway are pinged and the faster reply counts. A round trip above 2.5
  // seconds leaves the value at `notPinged`.
  attempt.pingGateway->pingTicks = std::min(attempt.pingGateway->pingTicks, attempt.pingTicks());
  ++pingsReceived;
  // The sort is stable, so gateways that have not answered keep the order of the list behind the
  // others.
  std::ranges::stable_sort(listGateways, {}, &Gateway::pingTicks);
  listener.addMessage(replyMessage(attempt), 1);
  // A UDP reply shows that UDP gets through, which makes the TCP pings needless.
  if (attempt.transportType == TransportType::UDP)
    std::erase_if(routines, [](const auto& routine) { return routine.transportType == TransportType::TCP; });
}

void GatewayList::checkPingSweep(std::int32_t elapsedMillis) {
  constexpr std::int64_t goodPingTicks = 200 * 10'000;
  pingSweepElapsedMillis += elapsedMillis;
  const std::int32_t patience = listGateways.size() >= 6 && pingsReceived > 0 ? 10'000 : 5000;
  // The list is sorted, so the front holds the best ping so far. Below 200 ms it is good enough at
  // once; otherwise the sweep waits 5 seconds, or 10 if at least six gateways are listed and one
  // has answered. The remaining pings go on after the event.
  if (listGateways.front()->pingTicks < goodPingTicks || pingSweepElapsedMillis > patience) postFirstPing();
}

void GatewayList::postFirstPing() {
  // Several paths lead here, and the flag lets the event out once per cycle.
  if (!std::exchange(firstPingReceivedEventFired, true)) listEvents.push_back(Events::FirstPingReceived);
}

}  // namespace Network
