/*
 * Turns host names into lists of IPv4 and IPv6 addresses without blocking the caller.
 * `startLookup` stores a lookup and lets a detached thread fill it, and the caller polls
 * `getFinishedLookup`, which hands it out once and logs how it went. The thread and the caller
 * share nothing but the lookup, and `m_done` passes it from one to the other.
 */
#include "game/net/discovery/DNSLookup.hpp"

#include "engine/net/Resolver.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/collections/ListExtensions.hpp"

#include <algorithm>
#include <cstdio>
#include <system_error>
#include <thread>

namespace Network {

namespace {

std::string anyOf(const std::vector<std::string>& list) { return list.empty() ? "" : ListExtensions::GetRandom(list); }

// Runs on a thread that may outlive the game, so it uses nothing but `lookup`, not even the log.
void resolve(const std::shared_ptr<DNSLookup::Lookup>& lookup) {
  try {
    const engine::Resolver::Answer answer = engine::Resolver::resolve(lookup->dns);
    lookup->error = answer.error;
    lookup->isEmpty = answer.addresses.empty();
    for (const engine::IpAddress& address : answer.addresses) {
      const std::string text = address.text();
      if (DNSLookup::checkIsIpBad(text))
        lookup->badAddress = text;
      else
        (address.isV6() ? lookup->listIpv6 : lookup->listIpv4).push_back(text);
    }
  } catch (const std::exception& exception) {
    lookup->error = exception.what();
  }
  lookup->ticksEnd = DNSLookup::Lookup::Clock::now();
  // Must stay the last write: a thread that reads true here also sees all the results written
  // before it.
  lookup->m_done = true;
}

}  // namespace

std::string DNSLookup::Lookup::getIP() const { return m_done ? anyOf(listIpv4) : ""; }
std::string DNSLookup::Lookup::getIPv6() const { return m_done ? anyOf(listIpv6) : ""; }

std::int64_t DNSLookup::Lookup::elapsed_ms() const {
  // A lookup of a literal address leaves `ticksEnd` at `ticksStart` and so reports 0 ms.
  return std::chrono::floor<std::chrono::milliseconds>((isDone() ? ticksEnd : Clock::now()) - ticksStart).count();
}

std::shared_ptr<const DNSLookup::Lookup> DNSLookup::startLookup(
    const std::string& host, std::uint16_t port, bool isTestGateway) {
  const auto lookup = listLookups.emplace_back(new Lookup{host, port, isTestGateway});
  if (const DnsInfo kind = getDnsInfo(host); kind != DnsInfo::Dns) {
    (kind == DnsInfo::IPv6 ? lookup->listIpv6 : lookup->listIpv4).push_back(host);
    lookup->m_done = true;
    return lookup;
  }
  try {
    std::thread(resolve, lookup).detach();
  } catch (const std::system_error& error) {
    Log::WriteException(error);
    // Finishes the lookup with empty lists; otherwise it would count as waiting forever and the
    // caller would not try again.
    lookup->m_done = true;
  }
  return lookup;
}

std::shared_ptr<const DNSLookup::Lookup> DNSLookup::getFinishedLookup() {
  const auto found = std::ranges::find_if(listLookups, [](const auto& lookup) { return lookup->isDone(); });
  if (found == listLookups.end()) return nullptr;
  // Copies the pointer, since `erase` destroys the one in the list.
  const auto lookup = *found;
  listLookups.erase(found);
  if (!lookup->error.empty())
    Log::WriteWarning("DNSLookup fail " + lookup->error);
  else if (lookup->isEmpty)
    Log::WriteError("IPAddress list returned is null for dns " + lookup->getDns());
  else if (!lookup->badAddress.empty() && !std::exchange(warnedOfBadAddress, true))
    Log::WriteWarning("DNSLookup ignores " + lookup->badAddress + " as the address of " + lookup->getDns() +
                      ". If the server is there, name the address as the host.");
  return lookup;
}

DNSLookup::DnsInfo DNSLookup::getDnsInfo(std::string_view text) {
  if (text.find(':') != text.npos) return DnsInfo::IPv6;
  const bool isNumeric = text.find_first_not_of("0123456789.") == text.npos;
  return isNumeric && std::ranges::count(text, '.') == 3 ? DnsInfo::IPv4 : DnsInfo::Dns;
}

std::string DNSLookup::synthesizeIPv6_NAT64_wellKnownPrefix(const std::string& ipv4) {
  const auto address = engine::IpAddress::parse(ipv4);
  if (!address || address->isV6()) {
    Log::WriteError("parse failed " + ipv4);
    return {};
  }
  const auto octets = address->bytes();
  char text[32];
  std::snprintf(text, sizeof text, "64:ff9b::%x%02x:%x%02x", octets[0], octets[1], octets[2], octets[3]);
  return text;
}

}  // namespace Network
