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

// Something that happened to the connection.
struct Message {
  MessageType myType{};
  // Encrypted: the ticks when the attempt began. Ping: those of the round trip. WaitingForMoreData: missing bytes.
  // UdpReply, TcpReply: 1 for a ping, 0 for a list.
  std::int64_t data = 0;
};

// The only way from the threads of the network into the game.
class ConnectionListener {
public:
  virtual void addMessage(MessageType type, std::int64_t data) = 0;
  // A valid one, on the thread that receives for this connection.
  virtual void addPacket(Connection& connection, Packet packet) = 0;

protected:
  ~ConnectionListener() = default;
};

}  // namespace Network
