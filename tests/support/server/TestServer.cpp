/*
 * Answers clients over TLS and load balancer queries over UDP and TCP, on threads of its own. The
 * thread `acceptor` polls the listening sockets and makes a Connection for each client, whose own
 * thread cuts the decrypted stream into frames and answers them by id. These threads and the test
 * share `state` and `told` under one recursive mutex, so code that holds it can still use
 * `server->`. That mutex must be free while a Connection is destroyed, because the destructor
 * joins a thread that may be waiting for it.
 */
#include "tests/support/server/TestServer.hpp"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <unistd.h>
#include <algorithm>
#include <csignal>
#include <fstream>
#include <memory>
#include <random>
#include <utility>

using namespace wire;

namespace {

constexpr std::int64_t serverTicks = 17'000'000'000'000'000;
constexpr int solution = 4321;

std::string digest(const EVP_MD* kind, const std::string& bytes) {
  std::uint8_t result[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), result, &size, kind, nullptr);
  return of({result, size});
}

// Returns a bound socket, already listening if it is a stream, or -1 on failure. With port 0 the
// system chooses.
int bound(int type, const std::string& address, int port) {
  const addrinfo numeric{.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV, .ai_socktype = type};
  addrinfo* own = nullptr;
  if (getaddrinfo(address.c_str(), std::to_string(port).c_str(), &numeric, &own) != 0) return -1;
  const std::shared_ptr<addrinfo> owner(own, freeaddrinfo);
  const int descriptor = socket(own->ai_family, type | SOCK_CLOEXEC, 0), on = 1;
  // Lets the game's port be bound again while old connections on it linger in TIME_WAIT. UDP goes
  // without it, because only an exclusive UDP port can decide which server owns a pair.
  if (type == SOCK_STREAM) setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  if (bind(descriptor, own->ai_addr, own->ai_addrlen) == 0 && (type != SOCK_STREAM || listen(descriptor, 64) == 0))
    return descriptor;
  close(descriptor);
  return -1;
}

// Also true after a hang-up or an error, so that the read that follows finds the end of the
// connection.
bool isReadable(int descriptor, int milliseconds) {
  pollfd wait{descriptor, POLLIN};
  return poll(&wait, 1, milliseconds) > 0;
}

