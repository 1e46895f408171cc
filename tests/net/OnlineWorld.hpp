#pragma once

#include "game/net/connection/NetworkClient.hpp"
#include "game/net/session/PacketHandler.hpp"
#include "tests/support/GameWorld.hpp"
#include "tests/support/server/TestServer.hpp"

#include <functional>
#include <optional>

// The real game with a server of its own. All of its clocks are the test's: they nearly stand while something is on its
// way, so that no time-out depends on how busy the machine is, and hurry while the game only waits for its next try.
class OnlineWorld {
public:
  using Condition = std::function<bool()>;

  explicit OnlineWorld(std::string serverAddress = "127.0.0.1") : server(std::move(serverAddress)) {}

  TestServer server;
  // Before the start.
  std::string host = server.address;
  std::string gatewaySuffix = ".game.test";
  bool threaded = true;
  bool downloadsGhosts = false;

  // Up to the menu; in a fresh folder unless one is named.
  bool start(const std::filesystem::path& dataFolder = {});
  bool startAndLogIn() { return start() && waitUntilLoggedIn(); }
  std::optional<GameWorld> world;

  // False after a minute of real time.
  bool waitFor(const Condition& condition);
  bool waitUntilLoggedIn();
  bool waitForError(std::string_view text);
  // The server has handled all that was sent, and the game all that the server sent before.
  bool roundTrip();
  // Lets the game's time fly; gives the seconds that it took, at most 100.
  float hurryUntil(const Condition& condition);
  void hurryFor(float seconds);
  void frame(float seconds);

  static PacketHandler& session() { return *PacketHandler::instance; }
  static NetworkClient& client() { return *NetworkClient::instance; }
  static UserDataBase& save() { return *MainBase::UserDataInstance(); }
  static bool isShown(std::string_view text);

private:
  void takeSettings();

  TestFolder settingsFolder;
  static inline std::atomic<std::int64_t> utcTicks = 639'028'080'000'000'000;
};

// Once with threads, once with asynchronous sockets. The server must have no complaints.
class InBothModes : public testing::TestWithParam<bool>, public OnlineWorld {
public:
  static std::string name(const testing::TestParamInfo<bool>& mode) { return mode.param ? "Threaded" : "Async"; }

protected:
  InBothModes() { threaded = GetParam(); }
  void TearDown() override { EXPECT_EQ(server->complaints, std::vector<std::string>()); }
};
