#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace engine {

// A numeric IPv4 or IPv6 address.
class IpAddress {
public:
  // Takes 4 or 16 bytes in network byte order.
  explicit IpAddress(std::span<const std::uint8_t> bytes);
  // Returns nullopt if `text` is no numeric address, such as a host name.
  static std::optional<IpAddress> parse(std::string_view text);

  bool isV6() const { return isV6_; }
  std::span<const std::uint8_t> bytes() const { return {bytes_.data(), isV6_ ? 16u : 4u}; }
  // For example "192.0.2.7" or "64:ff9b::c000:207".
  std::string text() const;

  bool operator==(const IpAddress&) const = default;

private:
  std::array<std::uint8_t, 16> bytes_{};
  bool isV6_;
};

}  // namespace engine
