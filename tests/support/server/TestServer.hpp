#pragma once

#include "tests/support/server/TestCertificates.hpp"
#include "tests/support/server/Wire.hpp"

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

// A game server with its load balancer on a free port of the loopback, sharing no code with the game. It does its duty
// unless its script says otherwise, and notes what it sees.
class TestServer {
public:
  static constexpr std::int64_t projectId = 0x7102030405060709;  // no double holds it
  static constexpr char puzzlePrefix[] = "a prefix of thirty-one letters.";
  static constexpr char replyKey[] = "twenty letters of it";
  static constexpr char salt[] = "test-salt11";

  // One connection; for the script's own answers.
  class Peer {
  public:
    virtual void send(const std::string& bytes) = 0;
    virtual void close(bool withNotice) = 0;

  protected:
    ~Peer() = default;
  };
  using Act = std::function<void(Peer&)>;

  struct Save {
    std::int32_t version = 1, generation = 0;
    std::string blob, hash;
    std::string frame() const;
  };
  struct Account {
    std::string password;
    Save save;
  };
  struct Config {
    int type, version, id;
    std::string data;
  };
  // In place of the answer to the next frame that begins like this behind its length.
  struct Fault {
    std::string trigger;
    Act act;
  };

  struct State {
    // --- the load balancer
    bool answersUdp = true, answersTcp = true;
    std::string list;  // the payload; at first it names this server
    std::function<void(std::string& reply)> alterReply;

    // --- the game server
    bool listens = true;
    bool shakesHands = true;
    bool onlyTls13 = false;
    TestCertificates::Identity identity = TestCertificates::get().good;
    std::map<std::int64_t, Account> accounts;
    std::vector<Config> configs;
    std::size_t chunkSize = 0;  // of the configurations; 0 sends them whole
    std::vector<std::string> runs;
    std::optional<Fault> fault;
    bool answersPings = true;

    // --- what it has seen
    int listQueries = 0, balancerPings = 0, connections = 0, handshakesFailed = 0, silentHandshakes = 0, closed = 0,
        logins = 0;
    std::string serverName;               // that the last client asked for
    std::vector<std::string> frames;      // all plain text
    std::vector<std::string> complaints;  // about the client
    std::vector<std::string> framesOf(int id) const;
  };

  explicit TestServer(std::string address = "127.0.0.1");
  ~TestServer();
  // Whether "::1" can be its address on this machine.
  static bool hasIPv6();

  const std::string address;
  int port = 0;

  // server->listens = false; if (server->logins > 0) …  Locked until the end of the statement.
  struct Access {
    std::unique_lock<std::recursive_mutex> lock;
    State* state;
    State* operator->() const { return state; }
  };
  Access operator->() { return {std::unique_lock(mutex), &state}; }
  // On the newest connection.
  void tell(Act act);
  void push(std::string bytes);

  // The file of settings that lead the game here, by way of this host; the pinned certificates lie beside it.
  std::filesystem::path writeSettings(
      const std::filesystem::path& folder, const std::string& host, const std::string& gatewaySuffix) const;

  // Its record in a list of gateways.
  std::string record(int usage = 10, int version = 25) const;
  static std::string maskedReply(const std::string& random, std::string payload, const std::string& key = replyKey);
  static std::string puzzle(std::int64_t id, int solution);
  static std::string hashOf(const std::string& blob, int version);
  static std::string ghostPack(int location, int race, const std::vector<std::string>& runs);

private:
  class Connection;

  int takePorts();
  void acceptAll();
  std::string answerQuery(const std::string& request, bool overUdp);

  int balancerUdp = -1, balancerTcp = -1;
  int game = -1;  // listens before the constructor returns; the acceptor has it from then on
  std::recursive_mutex mutex;
  State state;
  std::vector<Act> told;
  std::atomic<bool> ending = false;
  std::thread acceptor;
};
