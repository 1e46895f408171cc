#pragma once

#include "game/net/connection/Connection.hpp"

#include <memory>

namespace engine {
class AsyncSocket;
class IoThread;
}  // namespace engine

namespace Network {

// A connection without threads of its own: each completed socket operation starts the next one. Its state goes from
// Connecting over Handshake to Encrypted and ends as Disconnected. NetworkClient checks the time limits.
class ServerConnection : public Connection, public std::enable_shared_from_this<ServerConnection> {
public:
  static constexpr std::int32_t maxFrameLen = 102'400;  // bytes; longer data must come as a large transfer

  // The pending operations keep the object alive. Returns null if no socket is available or the address is unreachable.
  static std::shared_ptr<ServerConnection> start(Setup setup, engine::IoThread& thread);

  bool sendData(std::span<const std::uint8_t> bytes) override;
  void close() override;

  std::int32_t numWritesOngoing() const { return _writesOngoing; }
  // Milliseconds since the state began. In the state Encrypted, all received data restarts this time.
  std::int64_t millisInState() const;

  // Only the main thread uses these.
  std::int64_t ticksLastPing = 0;
  bool startsAgain = false;  // the handshake took too long, so NetworkClient starts the attempt again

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
  std::mutex writeLock;  // TLS records must be sent in the order in which they were encrypted
  std::atomic<std::int32_t> _writesOngoing = 0;
  std::atomic<std::int64_t> ticksEnterState;
};

}  // namespace Network
