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

// One attempt to reach a gateway and, when it wins, the connection to it. This is what both socket modes share: the TLS
// stream, and cutting what it yields into packets.
class Connection {
public:
  // Encrypted means ready for frames, also without encryption.
  // clang-format off
  ENUM_IN_CLASS(State, std::int32_t,
                NotConnected, Stopped, ResolvingDNS, NoPolicy, GotPolicy, Connecting, Handshake, Encrypted, Disconnected)
  // clang-format on

  struct Setup {
    engine::IpAddress ip;
    std::uint16_t port = 0;
    ConnectionListener* listener = nullptr;  // outlives the threads of the attempt
    bool encrypted = true;
    std::string hostName;  // that the certificate must bear
    engine::TlsClient::VerifyHook verify;
    // For the threaded mode, in real time.
    std::int32_t connectTimeoutMillis = 30'000;
    std::int32_t handshakeTimeoutMillis = 5'000;
    std::int32_t simulateDelayMillis = 0;
  };

  static constexpr std::int32_t longestTransfer = 0x9FFFFF;  // no frame and no joined transfer is longer

  virtual ~Connection() = default;

  const Setup setup;
  const std::int32_t id;                         // "conId" in the log
  const std::int64_t ticksStart;                 // when the attempt began
  std::atomic<std::int64_t> lastPing = -1;       // the last round trip, in milliseconds
  std::atomic<std::int32_t> sleepAfterSend = 0;  // milliseconds; the threaded mode heeds it

  // --- any thread

  State getState() const { return m_state; }
  bool hasEnded() const { return getState() == State::Disconnected || getState() == State::Stopped; }
  // Whole frames; false unless it is Encrypted.
  virtual bool sendData(std::span<const std::uint8_t> bytes) = 0;
  // Returns at once. What was handed to sendData still leaves.
  virtual void close() = 0;
  // Whether a valid frame came since the last call.
  bool takeSignOfLife() { return heard.exchange(false); }

  // --- the receiving thread

  bool isJoining() const { return m_largePacketData != nullptr; }
  // Adds to the large transfer; with its last chunk the frames in it are handed over. Too long a transfer, or one
  // inside another, ends the connection.
  void joinChunk(std::span<const std::uint8_t> chunk, bool isLast);

protected:
  Connection(Setup setup, State first, std::int32_t longestFrame);

  // False when it is not in `from`, for it was closed meanwhile.
  bool advance(State from, State to) { return m_state.compare_exchange_strong(from, to); }
  void markEnded();

  // Each gives the bytes to send next.
  std::vector<std::uint8_t> beginHandshake();
  std::vector<std::uint8_t> continueHandshake(std::span<const std::uint8_t> received, engine::TlsClient::Progress&);
  // None when the stream has ended.
  std::optional<std::vector<std::uint8_t>> encrypt(std::span<const std::uint8_t> frames);
  std::vector<std::uint8_t> closeNotice();

  // Hands over every frame that is whole with these bytes of the socket; false when the connection must end.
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

  const Bytes unread = makeBytes();  // the beginning of a frame
  Bytes m_largePacketData;           // the chunks that have come
  bool readingJoined = false;
};

}  // namespace Network
