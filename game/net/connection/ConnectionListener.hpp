#pragma once

#include "engine/base/Enum.hpp"

#include <cstdint>

namespace Network {

class Connection;
struct Packet;

// clang-format off
ENUM(MessageType, std::int32_t,
     None, Encrypted, Disconnected, VersionOk, Ping, ConnectOkStartHandshake, WaitingForMoreData, UpdateRequired,
     UdpReply, TcpReply, Max)
// clang-format on

// An event of the connection.
struct Message {
  MessageType myType{};
  // Encrypted: the ticks when the attempt began. Ping: the ticks of the round trip. WaitingForMoreData: the number of
  // missing bytes. UdpReply, TcpReply: 1 for the reply to a ping, 0 for a list of gateways.
  std::int64_t data = 0;
};

// The network threads reach the game only through this interface.
class ConnectionListener {
public:
  virtual void addMessage(MessageType type, std::int64_t data) = 0;
  // Called for each valid packet, on the receiving thread of `connection`.
  virtual void addPacket(Connection& connection, Packet packet) = 0;

protected:
  ~ConnectionListener() = default;
};

}  // namespace Network
