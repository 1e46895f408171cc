#pragma once

#include "engine/net/IpAddress.hpp"

#include <cstdint>
#include <optional>
#include <span>

namespace engine {

class WakeFlag;

// A TCP or UDP socket that is connected to one peer. Every wait has a time limit and ends early when `stop` is set;
// what needs no waiting is done even then. Failures throw std::system_error. One thread may receive while another
// sends.
class Socket {
public:
  enum class Kind : std::uint8_t { Tcp, Udp };

  // A TCP socket sends small pieces without delay, and has a receive buffer of at least 100 KB.
  Socket(Kind kind, const IpAddress& address, std::uint16_t port);
  // Does not wait. The system continues to deliver what was sent.
  ~Socket();
  Socket(const Socket&) = delete;

  // Returns false if there was no answer in time. For UDP it only sets the peer.
  bool connect(int milliseconds, const WakeFlag& stop);
  // Returns false if not everything could be sent in time.
  bool send(std::span<const std::uint8_t> bytes, int milliseconds, const WakeFlag& stop);
  // Receives what has arrived, or one datagram, cut to the size of `buffer`. Returns 0 if the peer has closed the
  // connection, and nullopt if nothing came in time.
  std::optional<std::size_t> receive(std::span<std::uint8_t> buffer, int milliseconds, const WakeFlag& stop);

  // --- the same without waiting, for code that polls `descriptor()`

  void beginConnect();
  // Call it once the socket is writable.
  void finishConnect();
  std::size_t sendNow(std::span<const std::uint8_t> bytes);
  std::optional<std::size_t> receiveNow(std::span<std::uint8_t> buffer);
  int descriptor() const { return descriptor_; }

private:
  const IpAddress address_;
  const std::uint16_t port_;
  const int descriptor_;
};

}  // namespace engine
