#pragma once

#include "engine/net/IpAddress.hpp"

#include <optional>
#include <string>

namespace Network {

// Writes IPv4 addresses as IPv6 addresses, for networks without IPv4 (NAT64, RFC 6052).
class Nat64 {
public:
  // The standard prefix, 64:ff9b::/96.
  static Nat64 WellKnownIPv6Prefix();
  // Derives the network's prefix from `sample`, an IPv6 address that may stand for `ipv4`. Returns nullopt if not.
  static std::optional<Nat64> checkIPv4EmbeddedInIPv6(const engine::IpAddress& ipv4, const engine::IpAddress& sample);

  // Returns an empty text and logs an error if `ipv4` is not an IPv4 address.
  std::string createIPv6_EmbeddedIPv4(const std::string& ipv4) const;

private:
  Nat64(const engine::IpAddress& sample, std::size_t prefixLength_)
      : possibleTranslatedIPv4(sample),
        prefixLength(prefixLength_) {}
  engine::IpAddress embed(const engine::IpAddress& ipv4) const;

  engine::IpAddress possibleTranslatedIPv4;  // supplies the bytes before and after the IPv4 address
  std::size_t prefixLength;                  // in bytes
};

}  // namespace Network
