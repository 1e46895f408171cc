#pragma once

#include "engine/net/WakeFlag.hpp"
#include "game/net/connection/Connection.hpp"

#include <array>
#include <condition_variable>
#include <memory>
#include <vector>

namespace engine {
class Socket;
class ThreadGroup;
}  // namespace engine

namespace Network {

// A connection with two threads of its own: one connects, does the TLS handshake and receives; the other sends. Its
// state goes from NotConnected over Handshake to Encrypted. Disconnected ends both threads, and then the state is
// Stopped.
class ThreadedConnection : public Connection {
public:
  static constexpr std::int32_t maxFrameLen = 9'830'400;
  // The number of failed handshakes in a row, at most 5. Each one gives the next handshake another second.
  static inline std::atomic<std::int32_t> handshakeFailures = 0;

  // The threads keep the object alive. Returns null and logs an error if they cannot be started.
  static std::shared_ptr<ThreadedConnection> start(Setup setup, engine::ThreadGroup& threads);

  bool sendData(std::span<const std::uint8_t> bytes) override;
  void close() override;

  // In seconds. Only the main thread uses these.
  float timeSinceLastPingAttempt = 0;
  float timeSinceLastAlive = 0;

private:
  explicit ThreadedConnection(Setup setup);

  void runReceiveThread();
  bool connect(engine::Socket& socket);
  bool shakeHands(engine::Socket& socket);
  void exchangeFrames(engine::Socket& socket);
  void receiveFrames(engine::Socket& socket);
  std::optional<std::span<const std::uint8_t>> ReadFromSocket(engine::Socket& socket, int timeoutMillis);
  void sendFrames(engine::Socket& socket);
  void simulateDelay() const { ended.wait(setup.simulateDelayMillis); }

  engine::WakeFlag ended;
  std::array<std::uint8_t, 32768> readBytes;
  std::mutex _sendBufferLock;
  std::condition_variable sendThreadReset;
  std::vector<std::uint8_t> sendBuffer;
};

}  // namespace Network
