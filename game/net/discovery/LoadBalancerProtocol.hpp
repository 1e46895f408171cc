#pragma once

#include "game/net/discovery/Gateway.hpp"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The bytes of a request to a load balancer and of its reply.
namespace Network::LoadBalancerProtocol {

constexpr std::uint8_t loadBalancerVersion = 4;
constexpr std::size_t bytesNeededForPing = 8;  // the length of the reply to a ping; its content does not matter
constexpr std::size_t longestReply = 512;

struct Request {
  std::vector<std::uint8_t> sendBytes;
  std::vector<std::uint8_t>
      sentRandom;  // the random part of `sendBytes`, which is part of the key that masks the reply
};

// Turns "1.2.3" into 0x01010203.
std::uint32_t versionWord(std::string_view applicationVersion);
Request makeRequest(
    bool isPing, std::uint32_t versionWord, std::int16_t networkVersion, std::uint8_t protocol = loadBalancerVersion);

struct Asked {
  const Request& request;
  std::string_view replyKey;
  std::string_view endPoint;  // for the log
  std::string_view ownIp4;    // replaces a gateway's IPv4 address that is missing or valid only in a local network
};

// Reads a reply: the MD5 of the masked payload, a nonce of four bytes, and the masked payload, which is a list of
// gateways in binary or text form. Returns nullopt, and in most cases logs an error, if the reply cannot be read.
std::optional<std::vector<Gateway>> readReply(std::span<const std::uint8_t> reply, const Asked& asked);

}  // namespace Network::LoadBalancerProtocol
