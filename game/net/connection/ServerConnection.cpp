/*
 * Runs a connection as a chain of callbacks: connecting leads to the handshake, or without
 * encryption straight to the frames, and the next read is requested after the data of the last one
 * has been handled. A failed step ends in `close`, which breaks the chain because no further read
 * is requested. `sendData` and `close` share `writeLock`, so the close notice cannot slip in
 * between encrypting a record and queueing it.
 */
#include "game/net/connection/ServerConnection.hpp"

#include "engine/net/AsyncSocket.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"

#include <cstdlib>
#include <system_error>

namespace Network {

ServerConnection::ServerConnection(Setup setup_, std::shared_ptr<engine::AsyncSocket> socket_)
    : Connection(std::move(setup_), State::Connecting, maxFrameLen),
      socket(std::move(socket_)),
      ticksEnterState(ticksStart) {}

std::shared_ptr<ServerConnection> ServerConnection::start(Setup setup, engine::IoThread& thread) {
  std::shared_ptr<ServerConnection> attempt;
  try {
    auto socket = thread.open(setup.ip, setup.port);
    // The constructor is private, which rules out `make_shared`. The shared pointer has to own the
    // object before `beginConnect`, because the callbacks call `shared_from_this`.
    attempt.reset(new ServerConnection(std::move(setup), std::move(socket)));
    attempt->socket->beginConnect([attempt](bool connected) { attempt->OnConnectCallback(connected); });
    return attempt;
  } catch (const std::system_error&) {
    // `attempt` is null if opening the socket threw, and set if `beginConnect` did; then the open
    // socket must be closed.
    if (attempt) attempt->close();
    return nullptr;
  }
}

bool ServerConnection::sendData(std::span<const std::uint8_t> bytes) {
  const std::scoped_lock lock(writeLock);
  auto records = getState() == State::Encrypted ? encrypt(bytes) : std::nullopt;
  if (!records) return false;
  // Counts before the write starts, since the callback may run on the socket thread at once and
  // would take the number below zero.
  ++_writesOngoing;
  socket->beginWrite(std::move(*records), [self = shared_from_this()](bool) { self->OnSendCallback(); });
  return true;
}

void ServerConnection::close() {
  const std::scoped_lock lock(writeLock);
  // A second call does nothing, so a read callback that arrives after the end can call `close`
  // again without another notice being written.
  if (hasEnded()) return;
  if (getState() == State::Encrypted) socket->beginWrite(closeNotice());
  markEnded();
  ticksEnterState = Tools::getTicks();
  socket->close();
}

std::int64_t ServerConnection::millisInState() const {
  return std::abs(std::int64_t{Tools::timeSince(ticksEnterState)});
}

// --- on the socket thread

bool ServerConnection::enter(State from, State to) {
  // The time is set before the state: a thread that sees the new state must not measure it from
  // the start of the old one.
  ticksEnterState = Tools::getTicks();
  return advance(from, to);
}

void ServerConnection::OnConnectCallback(bool connected) {
  if (!connected || !enter(State::Connecting, setup.encrypted ? State::Handshake : State::Encrypted)) return close();
  if (setup.encrypted) socket->beginWrite(beginHandshake());
  setupReceiveCallback();
}

void ServerConnection::setupReceiveCallback() {
  socket->beginRead([self = shared_from_this()](std::span<const std::uint8_t> bytes) {
    if (bytes.empty() || self->hasEnded())
      self->close();
    else if (self->getState() == State::Handshake)
      self->OnAuthenticateCallback(bytes);
    else
      self->OnReceiveCallback(bytes);
  });
}

void ServerConnection::OnAuthenticateCallback(std::span<const std::uint8_t> bytes) {
  using Progress = engine::TlsClient::Progress;
  Progress progress{};
  // The answer is written before `progress` is looked at, so the last bytes of a finished or
  // failed handshake go out as well.
  socket->beginWrite(continueHandshake(bytes, progress));
  if (progress == Progress::WantsData)
    setupReceiveCallback();
  else if (progress == Progress::Done && enter(State::Handshake, State::Encrypted))
    OnReceiveCallback({});  // reads data that came with the end of the handshake
  else
    close();
}

void ServerConnection::OnReceiveCallback(std::span<const std::uint8_t> bytes) {
  if (enter(State::Encrypted, State::Encrypted) && readData(bytes))
    setupReceiveCallback();
  else
    close();
}

void ServerConnection::reportCorruptFrame(std::int32_t length, const std::string& hex) {
  Log::WriteError("Corrupted packet! len " + std::to_string(length) + " buffer hex " + hex);
}

}  // namespace Network
