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

// A game server and its load balancer, on free ports of this machine. They share no code with the game. They answer
// correctly unless the test changes `State`, which also records what they have received.
class TestServer {
public:
  static constexpr std::int64_t projectId = 0x7102030405060709;  // too large for a double to be exact
  static constexpr char puzzlePrefix[] = "a prefix of thirty-one letters.";
  static constexpr char replyKey[] = "twenty letters of it";
  static constexpr char salt[] = "test-salt11";

  // One connection, on which an `Act` can send any bytes.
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
  // Calls `act` instead of answering the next frame that begins with `trigger`, not counting its length field.
  struct Fault {
    std::string trigger;
    Act act;
  };

  struct State {
    // --- the load balancer
    bool answersUdp = true, answersTcp = true;
    std::string list;  // the payload of the answer; names this server by default
    std::function<void(std::string& reply)> alterReply;

    // --- the game server
    bool listens = true;
    bool shakesHands = true;
    bool onlyTls13 = false;
    TestCertificates::Identity identity = TestCertificates::get().good;
    std::map<std::int64_t, Account> accounts;
    std::vector<Config> configs;
    std::size_t chunkSize = 0;  // in which configurations are sent; 0 sends each in one piece
    std::vector<std::string> runs;
    std::optional<Fault> fault;
    bool answersPings = true;

    // --- what the server has received
    int listQueries = 0, balancerPings = 0, connections = 0, handshakesFailed = 0, silentHandshakes = 0, closed = 0,
        logins = 0;
    std::string serverName;               // the name for which the last client asked in its handshake
    std::vector<std::string> frames;      // decrypted
    std::vector<std::string> complaints;  // mistakes of the client
    std::vector<std::string> framesOf(int id) const;
  };

  explicit TestServer(std::string address = "127.0.0.1");
  ~TestServer();
  // Returns true if this machine has IPv6, so that the address can be "::1".
  static bool hasIPv6();

  const std::string address;
  int port = 0;

  // Gives access to the state: server->listens = false; The state is locked until the end of the statement.
  struct Access {
    std::unique_lock<std::recursive_mutex> lock;
    State* state;
    State* operator->() const { return state; }
  };
  Access operator->() { return {std::unique_lock(mutex), &state}; }
  // These two act on the newest connection.
  void tell(Act act);
  void push(std::string bytes);

  // Writes a settings file with which the game connects to this server under the name `host`, and the certificates that
  // it needs. Returns the path of the settings file.
  std::filesystem::path writeSettings(
      const std::filesystem::path& folder, const std::string& host, const std::string& gatewaySuffix) const;

  // Returns this server's record in a list of gateways.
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
  int game = -1;  // the listening socket; only the thread `acceptor` uses it after the constructor
  std::recursive_mutex mutex;
  State state;
  std::vector<Act> told;
  std::atomic<bool> ending = false;
  std::thread acceptor;
};
