/*
 * Converts numeric addresses between text and bytes in network order.
 */
#include "engine/net/IpAddress.hpp"

#include <arpa/inet.h>
#include <algorithm>

namespace engine {

IpAddress::IpAddress(std::span<const std::uint8_t> bytes) : isV6_(bytes.size() == 16) {
  // For IPv4 the other 12 bytes stay zero, so the default comparison works.
  std::ranges::copy(bytes.first(isV6_ ? 16 : 4), bytes_.begin());
}

std::optional<IpAddress> IpAddress::parse(std::string_view text) {
  if (text.find('\0') != text.npos) return std::nullopt;
  const std::string terminated(text);
  std::uint8_t bytes[16];
  if (inet_pton(AF_INET, terminated.c_str(), bytes) == 1) return IpAddress({bytes, 4});
  if (inet_pton(AF_INET6, terminated.c_str(), bytes) == 1) return IpAddress(bytes);
  return std::nullopt;
}

std::string IpAddress::text() const {
  char text[INET6_ADDRSTRLEN];
  return inet_ntop(isV6_ ? AF_INET6 : AF_INET, bytes_.data(), text, sizeof text);
}

}  // namespace engine
