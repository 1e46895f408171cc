#pragma once

#include "engine/base/Enum.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <functional>
#include <string>

namespace Network {

// How far the connection has come.
ENUM(InternetAccessFlags, std::uint8_t, None, DNS = 1, UDP = 2, TCP = 4, TLS = 8, Login = 16)

// The session with the server. No server is known to it yet, so it stays without a connection.
class NetworkPacketHandler : public engine::Behaviour {
public:
  // With the ticks of the ping.
  using DPingFinished = std::function<void(std::int64_t ticks)>;

  static inline engine::Ref<NetworkPacketHandler> instance;

  InternetAccessFlags internetAccessFlags{};
  struct {
    std::int32_t requestClientConfigsDisconnections = 0;
  } customTimeoutList;

  // Logged in, with the save data of the server received.
  bool canSendPackets() const { return encrypted && saveReceived; }
  // Returns at once.
  void startConnecting() {}
  // False when packets cannot be sent; the callback then never comes. Ticks 0 stand for the present ones.
  bool sendPing(std::int64_t ticks, DPingFinished callback, bool checkTicks);
  virtual void disconnect() { encrypted = false; }
  // Forgets the session.
  virtual void reset();
  // What the server has configured and the database keeps.
  virtual void ApplyAllClientConfigsNow() {}

  // The two letters of a packed code.
  static std::string UnpackIntCountryCode(std::int16_t code);

  void onCreate() override { instance = this; }

protected:
  bool encrypted = false;
  bool saveReceived = false;
};

}  // namespace Network

using Network::InternetAccessFlags;
using Network::NetworkPacketHandler;
