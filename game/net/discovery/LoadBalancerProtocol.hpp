#pragma once

#include "game/net/discovery/Gateway.hpp"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The bytes between the game and a load balancer: one request, one reply.
namespace Network::LoadBalancerProtocol {

constexpr std::uint8_t loadBalancerVersion = 4;
constexpr std::size_t bytesNeededForPing = 8;  // of any content
constexpr std::size_t longestReply = 512;

struct Request {
  std::vector<std::uint8_t> sendBytes;
  std::vector<std::uint8_t> sentRandom;  // its random part, which keys the mask of the reply
};

// "1.2.3" gives 0x01010203.
std::uint32_t versionWord(std::string_view applicationVersion);
Request makeRequest(
    bool isPing, std::uint32_t versionWord, std::int16_t networkVersion, std::uint8_t protocol = loadBalancerVersion);

struct Asked {
  const Request& request;
  std::string_view replyKey;
  std::string_view endPoint;  // for the log
  std::string_view ownIp4;    // stands in for a gateway's address that is missing or means nothing outside its network
};

// A reply is the MD5 of its masked payload, a nonce of four bytes, and that payload: a list of gateways, as records or
// as text. None, mostly with an error, when it cannot be read.
std::optional<std::vector<Gateway>> readReply(std::span<const std::uint8_t> reply, const Asked& asked);

}  // namespace Network::LoadBalancerProtocol
