#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Network {

// Resolves host names, each on a detached thread of its own.
class DNSLookup {
public:
  enum class DnsInfo : std::uint8_t { Dns, IPv4, IPv6 };

  struct Lookup {
    using Clock = std::chrono::steady_clock;
    static inline std::int32_t instanceID = 1;  // the id of the next lookup

    std::string dns;
    std::uint16_t port = 0;  // the game port of this host
    bool isTestGateway = false;
    std::int32_t myInstanceID = instanceID++;
    Clock::time_point ticksStart = Clock::now();

    // The members below are valid once `m_done` is true.
    std::atomic<bool> m_done = false;
    std::vector<std::string> listIpv4, listIpv6;  // in the resolver's order
    std::string error;
    bool isEmpty = false;    // the resolver returned no address, not even a bad one
    std::string badAddress;  // an address that `checkIsIpBad` rejected; empty if there was none
    Clock::time_point ticksEnd = ticksStart;

    const std::string& getDns() const { return dns; }
    std::int32_t getInstanceID() const { return myInstanceID; }
    bool isDone() const { return m_done; }
    // Milliseconds that the lookup took, or has taken so far.
    std::int64_t elapsed_ms() const;
    // Returns a random address of the list, to spread the load; empty if there is none.
    std::string getIP() const;
    std::string getIPv6() const;
  };

  // If `host` is an IP address, the lookup is finished at once.
  std::shared_ptr<const Lookup> startLookup(const std::string& host, std::uint16_t port, bool isTestGateway);
  // Removes and returns the first finished lookup; null if none is finished.
  std::shared_ptr<const Lookup> getFinishedLookup();
  std::size_t getNumJobsWaiting() const { return listLookups.size(); }

  // Returns true for the false addresses with which filtering resolvers answer.
  static bool checkIsIpBad(std::string_view ip) { return ip == "127.0.0.1" || ip == "::80:8888:83d"; }
  // Looks only at the characters; the address need not be valid.
  static DnsInfo getDnsInfo(std::string_view text);
  // Returns an empty text and logs an error if `ipv4` is not an IPv4 address.
  static std::string synthesizeIPv6_NAT64_wellKnownPrefix(const std::string& ipv4);

private:
  std::vector<std::shared_ptr<Lookup>> listLookups;
  bool warnedOfBadAddress = false;  // warns once, because the same host is looked up again and again
};

}  // namespace Network
