/*
 * Runs TCP connects, reads and writes on one thread that sleeps in poll. The begin functions only
 * record work under the socket's mutex and set the wake flag shared with the thread, though a
 * connect is already started by the caller. The thread then asks each socket which events it
 * wants, polls, and lets each serve its writes and then its connect or read. A closed socket fails
 * what is left and is dropped from the thread's list.
 */
#include "engine/net/AsyncSocket.hpp"

#include "engine/base/Log.hpp"
#include "engine/net/WakeFlag.hpp"

#include <poll.h>
#include <system_error>
#include <utility>

namespace engine {

namespace {

template <class Step> bool succeeds(Step step) {
  try {
    step();
    return true;
  } catch (const std::system_error&) {
    return false;
  }
}

// An exception that left a callback would end the thread, and with it the program, so it is logged
// here.
template <class Callback, class Result> void complete(const Callback& callback, Result result) {
  try {
    if (callback) callback(result);
  } catch (...) {
    logCurrentException("a socket's callback");
  }
}

}  // namespace

AsyncSocket::AsyncSocket(const IpAddress& address, std::uint16_t port, std::shared_ptr<WakeFlag> wake)
    : socket_(std::in_place, Socket::Kind::Tcp, address, port),
      wake_(std::move(wake)) {}

void AsyncSocket::beginConnect(Done done) {
  const std::scoped_lock lock(mutex_);
  // Must come before the use of socket_, which failPending() empties once closing_ is set.
  if (closing_) return;
  // If this throws, connecting_ stays empty and the callback is never called.
  socket_->beginConnect();
  connecting_ = std::move(done);
  wake_->set();
}

void AsyncSocket::beginRead(Received received) {
  const std::scoped_lock lock(mutex_);
  if (!closing_) reading_ = std::move(received);
  wake_->set();
}

void AsyncSocket::beginWrite(std::vector<std::uint8_t> bytes, Done done) {
  const std::scoped_lock lock(mutex_);
  if (!closing_) writes_.push_back({std::move(bytes), std::move(done)});
  wake_->set();
}

void AsyncSocket::close() {
  const std::scoped_lock lock(mutex_);
  closing_ = true;
  wake_->set();
}

// --- called on the IoThread

short AsyncSocket::wantedEvents() {
  const std::scoped_lock lock(mutex_);
  return static_cast<short>((connecting_ || !writes_.empty() ? POLLOUT : 0) | (reading_ ? POLLIN : 0));
}

bool AsyncSocket::serve(bool isReady) {
  std::unique_lock lock(mutex_);
  // Both are read once, so that this round acts on one state. A close() that comes later has set
  // the wake flag and is handled in the next round.
  const bool isClosing = closing_, isConnecting = bool(connecting_);
  lock.unlock();
  // Writes queued during a connect wait for its end. On closing they get this last chance before
  // failPending().
  if (!isConnecting) serveWrites();
  if (isClosing)
    failPending();
  else if (isReady)
    isConnecting ? serveConnect() : serveRead();
  return !isClosing;
}

void AsyncSocket::serveConnect() {
  std::unique_lock lock(mutex_);
  const Done done = std::exchange(connecting_, {});
  lock.unlock();
  complete(done, succeeds([this] { socket_->finishConnect(); }));
}

void AsyncSocket::serveWrites() {
  for (;;) {
    std::unique_lock lock(mutex_);
    if (writes_.empty()) return;
    Write& next = writes_.front();
    // The reference stays valid because beginWrite() needs the same mutex, which is held while
    // sending.
    const bool good = succeeds([&] { next.sent += socket_->sendNow(std::span(next.bytes).subspan(next.sent)); });
    // A partial write stays in front: if 60,000 of 100,000 bytes went out, the next round
    // continues at byte 60,000. A failed one is removed and reported, and the loop goes on to the
    // next.
    if (good && next.sent < next.bytes.size()) return;
    const Done done = std::move(next.done);
    writes_.pop_front();
    lock.unlock();
    complete(done, good);
  }
}

void AsyncSocket::serveRead() {
  std::unique_lock lock(mutex_);
  if (!reading_) return;
  std::uint8_t buffer[32768];
  // The 0 remains if receiveNow() throws, so a failed connection is reported like an ended one.
  // With nullopt nothing has arrived, and the read stays pending.
  std::optional<std::size_t> count = 0;
  succeeds([&] { count = socket_->receiveNow(buffer); });
  if (!count) return;
  // Cleared before the callback runs, so that the callback can begin the next read.
  const Received received = std::exchange(reading_, {});
  lock.unlock();
  complete(received, std::span<const std::uint8_t>(buffer, *count));
}

void AsyncSocket::failPending() {
  std::unique_lock lock(mutex_);
  socket_.reset();
  const Done connecting = std::exchange(connecting_, {});
  const Received reading = std::exchange(reading_, {});
  const std::deque<Write> writes = std::exchange(writes_, {});
  lock.unlock();
  complete(connecting, false);
  complete(reading, std::span<const std::uint8_t>());
  for (const Write& write : writes) complete(write.done, false);
}

// thread_ is the last member, so the mutex and the list exist before run() starts to use them.
IoThread::IoThread() : wake_(std::make_shared<WakeFlag>()), thread_([this] { run(); }) {}

IoThread::~IoThread() {
  {
    const std::scoped_lock lock(mutex_);
    ending_ = true;
  }
  wake_->set();
  thread_.join();
}

std::shared_ptr<AsyncSocket> IoThread::open(const IpAddress& address, std::uint16_t port) {
  const std::shared_ptr<AsyncSocket> socket(new AsyncSocket(address, port, wake_));
  const std::scoped_lock lock(mutex_);
  // This does not wake the thread. The socket is taken over at the next wake-up, which its begin
  // functions cause.
  opened_.push_back(socket);
  return socket;
}

void IoThread::run() {
  std::vector<std::shared_ptr<AsyncSocket>> sockets;
  std::vector<pollfd> waits;
  for (bool last = false; !last;) {
    waits.clear();
    for (const auto& socket : sockets) {
      const short events = socket->wantedEvents();
      // poll skips negative descriptors. A socket that wants nothing could otherwise report a
      // hang-up again and again and keep the thread busy.
      waits.push_back({events != 0 ? socket->socket_->descriptor() : -1, events});
    }
    const std::size_t polled = waits.size();
    waits.push_back({wake_->descriptor(), POLLIN});
    poll(waits.data(), waits.size(), -1);
    // Reset before the shared state is read: a flag set after this ends the next poll at once,
    // while a later reset could lose it.
    wake_->reset();
    {
      const std::scoped_lock lock(mutex_);
      sockets.insert(sockets.end(), opened_.begin(), opened_.end());
      opened_.clear();
      last = ending_;
    }
    for (std::size_t i = 0; i < sockets.size(); ++i) {
      if (last) sockets[i]->close();
      // Sockets taken over in this round have no entry in waits, so they count as not ready.
      if (!sockets[i]->serve(i < polled && waits[i].revents != 0)) sockets[i] = nullptr;
    }
    std::erase(sockets, nullptr);
  }
}

}  // namespace engine
