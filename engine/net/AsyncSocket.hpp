#pragma once

#include "engine/net/Socket.hpp"

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

class WakeFlag;

// A TCP socket. Its functions return at once, and their work is done on an IoThread, which also calls the callbacks.
// Any thread.
class AsyncSocket {
public:
  using Done = std::function<void(bool succeeded)>;
  // No bytes mean that the connection has ended.
  using Received = std::function<void(std::span<const std::uint8_t> bytes)>;

  // Throws std::system_error, also if the connection is refused at once.
  void beginConnect(Done done);
  // Only one read may be pending.
  void beginRead(Received received);
  // Bytes are sent in the order of the calls.
  void beginWrite(std::vector<std::uint8_t> bytes, Done done = {});
  // Sends what can be sent without waiting. Everything else that is pending completes as failed. Operations that begin
  // later are ignored, and their callbacks are not called.
  void close();

private:
  friend class IoThread;
  struct Write {
    std::vector<std::uint8_t> bytes;
    Done done;
    std::size_t sent = 0;
  };

  AsyncSocket(const IpAddress& address, std::uint16_t port, std::shared_ptr<WakeFlag> wake);
  short wantedEvents();
  // Returns false once the socket is closed.
  bool serve(bool isReady);
  void serveConnect();
  void serveWrites();
  void serveRead();
  void failPending();

  std::optional<Socket> socket_;
  const std::shared_ptr<WakeFlag> wake_;
  std::mutex mutex_;  // guards the members below; never held during a callback
  Done connecting_;
  Received reading_;
  std::deque<Write> writes_;
  bool closing_ = false;
};

// One thread that serves any number of sockets.
class IoThread {
public:
  IoThread();
  // Closes the sockets. No callback runs after the destructor.
  ~IoThread();

  // Opens a socket that is served until it is closed. Throws std::system_error.
  std::shared_ptr<AsyncSocket> open(const IpAddress& address, std::uint16_t port);

private:
  void run();

  const std::shared_ptr<WakeFlag> wake_;
  std::mutex mutex_;                                  // guards the next two members
  std::vector<std::shared_ptr<AsyncSocket>> opened_;  // not yet taken over by the thread
  bool ending_ = false;
  std::thread thread_;
};

}  // namespace engine
