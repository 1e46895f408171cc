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

// A TCP socket whose operations return at once and complete on an IoThread. Any thread.
class AsyncSocket {
public:
  using Done = std::function<void(bool succeeded)>;
  // No bytes: the connection has ended.
  using Received = std::function<void(std::span<const std::uint8_t> bytes)>;

  // Throws std::system_error, also when it is refused at once.
  void beginConnect(Done done);
  // At most one may be pending.
  void beginRead(Received received);
  // Writes leave in their order.
  void beginWrite(std::vector<std::uint8_t> bytes, Done done = {});
  // Sends what can leave without waiting; everything else that is pending completes as failed. What is begun from now
  // on is dropped, without a callback.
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
  // False once it is closed.
  bool serve(bool isReady);
  void serveConnect();
  void serveWrites();
  void serveRead();
  void failPending();

  std::optional<Socket> socket_;
  const std::shared_ptr<WakeFlag> wake_;
  std::mutex mutex_;  // guards the rest; never held during a callback
  Done connecting_;
  Received reading_;
  std::deque<Write> writes_;
  bool closing_ = false;
};

// One thread that serves any number of sockets.
class IoThread {
public:
  IoThread();
  // Closes the sockets; no callback comes after it.
  ~IoThread();

  // Served until it is closed. Throws std::system_error.
  std::shared_ptr<AsyncSocket> open(const IpAddress& address, std::uint16_t port);

private:
  void run();

  const std::shared_ptr<WakeFlag> wake_;
  std::mutex mutex_;                                  // guards the next two
  std::vector<std::shared_ptr<AsyncSocket>> opened_;  // for the thread to take over
  bool ending_ = false;
  std::thread thread_;
};

}  // namespace engine
