/*
 * Carries what doesn't depend on how the socket is driven: the state, the TLS stream and the
 * cutting of received bytes into frames. `readData` decrypts into `unread`, `readPackets` finds
 * the whole frames there, and `readFrame` builds a packet from each for the listener. `joinChunk`
 * collects the chunks of a large transfer and sends the result through `readPackets` again.
 * Sending and receiving share the TLS stream, so each access holds `_sslLock`; the receive buffers
 * have no lock and belong to the receiving thread.
 */
#include "game/net/connection/Connection.hpp"

#include "engine/base/Hex.hpp"
#include "game/framework/core/Log.hpp"
#include "game/net/packets/Packet.hpp"
#include "game/net/packets/SessionPackets.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/ByteData.hpp"
#include "game/util/text/StringExtensions.hpp"

#include <algorithm>
#include <utility>

namespace Network {

namespace {

// Atomic, so that connections made on different threads get different ids. The first id is 1.
std::atomic<std::int32_t> idCounter = 0;

// Error reports leave the device, so a frame that may hold a token or a password is logged with its header only.
std::string frameHex(std::span<const std::uint8_t> frame, PacketID id, std::size_t most) {
  if (id == PacketID::Version || id == PacketID::LoginClient || id == PacketID::SomeLogin || id == PacketID::Large)
    most = Packet::minLen;
  std::string text;
  for (const std::uint8_t byte : frame.first(std::min(frame.size(), most))) engine::appendHex(text, byte);
  return stringExtensions::ToUpper(text);
}

}  // namespace

Connection::Connection(Setup setup_, State first, std::int32_t longestFrame_)
    : setup(std::move(setup_)),
      id(++idCounter),
      ticksStart(Tools::getTicks()),
      m_state(first),
      longestFrame(longestFrame_) {}

void Connection::markEnded() {
  // `Stopped` must not be overwritten. A failed exchange loads the current state into `now`, so
  // the loop tests again what another thread has just set.
  for (State now = getState(); now != State::Stopped && !m_state.compare_exchange_weak(now, State::Disconnected);) {}
}

// --- TLS

std::vector<std::uint8_t> Connection::beginHandshake() {
  const std::scoped_lock lock(_sslLock);
  // Only the output matters here; `continueHandshake` reports the progress.
  ssl.emplace(setup.hostName, setup.verify).handshake();
  return ssl->takeOutput();
}

std::vector<std::uint8_t> Connection::continueHandshake(
    std::span<const std::uint8_t> received, engine::TlsClient::Progress& progress) {
  const std::scoped_lock lock(_sslLock);
  ssl->feed(received);
  progress = ssl->handshake();
  return ssl->takeOutput();
}

std::optional<std::vector<std::uint8_t>> Connection::encrypt(std::span<const std::uint8_t> frames) {
  if (!setup.encrypted) return std::vector(frames.begin(), frames.end());
  // One lock covers the write and the taking of its output, so no other thread can take these
  // records in between.
  const std::scoped_lock lock(_sslLock);
  if (!ssl || !ssl->write(frames)) return std::nullopt;
  return ssl->takeOutput();
}

std::vector<std::uint8_t> Connection::closeNotice() {
  const std::scoped_lock lock(_sslLock);
  if (!ssl) return {};
  ssl->writeCloseNotice();
  return ssl->takeOutput();
}

std::optional<std::size_t> Connection::decrypt(std::span<std::uint8_t> plaintext) {
  const std::scoped_lock lock(_sslLock);
  return ssl->read(plaintext);
}

// --- frames

bool Connection::readData(std::span<const std::uint8_t> bytes) {
  const auto take = [this](std::span<const std::uint8_t> plaintext) {
    // The new bytes go behind the rest of the last read, which completes a frame that was split
    // over several reads.
    unread->insert(unread->end(), plaintext.begin(), plaintext.end());
    return readPackets(unread, longestFrame);
  };
  if (!setup.encrypted) return take(bytes);
  {
    // The lock must be free again before the loop, because `decrypt` takes it itself and
    // std::mutex is not recursive. The same holds for a listener that sends an answer while it
    // handles a packet.
    const std::scoped_lock lock(_sslLock);
    ssl->feed(bytes);
  }
  std::uint8_t record[16384];
  while (const auto count = decrypt(record)) {
    // A count of 0 means that nothing more can be read until further bytes arrive. No value at all
    // ends the loop and tells the caller to close.
    if (*count == 0) return true;
    if (!take({record, *count})) return false;
  }
  return false;
}

// Leaves an incomplete last frame in `buffer`.
bool Connection::readPackets(const Bytes& buffer, std::int32_t longest) {
  ByteData header(buffer);
  std::int32_t start = 0;
  while (header.len - start >= Packet::minLen) {
    // Handling the previous frame may have closed the connection; the frames after it must then
    // not reach the listener.
    if (hasEnded()) return false;
    header.pos = start;
    const std::int32_t length = header.readInt32();
    const std::int16_t packetId = header.readInt16();
    // The length includes the header. A length of 0 would leave `start` where it is and the loop
    // would never end.
    if (length < Packet::minLen || length > longest) {
      reportCorruptFrame(length, frameHex(std::span(*buffer).subspan(start), PacketID{packetId}, Packet::minLen));
      return false;
    }
    // With 100 bytes received of a frame of 250, `missing` is 150.
    if (const std::int32_t missing = length - (header.len - start); missing > 0) {
      setup.listener->addMessage(MessageType::WaitingForMoreData, missing);
      break;
    }
    readFrame(buffer, start, length, packetId);
    start += length;
  }
  // Erasing once after the loop moves the remaining bytes only once, however many frames were
  // read.
  buffer->erase(buffer->begin(), buffer->begin() + start);
  return true;
}

void Connection::readFrame(const Bytes& buffer, std::int32_t offset, std::int32_t length, std::int16_t packetId) {
  using std::to_string;
  // A constant, because looking up the stack is slow when many frames are bad.
  constexpr std::string_view stack = "Connection::readFrame";
  const auto dump = [&](std::size_t most) {
    return " buffer hex " + frameHex(std::span(*buffer).subspan(offset, length), PacketID{packetId}, most) + " conId " +
           to_string(id);
  };
  std::optional<Packet> packet = buildPacket(buffer, length, PacketID{packetId}, offset);
  if (!packet)
    return Log::WriteError(
        "unexpected packet received " + to_string(packetId) + " len " + to_string(length) + dump(50), stack);
  if (!packet->m_valid)
    return Log::WriteError("invalid packet received " + to_string(packetId) + " valid False needLen " +
                               to_string(length) + " gotLen " + to_string(packet->m_len) + dump(100),
        stack);

  // Set after both checks, so that a bad frame is no sign of life.
  heard = true;
  if (packet->m_id == PacketID::Pong && packet->as<PacketPong>().ticks >= PacketPing::PacketPingValidTicksMin) {
    const std::int64_t roundTrip = Tools::getTicks() - packet->as<PacketPong>().ticks;
    // 10'000 ticks are one millisecond: 450'000 ticks are stored as 45, while the listener gets
    // the ticks.
    lastPing = roundTrip / 10'000;
    setup.listener->addMessage(MessageType::Ping, roundTrip);
  }
  // This moves the packet away, so whatever reads it must come before.
  setup.listener->addPacket(*this, std::move(*packet));
}

void Connection::joinChunk(std::span<const std::uint8_t> chunk, bool isLast) {
  if (!m_largePacketData) m_largePacketData = makeBytes();
  // `readingJoined` is true while the frames of a finished transfer are handled, so a chunk found
  // among them is a nested transfer.
  if (readingJoined || m_largePacketData->size() + chunk.size() > longestTransfer) {
    Log::WriteError(
        std::string("large packet ") + (readingJoined ? "nested" : "too long") + " conId " + std::to_string(id));
    return close();
  }
  m_largePacketData->insert(m_largePacketData->end(), chunk.begin(), chunk.end());
  if (!isLast) return;
  readingJoined = true;
  // The member is null again before the frames are read, so `isJoining` is already false for them.
  // The larger limit lets a single frame fill the whole transfer.
  if (!readPackets(std::exchange(m_largePacketData, nullptr), longestTransfer)) close();
  readingJoined = false;
}

}  // namespace Network