std::shared_ptr<SSL_CTX> makeContext(const TestCertificates::Identity& identity, int version) {
  const std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
  SSL_CTX_set_min_proto_version(context.get(), version);
  const std::shared_ptr<BIO> chain(BIO_new_mem_buf(identity.chain.data(), -1), BIO_free_all);
  const std::shared_ptr<X509> own(PEM_read_bio_X509(chain.get(), nullptr, nullptr, nullptr), X509_free);
  SSL_CTX_use_certificate(context.get(), own.get());
  // The context takes ownership of these, whereas it counts its own references to `own` and `key`.
  // The loop ends when the text holds no further certificate.
  while (X509* const next = PEM_read_bio_X509(chain.get(), nullptr, nullptr, nullptr))
    SSL_CTX_add0_chain_cert(context.get(), next);
  const std::shared_ptr<BIO> keyText(BIO_new_mem_buf(identity.key.data(), -1), BIO_free_all);
  const std::shared_ptr<EVP_PKEY> key(PEM_read_bio_PrivateKey(keyText.get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
  SSL_CTX_use_PrivateKey(context.get(), key.get());
  return context;
}

}  // namespace

// --- the game server

class TestServer::Connection final : public Peer {
public:
  Connection(TestServer& server_, int descriptor_)
      : server(server_),
        descriptor(descriptor_),
        number(++server->connections) {}
  ~Connection() {
    // Wakes the thread if it is blocked on the socket. The descriptor is closed only after the
    // join, so that its number cannot be reused while the thread still works with it.
    shutdown(descriptor, SHUT_RDWR);
    thread.join();
    ::close(descriptor);
  }

  void send(const std::string& bytes) override {
    if (open) SSL_write(stream.get(), bytes.data(), static_cast<int>(bytes.size()));
  }
  void close(bool withNotice) override {
    // With notice, the client receives TLS's close_notify. Without it, the stream just ends when
    // `run` shuts down the sending side.
    if (withNotice) SSL_shutdown(stream.get());
    open = false;
  }

private:
  void run() {
    const int on = 1;
    setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    // Leaves the socket open but silent, so the client waits in its handshake until this object is
    // destroyed.
    if (!server->shakesHands) return void(++server->silentHandshakes);
    if (shakeHands())
      while (open && !server.ending) step();
    else
      ++server->handshakesFailed;
    shutdown(descriptor, SHUT_WR);
    ++server->closed;
  }

  bool shakeHands() {
    // Copied because the lock lasts only for the statement; SSL_accept may block and must not keep
    // the test from the state.
    const TestCertificates::Identity identity = server->identity;
    const int version = server->onlyTls13 ? TLS1_3_VERSION : TLS1_2_VERSION;
    stream.reset(SSL_new(makeContext(identity, version).get()), SSL_free);
    SSL_set_fd(stream.get(), descriptor);
    if (SSL_accept(stream.get()) != 1) return false;
    const char* const name = SSL_get_servername(stream.get(), TLSEXT_NAMETYPE_host_name);
    server->serverName = name ? name : "";
    // A completed TLS 1.3 handshake also counts as failed here and leaves a complaint.
    return expect(SSL_version(stream.get()) == TLS1_2_VERSION, "TLS version");
  }

  void step() {
    for (const Act& act : takeTold()) act(*this);
    if (!open || !isReadable(descriptor, 2)) return;
    // As large as the plaintext of the largest TLS record, so one read empties a record and
    // nothing stays inside OpenSSL where poll would not see it.
    char record[16384];
    const int count = SSL_read(stream.get(), record, sizeof record);
    if (count <= 0) return close(false);
    unread.append(record, count);
    // The length field counts itself and the id, so 6 is the smallest proper value. A smaller or
    // negative one still takes 6 bytes, which keeps the loop moving and gives `handle` an id to
    // read.
    while (open && unread.size() >= 6 && std::ssize(unread) >= Reader{unread}.number(4)) {
      const std::string whole = Reader{unread}.take(std::max<std::int64_t>(Reader{unread}.number(4), 6));
      unread.erase(0, whole.size());
      handle(whole);
    }
  }

  std::vector<Act> takeTold() {
    const std::scoped_lock lock(server.mutex);
    // Connections are numbered from 1 as they arrive, so the newest one's number equals the count.
    return number == server.state.connections ? std::exchange(server.told, {}) : std::vector<Act>();
  }

  bool expect(bool holds, const std::string& what) {
    if (!holds) server->complaints.push_back(what);
    return holds;
  }

  // Records the frame, then lets a fault replace the answer, and otherwise answers by id. Unknown
  // ids are recorded without a complaint about their content.
  void handle(const std::string& whole) {
    std::unique_lock lock(server.mutex);
    State& state = server.state;
    state.frames.push_back(whole);
    // The fault is removed before its act runs, so it works once. The act runs with the mutex
    // held.
    if (state.fault && whole.substr(4).starts_with(state.fault->trigger))
      return std::exchange(state.fault, std::nullopt)->act(*this);
    Reader in{std::string_view(whole).substr(4)};
    const auto id = in.number(2);
    if (id != 3 && id != 4 && !expect(account, "a frame before the login")) return;
    const std::string answer = id == 1    ? answerPing(in, state)
                               : id == 3  ? answerVersion(in)
                               : id == 4  ? answerLogin(in, state)
                               : id == 24 ? answerConfigs(in, state)
                               : id == 31 ? takeSave(in)
                               : id == 32 ? answerSharedData(in, state)
                                          : (in.rest = {}, "");
    expect(in.rest.empty(), "bytes left in frame " + std::to_string(id));
    // A write can block, so it happens without the mutex.
    lock.unlock();
    if (!answer.empty()) send(answer);
  }

  // Pings also drive slow deliveries: one with ticks 1 fetches the next chunk of `transfer`, any
  // other takes along what `afterPong` holds. While pings go unanswered, both are kept.
  std::string answerPing(Reader& in, const State& state) {
    const auto ticks = in.number(8), second = in.number(8);
    expect(second == (ticks == 1 ? 10'240 : 0), "the second number of a ping");
    if (!state.answersPings) return {};
    return frame(2, i64(ticks) + i64(serverTicks)) + (ticks == 1 ? nextChunk(state) : std::exchange(afterPong, {}));
  }

  std::string answerVersion(Reader& in) {
    const bool ours = expect(in.take(18) == i16(25) + i64(projectId) + i64(1), "the version");
    return frame(3, i16(25) + i64(serverTicks) + i64(ours ? token() : 0));
  }

  // Action 1 asks for a puzzle, 2 registers with its solution, and 3 logs in with this
  // connection's token. Registering does not log in; only action 3 sets `account`, which `handle`
  // demands for later frames.
  std::string answerLogin(Reader& in, State& state) {
    const auto action = in.number(1), puzzleId = in.number(8), userId = in.number(8);
    expect(in.take(16) == std::string(16, '\0'), "linked accounts");
    const std::string pass = in.ascii();
    if (action == 1) {
      expect(puzzleId == 0 && userId == 0 && pass.empty(), "the request for a puzzle");
      return puzzle(-token(), solution);
    }
    if (action == 2) {
      if (!expect(puzzleId == solution && userId == 0 && pass.size() == 20, "the registration")) return login(9);
      // The map is sorted, so the last key is the largest: accounts 10 and 15 lead to 16.
      const std::int64_t id = state.accounts.empty() ? 10 : state.accounts.rbegin()->first + 1;
      state.accounts[id].password = pass;
      return login(10, 0, id, "Runner");
    }
    if (action != 3) return {};
    expect(puzzleId == token(), "the token");
    if (!state.accounts.contains(userId) || state.accounts[userId].password != pass) return login(12, 8, userId);
    // Stays valid when other accounts are added, because a map does not move its elements.
    account = &state.accounts[userId];
    ++state.logins;
    std::string listing = i8(std::ssize(state.configs));
    for (const Config& config : state.configs)
      listing += i16(config.version) + i16(config.id) + i16(config.type) + i32(0);
    return login(11, 0, userId, "Runner") + account->save.frame() + info(8, 'D' | 'E' << 8) + frame(24, listing);
  }

  // Each requested entry must repeat the 10 bytes that the login listed. If a chunk size is set,
  // the whole frame, header included, is cut up: 2500 bytes in chunks of 1000 leave 1500, 500 and
  // 0 remaining. The first chunk goes out now, the others with pings.
  std::string answerConfigs(Reader& in, const State& state) {
    auto count = in.number(1);
    std::string content = i8(count);
    for (; count > 0; --count) {
      const std::string entry = in.take(10);
      for (const Config& config : state.configs)
        if (entry == i16(config.version) + i16(config.id) + i16(config.type) + i32(0))
          content += entry.substr(0, 6) + sized32(config.data);
    }
    if (state.chunkSize == 0) return frame(24, content);
    transfer = frame(24, content);
    return nextChunk(state);
  }

  std::string nextChunk(const State& state) {
    const std::string part = transfer.substr(0, state.chunkSize);
    transfer.erase(0, part.size());
    return part.empty() ? "" : chunk(std::ssize(transfer), part);
  }

  // Reads what Save::frame writes, skipping the second number. A save replaces the stored one only
  // if its hash is right and its generation is higher: after 5, another 5 is ignored without a
  // complaint and 6 is kept.
  std::string takeSave(Reader& in) {
    Save save;
    save.version = static_cast<std::int32_t>(in.number(4));
    in.number(4);
    save.generation = static_cast<std::int32_t>(in.number(4));
    save.blob = in.sized(4);
    save.hash = in.sized(2);
    if (expect(save.hash == hashOf(save.blob, save.version), "the hash") && save.generation > account->save.generation)
      account->save = save;
    return {};
  }

  // Action 4 stores a run. Other actions announce the size of a pack at once, while the pack
  // itself waits in `afterPong` for a ping.
  std::string answerSharedData(Reader& in, State& state) {
    const auto action = in.number(1);
    expect(in.take(7) == hex("00 0001 00000000"), "the head of shared data");
    in.take(12);
    const std::string metaData = in.sized(4), url = in.sized(4), run = in.sized(4);
    if (!expect(metaData.size() == 5 && metaData[0] == 1 && url.empty(), "the metadata")) return {};
    if (action == 4) {
      state.runs.push_back(run);
      return {};
    }
    // The first 7 bytes of a run are its version, its number of events and the version of its track. Race and location
    // follow.
    std::vector<std::string> runs = state.runs;
    std::erase_if(runs, [&](const std::string& one) { return one.substr(7, 3) != i16(metaData[2]) + metaData[1]; });
    const std::string pack = ghostPack(metaData[1], metaData[2], runs);
    afterPong += pack + info(13, 0);
    return info(12, std::ssize(pack));
  }

  // Differs for each connection, so a token from an earlier one is noticed at login.
  std::int64_t token() const { return 0x1122334455660000 + number; }

  TestServer& server;
  const int descriptor, number;
  std::shared_ptr<SSL> stream;
  bool open = true;
  std::string unread, transfer, afterPong;
  Account* account = nullptr;
  // Must stay the last member: the thread starts at once and uses all the others.
  std::thread thread{[this] { run(); }};
};

// --- listening

TestServer::TestServer(std::string address_) : address(std::move(address_)) {
  port = takePorts();
  // Needs the port, which `record` writes, and must be done before the thread starts to read the
  // state.
  state.list = i8(4) + record();
  acceptor = std::thread([this] { acceptAll(); });
}

TestServer::~TestServer() {
  // The acceptor's list of connections dies with its function, so after the join no thread uses
  // the sockets or the state any more.
  ending = true;
  acceptor.join();
  close(balancerUdp);
  close(balancerTcp);
}

bool TestServer::hasIPv6() {
  const int descriptor = bound(SOCK_DGRAM, "::1", 0);
  return descriptor >= 0 && close(descriptor) == 0;
}

// Chooses two ports below those that the system hands out, and small enough for the 15 bits in a list of gateways. They
// belong to the server that has bound the UDP port.
int TestServer::takePorts() {
  for (std::random_device chance;;) {
    // Gives even numbers from 10000 to 31998. The balancer takes the odd one above, so pairs never
    // overlap by half.
    const int candidate = 10'000 + 2 * static_cast<int>(chance() % 11'000);
    balancerUdp = bound(SOCK_DGRAM, address, candidate + 1);
    if (balancerUdp < 0) continue;
    balancerTcp = bound(SOCK_STREAM, address, candidate + 1);
    game = bound(SOCK_STREAM, address, candidate);
    if (balancerTcp >= 0 && game >= 0) return candidate;
    close(game);
    close(balancerUdp);
    close(balancerTcp);
  }
}

void TestServer::acceptAll() {
  sigset_t brokenPipe;  // is blocked for the server's threads only, because the game must never cause it
  // Threads inherit this mask, so it has to be set before the first Connection starts one.
  sigemptyset(&brokenPipe);
  sigaddset(&brokenPipe, SIGPIPE);
  pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);

  std::list<Connection> connections;
  for (char request[64]; !ending;) {
    // The lock ends with the condition. It must not last into the body, where clearing the list
    // joins threads that may want it.
    if ((*this)->listens != (game >= 0)) {
      game = game < 0 ? bound(SOCK_STREAM, address, port) : (close(game), -1);
      connections.clear();
    }
    // poll skips negative descriptors, so a closed game socket reports nothing. The short timeout
    // lets the loop notice `listens` and `ending`.
    pollfd waits[] = {{game, POLLIN}, {balancerUdp, POLLIN}, {balancerTcp, POLLIN}};
    poll(waits, 3, 2);
    if (waits[0].revents) connections.emplace_back(*this, accept4(game, nullptr, nullptr, SOCK_CLOEXEC));
    if (waits[1].revents) {
      sockaddr_storage asker{};
      socklen_t size = sizeof asker;
      sockaddr* const from = reinterpret_cast<sockaddr*>(&asker);
      const auto count = recvfrom(balancerUdp, request, sizeof request, 0, from, &size);
      const std::string reply = answerQuery({request, request + std::max<ssize_t>(count, 0)}, true);
      if (!reply.empty()) sendto(balancerUdp, reply.data(), reply.size(), 0, from, size);
    }
    if (waits[2].revents) {
      const int asker = accept4(balancerTcp, nullptr, nullptr, SOCK_CLOEXEC);
      const auto count = recv(asker, request, sizeof request, 0);
      const std::string reply = count > 0 ? answerQuery({request, request + count}, false) : "";
      send(asker, reply.data(), reply.size(), 0);
      close(asker);
    }
  }
  if (game >= 0) close(game);
}

// Only queues the act. The newest connection's thread runs it between reads, so that no second
// thread touches its SSL object. Acts wait if no connection is ready.
void TestServer::tell(Act act) {
  const std::scoped_lock lock(mutex);
  told.push_back(std::move(act));
}

void TestServer::push(std::string bytes) {
  tell([bytes = std::move(bytes)](Peer& peer) { peer.send(bytes); });
}

std::filesystem::path TestServer::writeSettings(
    const std::filesystem::path& folder, const std::string& host, const std::string& gatewaySuffix) const {
  // Ends with a comma, so another member has to follow. Values are written unescaped and must not
  // contain quotes or backslashes.
  const auto text = [](std::string name, std::string value) { return '"' + name + "\": \"" + value + "\", "; };
  std::ofstream(folder / "pinned.pem") << TestCertificates::get().intermediate << TestCertificates::get().root;
  std::ofstream(folder / "settings.json")
      << "{" << text("saveDataSalt", salt) << R"("features": {"networking": true}, "network": {)" << text("host", host)
      << text("puzzlePrefix", puzzlePrefix) << text("replyKey", replyKey) << text("gatewaySuffix", gatewaySuffix)
      << text("certificates", "pinned.pem") << R"("port": )" << port << R"(, "projectId": )" << projectId << "}}";
  return folder / "settings.json";
}

std::vector<std::string> TestServer::State::framesOf(int id) const {
  std::vector<std::string> found = frames;
  std::erase_if(found, [id](const std::string& one) { return one.substr(4, 2) != i16(id); });
  return found;
}

// --- the load balancer

std::string TestServer::answerQuery(const std::string& request, bool overUdp) {
  const std::scoped_lock lock(mutex);
  // A query is 14 fixed bytes, whose twelfth tells a ping from a list request, and 8 random bytes
  // without 00 or FF. It is counted even if the state then forbids an answer.
  const bool isPing = request.starts_with(hex("5B5319DF 010100FF 04 0019 01 0000"));
  if (request.size() != 22 || (!isPing && !request.starts_with(hex("5B5319DF 010100FF 04 0019 02 0000"))) ||
      request.find_first_of(hex("00 FF"), 14) != request.npos) {
    state.complaints.push_back("a query to the load balancer");
    return {};
  }
  ++(isPing ? state.balancerPings : state.listQueries);
  if (!(overUdp ? state.answersUdp : state.answersTcp)) return {};
  if (isPing) return "8 bytes!";
  std::string reply = maskedReply(request.substr(14), state.list);
  if (state.alterReply) state.alterReply(reply);
  return reply;
}

std::string TestServer::record(int usage, int version) const {
  const std::string rest = i16(port) + i8(usage) + i16(version) + i16(version);
  if (std::uint8_t v6[16]; inet_pton(AF_INET6, address.c_str(), v6) == 1) return i8(0) + i8(16) + of(v6) + rest;
  std::string reversed = i32(ntohl(inet_addr(address.c_str())));
  std::ranges::reverse(reversed);
  return i8(4) + reversed + i8(0) + rest;
}

// XORs the payload with a repeating 16-byte mask. The digest in front covers the masked bytes, so
// it can be checked before unmasking.
std::string TestServer::maskedReply(const std::string& random, std::string payload, const std::string& key) {
  const std::string nonce = "once", mask = digest(EVP_md5(), random + nonce + key);
  for (std::size_t i = 0; i < payload.size(); ++i) payload[i] ^= mask[i % 16];
  return digest(EVP_md5(), payload) + nonce + payload;
}

// --- frames

std::string TestServer::Save::frame() const {
  return wire::frame(31, i32(version) + i32(1'700'000'000) + i32(generation) + sized32(blob) + sized16(hash));
}

std::string TestServer::puzzle(std::int64_t id, int solution) {
  const std::string wanted = digest(EVP_sha512(), puzzlePrefix + std::to_string(id) + "_" + std::to_string(solution));
  // 64 bytes make 88 base64 characters, and EVP_EncodeBlock adds a terminating zero.
  std::uint8_t base64[89];
  EVP_EncodeBlock(base64, span(wanted).data(), 64);
  return login(1, id, 0, of({base64, 88}));
}

std::string TestServer::hashOf(const std::string& blob, int version) {
  return digest(EVP_sha512(), i32(std::ssize(blob)) + i32(version) + utf16(salt) + blob);
}

std::string TestServer::ghostPack(int location, int race, const std::vector<std::string>& runs) {
  std::string records;
  for (const std::string& run : runs) records += sized32(run);
  // The same five-byte layout that `answerSharedData` demands of a request, with the number of
  // runs at the end.
  const std::string metaData = i8(1) + i8(location) + i8(race) + i16(std::ssize(runs));
  return frame(32, hex("02 01 0001 00000000") + i64(777) + i32(0) + sized32(metaData) + i32(0) + sized32(records));
}
