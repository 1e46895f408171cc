#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Network {

// Look-ups of host names, each on a thread of its own that nobody waits for.
class DNSLookup {
public:
  enum class DnsInfo : std::uint8_t { Dns, IPv4, IPv6 };

  struct Lookup {
    using Clock = std::chrono::steady_clock;
    static inline std::int32_t instanceID = 1;  // of the next one

    std::string dns;
    std::uint16_t port = 0;  // the game port that goes with the host
    bool isTestGateway = false;
    std::int32_t myInstanceID = instanceID++;
    Clock::time_point ticksStart = Clock::now();

    // The rest is there once it is done.
    std::atomic<bool> m_done = false;
    std::vector<std::string> listIpv4, listIpv6;  // in the resolver's order
    std::string error;
    bool isEmpty = false;    // the resolver gave no address, not even a bad one
    std::string badAddress;  // one that was left out
    Clock::time_point ticksEnd = ticksStart;

    const std::string& getDns() const { return dns; }
    std::int32_t getInstanceID() const { return myInstanceID; }
    bool isDone() const { return m_done; }
    // How long it took, or has taken until now.
    std::int64_t elapsed_ms() const;
    // Any one of them, to spread the load; empty without one.
    std::string getIP() const;
    std::string getIPv6() const;
  };

  // An address is its own answer at once.
  std::shared_ptr<const Lookup> startLookup(const std::string& host, std::uint16_t port, bool isTestGateway);
  // Takes out the first that is done; none while there is none.
  std::shared_ptr<const Lookup> getFinishedLookup();
  std::size_t getNumJobsWaiting() const { return listLookups.size(); }

  // What filtering resolvers answer in place of the truth.
  static bool checkIsIpBad(std::string_view ip) { return ip == "127.0.0.1" || ip == "::80:8888:83d"; }
  // By its looks alone.
  static DnsInfo getDnsInfo(std::string_view text);
  // Empty, with an error, for a text that is no IPv4 address.
  static std::string synthesizeIPv6_NAT64_wellKnownPrefix(const std::string& ipv4);

private:
  std::vector<std::shared_ptr<Lookup>> listLookups;
  bool warnedOfBadAddress = false;  // the same host is looked up again and again
};

}  // namespace Network
