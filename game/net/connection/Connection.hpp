#pragma once

#include "engine/net/IpAddress.hpp"
#include "engine/net/TlsClient.hpp"
#include "game/net/connection/ConnectionListener.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <atomic>
#include <cstdint>
#include <mutex>
#include <optional>
#include <span>
#include <string>

namespace Network {

// One attempt to reach a gateway; the first attempt that succeeds becomes the connection. This base class holds what
// both socket modes share: the TLS stream, and splitting the received bytes into packets.
class Connection {
public:
  // `Encrypted` means that frames can be sent, even if encryption is off.
  // clang-format off
  ENUM_IN_CLASS(State, std::int32_t,
                NotConnected, Stopped, ResolvingDNS, NoPolicy, GotPolicy, Connecting, Handshake, Encrypted, Disconnected)
  // clang-format on

  struct Setup {
    engine::IpAddress ip;
    std::uint16_t port = 0;
    ConnectionListener* listener = nullptr;  // must outlive the threads of the attempt
    bool encrypted = true;
    std::string hostName;  // the name that the certificate must bear
    engine::TlsClient::VerifyHook verify;
    // Used only by ThreadedConnection, in real time.
    std::int32_t connectTimeoutMillis = 30'000;
    std::int32_t handshakeTimeoutMillis = 5'000;
    std::int32_t simulateDelayMillis = 0;
  };

  static constexpr std::int32_t longestTransfer = 0x9FFFFF;  // bytes; limits a frame and a joined transfer

  virtual ~Connection() = default;

  const Setup setup;
  const std::int32_t id;                         // "conId" in the log
  const std::int64_t ticksStart;                 // ticks when the attempt began
  std::atomic<std::int64_t> lastPing = -1;       // the last round trip, in milliseconds; -1 before the first
  std::atomic<std::int32_t> sleepAfterSend = 0;  // milliseconds; only ThreadedConnection uses it

  // --- callable from any thread

  State getState() const { return m_state; }
  bool hasEnded() const { return getState() == State::Disconnected || getState() == State::Stopped; }
  // `bytes` must hold whole frames. Returns false unless the state is `Encrypted`.
  virtual bool sendData(std::span<const std::uint8_t> bytes) = 0;
  // Returns at once. Bytes already passed to `sendData` are still sent.
  virtual void close() = 0;
  // Returns whether a valid frame has arrived since the last call.
  bool takeSignOfLife() { return heard.exchange(false); }

  // --- only on the receiving thread

  bool isJoining() const { return m_largePacketData != nullptr; }
  // Appends `chunk` to the large transfer. The last chunk also passes the frames of the whole transfer to the listener.
  // Closes the connection if the transfer gets too long or contains another large transfer.
  void joinChunk(std::span<const std::uint8_t> chunk, bool isLast);

protected:
  Connection(Setup setup, State first, std::int32_t longestFrame);

  // Returns false if the state is not `from`, because the connection was closed meanwhile.
  bool advance(State from, State to) { return m_state.compare_exchange_strong(from, to); }
  void markEnded();

  // Each of these returns the bytes to send next.
  std::vector<std::uint8_t> beginHandshake();
  std::vector<std::uint8_t> continueHandshake(std::span<const std::uint8_t> received, engine::TlsClient::Progress&);
  // Returns nullopt when the TLS stream has ended.
  std::optional<std::vector<std::uint8_t>> encrypt(std::span<const std::uint8_t> frames);
  std::vector<std::uint8_t> closeNotice();

  // Passes each frame that `bytes`, read from the socket, complete to the listener. Returns false if the connection
  // must be closed.
  bool readData(std::span<const std::uint8_t> bytes);
  virtual void reportCorruptFrame(std::int32_t /*length*/, const std::string& /*hex*/) {}

private:
  std::optional<std::size_t> decrypt(std::span<std::uint8_t> plaintext);
  bool readPackets(const Bytes& buffer, std::int32_t longest);
  void readFrame(const Bytes& buffer, std::int32_t offset, std::int32_t length, std::int16_t packetId);

  std::atomic<State> m_state;
  std::atomic<bool> heard = false;
  const std::int32_t longestFrame;

  std::mutex _sslLock;
  std::optional<engine::TlsClient> ssl;

  const Bytes unread = makeBytes();  // the received part of an incomplete frame
  Bytes m_largePacketData;           // the chunks received so far; null outside a large transfer
  bool readingJoined = false;
};

}  // namespace Network
