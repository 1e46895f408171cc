#pragma once

#include "engine/net/IpAddress.hpp"

#include <cstdint>
#include <optional>
#include <span>

namespace engine {

class WakeFlag;

// A TCP or UDP socket towards one peer. Every wait has a limit and ends early once `stop` is set; what can be done
// without waiting is still done then. Failures throw std::system_error. One thread may receive while another sends.
class Socket {
public:
  enum class Kind : std::uint8_t { Tcp, Udp };

  // TCP sends at once and has at least 100 KB to receive into.
  Socket(Kind kind, const IpAddress& address, std::uint16_t port);
  // Does not wait: the system goes on delivering what was sent.
  ~Socket();
  Socket(const Socket&) = delete;

  // False when there was no answer in time. For UDP it only fixes the peer.
  bool connect(int milliseconds, const WakeFlag& stop);
  // False when not all could be sent in time.
  bool send(std::span<const std::uint8_t> bytes, int milliseconds, const WakeFlag& stop);
  // What has arrived, or one datagram cut to the buffer. 0: the peer has closed; none: nothing came in time.
  std::optional<std::size_t> receive(std::span<std::uint8_t> buffer, int milliseconds, const WakeFlag& stop);

  // --- the same without waiting, for who polls the descriptor

  void beginConnect();
  // Once it can be written to.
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
