/*
 * Finds out how a network embeds IPv4 addresses in IPv6 ones, and writes further addresses the
 * same way. `checkIPv4EmbeddedInIPv6` tries the standard prefix first and then the other prefix
 * lengths. The form that fits keeps the sample as a template, in which `embed` overwrites only the
 * bytes of the IPv4 address.
 */
#include "game/net/connection/Nat64.hpp"

#include "game/framework/core/Log.hpp"

#include <algorithm>

namespace Network {

using engine::IpAddress;

static constexpr std::size_t reservedByte = 8;  // the index of a byte that is always 0

Nat64 Nat64::WellKnownIPv6Prefix() { return {*IpAddress::parse("64:ff9b::"), 12}; }

std::optional<Nat64> Nat64::checkIPv4EmbeddedInIPv6(const IpAddress& ipv4, const IpAddress& sample) {
  const auto bytes = sample.bytes();
  if (!sample.isV6() || bytes[reservedByte] != 0) return std::nullopt;
  const Nat64 known = WellKnownIPv6Prefix();
  const auto difference =
      std::ranges::mismatch(bytes.first(12), known.possibleTranslatedIPv4.bytes()).in1 - bytes.begin();
  if (difference == 12) return known;
  if (difference >= 4)
    Log::WriteError("index " + std::to_string(difference) + " was not zero " + std::to_string(bytes[difference]));
  // Embedding the address in the sample changes nothing exactly when it already stands at that
  // position.
  for (const std::size_t length : {4, 5, 6, 7, 8, 12})
    if (const Nat64 form(sample, length); form.embed(ipv4) == sample) return form;
  return std::nullopt;
}

IpAddress Nat64::embed(const IpAddress& ipv4) const {
  std::array<std::uint8_t, 16> bytes;
  std::ranges::copy(possibleTranslatedIPv4.bytes(), bytes.begin());
  std::size_t position = prefixLength;
  for (const std::uint8_t byte : ipv4.bytes().first(4)) {
    // With a prefix of 6 bytes, the address fills the bytes 6, 7, 9 and 10.
    if (position == reservedByte) ++position;
    bytes[position++] = byte;
  }
  return IpAddress(bytes);
}

std::string Nat64::createIPv6_EmbeddedIPv4(const std::string& ipv4) const {
  if (const auto address = IpAddress::parse(ipv4); address && !address->isV6()) return embed(*address).text();
  Log::WriteError("ip parse failed " + ipv4);
  return {};
}

}  // namespace Network
