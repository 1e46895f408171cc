/*
 * Runs a connection with blocking calls on two threads. The receive thread connects and shakes
 * hands, then starts the send thread and reads frames itself. `sendData` merely appends to
 * `sendBuffer`; the send thread takes the whole buffer, encrypts it and sends it. Whichever loop
 * ends first calls `close`, whose flag `ended` and notification wake the other one, so that the
 * receive thread can join it and set the state Stopped.
 */
#include "game/net/connection/ThreadedConnection.hpp"

#include "engine/net/Deadline.hpp"
#include "engine/net/Socket.hpp"
#include "engine/net/ThreadGroup.hpp"
#include "game/framework/core/Log.hpp"

#include <algorithm>
#include <system_error>
#include <thread>

namespace Network {

namespace {

constexpr int sendTimeoutMillis = 5000;

// Returns the result of `step`, or false if it throws. Socket errors are normal on a phone, so they are not logged.
template <class Step> bool survives(std::int32_t connectionId, Step step) {
  // An exception that leaves a thread's function terminates the program, so the work of both
  // threads runs in here. `system_error` must be caught first because it is a `std::exception`
  // itself.
  try {
    return step();
  } catch (const std::system_error&) {
    return false;
  } catch (const std::exception& exception) {
    Log::WriteError(std::string("exception ") + exception.what() + " conId " + std::to_string(connectionId) +
                    " stack " + engine::currentExceptionStack());
    return false;
  }
}

}  // namespace

ThreadedConnection::ThreadedConnection(Setup setup_)
    : Connection(std::move(setup_), State::NotConnected, maxFrameLen) {}

std::shared_ptr<ThreadedConnection> ThreadedConnection::start(Setup setup, engine::ThreadGroup& threads) {
  std::shared_ptr<ThreadedConnection> attempt;
  try {
    attempt.reset(new ThreadedConnection(std::move(setup)));
    threads.start([attempt] { attempt->runReceiveThread(); });
    return attempt;
  } catch (const std::system_error& error) {
    // Position 0 means that creating the object failed, 1 that the object existed but its thread
    // could not be started.
    Log::WriteError(
        std::string("ThreadedConnection create thread fail at pos ") + (attempt ? "1 " : "0 ") + error.what());
    return nullptr;
  }
}

bool ThreadedConnection::sendData(std::span<const std::uint8_t> bytes) {
  const std::scoped_lock lock(_sendBufferLock);
  // `close` ends the state under the same lock, so nothing is appended after the end. A result of
  // true means that the bytes are buffered, not that they were sent.
  if (getState() != State::Encrypted) return false;
  sendBuffer.insert(sendBuffer.end(), bytes.begin(), bytes.end());
  sendThreadReset.notify_one();
  return true;
}

void ThreadedConnection::close() {
  const std::scoped_lock lock(_sendBufferLock);
  // The state must change under the lock. Otherwise the send thread could check its condition,
  // miss the notification and then sleep on.
  markEnded();
  ended.set();
  sendThreadReset.notify_one();
}

// --- the receive thread

void ThreadedConnection::runReceiveThread() {
  survives(id, [this] {
    engine::Socket socket(engine::Socket::Kind::Tcp, setup.ip, setup.port);
    if (connect(socket)) exchangeFrames(socket);
    return true;
  });
  // Also covers a failed connect and an exception. When the state becomes Stopped, the send thread
  // has been joined if it ever ran.
  close();
  advance(State::Disconnected, State::Stopped);
}

bool ThreadedConnection::connect(engine::Socket& socket) {
  if (!socket.connect(setup.connectTimeoutMillis, ended)) return false;
  simulateDelay();
  if (!setup.encrypted) return advance(State::NotConnected, State::Encrypted);
  if (!advance(State::NotConnected, State::Handshake)) return false;
  setup.listener->addMessage(MessageType::ConnectOkStartHandshake, 0);

  // The handshake has a `survives` of its own, so an exception counts as a failed handshake
  // instead of skipping the next line.
  const bool shaken = survives(id, [&] { return shakeHands(socket); });
  // The count is shared by all attempts. With the default limit of 5000 ms, two failures in a row
  // give the next handshake 7000 ms, and five or more give it 10000 ms.
  handshakeFailures = shaken ? 0 : std::min(handshakeFailures + 1, 5);
  return shaken && advance(State::Handshake, State::Encrypted);
}

bool ThreadedConnection::shakeHands(engine::Socket& socket) {
  using Progress = engine::TlsClient::Progress;
  simulateDelay();
  // One deadline covers the whole handshake: otherwise a peer that sends a byte now and then could keep the attempt
  // alive for hours.
  const engine::Deadline deadline(setup.handshakeTimeoutMillis + handshakeFailures * 1000);
  Progress progress = Progress::WantsData;
  std::vector<std::uint8_t> flight = beginHandshake();
  while (socket.send(flight, deadline.millisecondsLeft(), ended)) {
    // Checked after the send, because the flight that was made together with the final progress
    // still has to reach the server.
    if (progress != Progress::WantsData) return progress == Progress::Done;
    const auto bytes = ReadFromSocket(socket, deadline.millisecondsLeft());
    if (!bytes || bytes->empty() || hasEnded() || deadline.millisecondsLeft() <= 0) break;
    flight = continueHandshake(*bytes, progress);
  }
  return false;
}

void ThreadedConnection::exchangeFrames(engine::Socket& socket) {
  // Each loop closes the connection when it ends, whether by returning or by an exception. Without
  // this, the other loop would run on and `join` would wait for it.
  const auto runUntilTheEnd = [this, &socket](void (ThreadedConnection::*loop)(engine::Socket&)) {
    survives(id, [&] { return (this->*loop)(socket), true; });
    close();
  };
  std::thread sendThread;
  try {
    sendThread = std::thread(runUntilTheEnd, &ThreadedConnection::sendFrames);
  } catch (const std::system_error& error) {
    return Log::WriteError(std::string("ThreadedConnection send thread create fail at pos 0 ") + error.what());
  }
  runUntilTheEnd(&ThreadedConnection::receiveFrames);
  sendThread.join();
  // Sent after the join, when no other thread writes to the socket. The time limit of 0 keeps a
  // server that no longer reads from delaying the end.
  socket.send(closeNotice(), 0, ended);
}

void ThreadedConnection::receiveFrames(engine::Socket& socket) {
  if (!readData({})) return;  // reads data that came with the end of the handshake
  while (!hasEnded()) {
    const auto bytes = ReadFromSocket(socket, 60'000);
    // A minute of silence is no error here; the loop checks for the end and waits again.
    if (!bytes) continue;
    simulateDelay();
    if (bytes->empty() || !readData(*bytes)) return;
  }
}

// Returns nullopt if nothing arrived in time, and an empty span if the server closed the connection. The span stays
// valid until the next call.
std::optional<std::span<const std::uint8_t>> ThreadedConnection::ReadFromSocket(
    engine::Socket& socket, int timeoutMillis) {
  const auto count = socket.receive(readBytes, timeoutMillis, ended);
  if (!count) return std::nullopt;
  return std::span(readBytes).first(*count);
}

// --- the send thread

void ThreadedConnection::sendFrames(engine::Socket& socket) {
  for (std::vector<std::uint8_t> frames;; frames.clear()) {
    {
      std::unique_lock lock(_sendBufferLock);
      sendThreadReset.wait(lock, [this] { return !sendBuffer.empty() || hasEnded(); });
      // Swapping keeps the lock short: encrypting and sending happen outside it, so a slow network
      // does not block `sendData`. `frames` was cleared but kept its memory, which `sendBuffer`
      // now reuses.
      frames.swap(sendBuffer);
    }
    // The wait ends without data only when the connection has ended. Data buffered before the end
    // is taken first.
    if (frames.empty()) return;
    simulateDelay();
    const auto bytes = encrypt(frames);
    if (!bytes || !socket.send(*bytes, sendTimeoutMillis, ended)) return;
    // Frames that arrive during this pause collect in `sendBuffer` and go out together. `close`
    // cuts the pause short.
    ended.wait(sleepAfterSend);
  }
}

}  // namespace Network
