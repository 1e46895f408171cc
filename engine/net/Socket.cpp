/*
 * Wraps a non-blocking system socket. The functions that take a time limit are built from those
 * that do not wait: they try the operation and, if it cannot go on, sleep in waitFor() until the
 * socket is ready, the time is over or the stop flag is set. Errors of the system become
 * exceptions, while "not now" is an ordinary result.
 */
#include "engine/net/Socket.hpp"

#include "engine/net/Deadline.hpp"
#include "engine/net/WakeFlag.hpp"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <cstring>
#include <system_error>

namespace engine {

namespace {

[[noreturn]] void failWith(int error, const char* step) {
  throw std::system_error(error, std::generic_category(), step);
}

// An interrupted call moved no data either, so callers treat it like a full or empty buffer and
// try again.
bool wouldWait() { return errno == EAGAIN || errno == EINTR; }

// An error on the socket also counts as ready: the next operation reports it.
bool waitFor(int descriptor, short event, const Deadline& deadline, const WakeFlag& stop) {
  pollfd both[] = {{descriptor, event}, {stop.descriptor(), POLLIN}};
  for (;;) {
    const int left = deadline.millisecondsLeft();
    // Checked before each poll, because a negative time would make poll wait forever. The time is
    // computed anew each turn, so signals do not prolong the wait.
    if (left <= 0 || stop.isSet()) return false;
    if (poll(both, 2, left) < 0 && errno != EINTR) failWith(errno, "poll");
    // If only the stop flag woke poll, the next turn sees it and returns false.
    if (both[0].revents != 0) return true;
  }
}

}  // namespace

Socket::Socket(Kind kind, const IpAddress& address, std::uint16_t port)
    : address_(address),
      port_(port),
      descriptor_(socket(address.isV6() ? AF_INET6 : AF_INET,
          (kind == Kind::Tcp ? SOCK_STREAM : SOCK_DGRAM) | SOCK_NONBLOCK | SOCK_CLOEXEC,
          0)) {
  // The destructor does not run after this, so it never sees a negative descriptor.
  if (descriptor_ < 0) failWith(errno, "socket");
  if (kind != Kind::Tcp) return;
  constexpr int on = 1, leastBuffer = 102'400;
  setsockopt(descriptor_, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  int buffer = 0;
  socklen_t size = sizeof buffer;
  // A larger buffer is left alone, since setting a size turns off the automatic tuning of Linux.
  if (getsockopt(descriptor_, SOL_SOCKET, SO_RCVBUF, &buffer, &size) == 0 && buffer < leastBuffer)
    setsockopt(descriptor_, SOL_SOCKET, SO_RCVBUF, &leastBuffer, sizeof leastBuffer);
}

Socket::~Socket() {
  // Closing a socket with unread bytes would reset the connection and lose what is still on its way.
  shutdown(descriptor_, SHUT_WR);
  char unread[16384];
  // Reads at most 64 * 16,384 bytes, which is 1 MiB, so a peer that keeps sending cannot hold up
  // the destructor.
  for (int reads = 0; reads < 64 && recv(descriptor_, unread, sizeof unread, 0) > 0; ++reads) {}
  close(descriptor_);
}

void Socket::beginConnect() {
  sockaddr_in v4{AF_INET, htons(port_)};
  sockaddr_in6 v6{AF_INET6, htons(port_)};
  // The address is already in network byte order; only the port needs htons.
  std::memcpy(address_.isV6() ? static_cast<void*>(&v6.sin6_addr) : &v4.sin_addr,
      address_.bytes().data(),
      address_.bytes().size());
  const int result = address_.isV6() ? ::connect(descriptor_, reinterpret_cast<const sockaddr*>(&v6), sizeof v6)
                                     : ::connect(descriptor_, reinterpret_cast<const sockaddr*>(&v4), sizeof v4);
  // EINPROGRESS is the normal case for TCP: the handshake goes on, and finishConnect() fetches its
  // outcome.
  if (result != 0 && errno != EINPROGRESS) failWith(errno, "connect");
}

void Socket::finishConnect() {
  int error = 0;
  socklen_t size = sizeof error;
  // The system stores the outcome of the handshake here, as connect() has long returned.
  getsockopt(descriptor_, SOL_SOCKET, SO_ERROR, &error, &size);
  if (error != 0) failWith(error, "connect");
}

std::size_t Socket::sendNow(std::span<const std::uint8_t> bytes) {
  // Without MSG_NOSIGNAL, sending on a broken connection would raise SIGPIPE, which ends the
  // process by default.
  const ssize_t sent = ::send(descriptor_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
  if (sent < 0 && !wouldWait()) failWith(errno, "send");
  return sent < 0 ? 0 : static_cast<std::size_t>(sent);
}

std::optional<std::size_t> Socket::receiveNow(std::span<std::uint8_t> buffer) {
  const ssize_t count = recv(descriptor_, buffer.data(), buffer.size(), 0);
  if (count >= 0) return static_cast<std::size_t>(count);
  if (!wouldWait()) failWith(errno, "receive");
  return std::nullopt;
}

bool Socket::connect(int milliseconds, const WakeFlag& stop) {
  beginConnect();
  // A refused connection also ends the wait with true, and finishConnect() then throws.
  if (!waitFor(descriptor_, POLLOUT, Deadline(milliseconds), stop)) return false;
  finishConnect();
  return true;
}

bool Socket::send(std::span<const std::uint8_t> bytes, int milliseconds, const WakeFlag& stop) {
  const Deadline deadline(milliseconds);
  while (!bytes.empty()) {
    // A full send buffer accepts only a part: of 150,000 bytes perhaps 100,000, and the loop
    // continues with the other 50,000. All parts share one deadline.
    bytes = bytes.subspan(sendNow(bytes));
    if (!bytes.empty() && !waitFor(descriptor_, POLLOUT, deadline, stop)) return false;
  }
  return true;
}

std::optional<std::size_t> Socket::receive(std::span<std::uint8_t> buffer, int milliseconds, const WakeFlag& stop) {
  const Deadline deadline(milliseconds);
  do {
    // Tried before the first wait, so bytes that are already there are returned even with a limit
    // of 0.
    if (const auto count = receiveNow(buffer)) return count;
  } while (waitFor(descriptor_, POLLIN, deadline, stop));
  return std::nullopt;
}

}  // namespace engine
