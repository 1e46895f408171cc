/*
 * Looks up host names with getaddrinfo, unless a replacement function is set. Replacement and
 * mutex live in one object that is created at first use.
 */
#include "engine/net/Resolver.hpp"

#include <netdb.h>
#include <netinet/in.h>
#include <algorithm>
#include <mutex>

namespace engine {

namespace {

struct Replacement {
  std::mutex mutex;
  std::function<Resolver::Answer(const std::string&)> resolve;
};

// Never destroyed, because a look-up may still run when the program ends.
Replacement& replacement() {
  static auto* const one = new Replacement;
  return *one;
}

template <class Raw> IpAddress addressOf(const Raw& raw) {
  // The size of the raw address, 4 or 16 bytes, selects the family. Its bytes are already in
  // network order.
  return IpAddress({reinterpret_cast<const std::uint8_t*>(&raw), sizeof raw});
}

Resolver::Answer askTheSystem(const std::string& host) {
  // c_str() would end at a zero byte, and a different name would be looked up.
  if (host.empty() || host.find('\0') != host.npos) return {.error = "not a host name"};
  // Without a socket type, the system lists an address once for each type.
  const addrinfo wanted{.ai_family = AF_UNSPEC, .ai_socktype = SOCK_STREAM};
  addrinfo* found = nullptr;
  if (const int error = getaddrinfo(host.c_str(), nullptr, &wanted, &found)) return {.error = gai_strerror(error)};
  Resolver::Answer answer;
  for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
    const IpAddress address = entry->ai_family == AF_INET6
                                  ? addressOf(reinterpret_cast<const sockaddr_in6*>(entry->ai_addr)->sin6_addr)
                                  : addressOf(reinterpret_cast<const sockaddr_in*>(entry->ai_addr)->sin_addr);
    // Keeps the first occurrence, and so the system's order.
    if (std::ranges::count(answer.addresses, address) == 0) answer.addresses.push_back(address);
  }
  freeaddrinfo(found);
  return answer;
}

}  // namespace

Resolver::Answer Resolver::resolve(const std::string& host) {
  std::unique_lock lock(replacement().mutex);
  // The function is copied and then called without the lock, so a slow look-up blocks neither
  // other look-ups nor replace().
  const auto replaced = replacement().resolve;
  lock.unlock();
  return replaced ? replaced(host) : askTheSystem(host);
}

void Resolver::replace(std::function<Answer(const std::string&)> resolver) {
  const std::scoped_lock lock(replacement().mutex);
  replacement().resolve = std::move(resolver);
}

}  // namespace engine
