#pragma once

#include "game/net/connection/Connection.hpp"

#include <memory>

namespace engine {
class AsyncSocket;
class IoThread;
}  // namespace engine

namespace Network {

// An attempt without threads of its own: each completed socket operation begins the next. It goes from Connecting over
// Handshake to Encrypted and ends as Disconnected; its owner watches the time.
class ServerConnection : public Connection, public std::enable_shared_from_this<ServerConnection> {
public:
  static constexpr std::int32_t maxFrameLen = 102'400;  // what is longer must come as a large transfer

  // The pending operations keep it alive. None when no socket can be had or the address is unreachable.
  static std::shared_ptr<ServerConnection> start(Setup setup, engine::IoThread& thread);

  bool sendData(std::span<const std::uint8_t> bytes) override;
  void close() override;

  std::int32_t numWritesOngoing() const { return _writesOngoing; }
  // Since it entered its state; every received byte enters Encrypted anew.
  std::int64_t millisInState() const;

  // The main thread keeps these.
  std::int64_t ticksLastPing = 0;
  bool startsAgain = false;  // its handshake took too long

private:
  ServerConnection(Setup setup, std::shared_ptr<engine::AsyncSocket> socket);

  bool enter(State from, State to);
  void OnConnectCallback(bool connected);
  void OnAuthenticateCallback(std::span<const std::uint8_t> bytes);
  void OnReceiveCallback(std::span<const std::uint8_t> bytes);
  void OnSendCallback() { --_writesOngoing; }
  void setupReceiveCallback();
  void reportCorruptFrame(std::int32_t length, const std::string& hex) override;

  const std::shared_ptr<engine::AsyncSocket> socket;
  std::mutex writeLock;  // records must leave in the order in which they were made
  std::atomic<std::int32_t> _writesOngoing = 0;
  std::atomic<std::int64_t> ticksEnterState;
};

}  // namespace Network
