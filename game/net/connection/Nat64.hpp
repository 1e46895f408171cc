#pragma once

#include "engine/net/IpAddress.hpp"

#include <optional>
#include <string>

namespace Network {

// How a network without IPv4 writes IPv4 addresses as IPv6 ones (RFC 6052).
class Nat64 {
public:
  // 64:ff9b::/96
  static Nat64 WellKnownIPv6Prefix();
  // From an IPv6 address that may stand for this IPv4 address; none when it does not.
  static std::optional<Nat64> checkIPv4EmbeddedInIPv6(const engine::IpAddress& ipv4, const engine::IpAddress& sample);

  // Empty, with an error, for a text that is no IPv4 address.
  std::string createIPv6_EmbeddedIPv4(const std::string& ipv4) const;

private:
  Nat64(const engine::IpAddress& sample, std::size_t prefixLength_)
      : possibleTranslatedIPv4(sample),
        prefixLength(prefixLength_) {}
  engine::IpAddress embed(const engine::IpAddress& ipv4) const;

  engine::IpAddress possibleTranslatedIPv4;  // gives the bytes before and behind the IPv4 address
  std::size_t prefixLength;                  // bytes
};

}  // namespace Network
