#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Network {

// A server that the game may connect to.
struct Gateway {
  static constexpr std::int64_t notPinged = 25'000'000;

  std::string ip4;  // an IPv4 address, or the host name of a test gateway; ip4 or ip6 may be empty
  std::string ip6;
  std::uint16_t port4 = 0;
  std::uint16_t port6 = 0;
  // The newest and the oldest network version of the game that this server accepts.
  std::int16_t version = 0;
  std::int16_t minVersion = 0;
  float usage = 0;                     // the load, from 0 to 1
  std::int64_t pingTicks = notPinged;  // the shortest round trip, in ticks of 100 ns

  bool serves(std::int16_t clientVersion) const { return minVersion <= clientVersion && clientVersion <= version; }
  bool isFull() const { return usage > 0.9f; }
  bool operator==(const Gateway&) const = default;
};
using GatewayPtr = std::shared_ptr<Gateway>;

}  // namespace Network
