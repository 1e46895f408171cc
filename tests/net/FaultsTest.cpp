// The real game against a server that misbehaves: it plays on and comes back by itself.

#include "engine/net/Resolver.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/net/discovery/GatewayList.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "tests/net/OnlineWorld.hpp"

#include <gmock/gmock.h>

using namespace wire;
using Peer = TestServer::Peer;

namespace {

// The act owns its bytes, so it can be kept in a table and run long after the caller's temporaries
// are gone. The bytes go out in a single send.
TestServer::Act sends(std::string bytes) {
  return [bytes = std::move(bytes)](Peer& peer) { peer.send(bytes); };
}

// With empty bytes nothing is sent before the close; peer.send is not called at all then.
TestServer::Act closesAfter(std::string bytes, bool withNotice = false) {
  return [bytes = std::move(bytes), withNotice](Peer& peer) {
    if (!bytes.empty()) peer.send(bytes);
    peer.close(withNotice);
  };
}

// As a fault, this swallows the answer that is due, so the client has to notice by its own
// timeout.
void staysSilent(Peer&) {}

// The payload is 2 + 8 + 8 = 18 bytes, and with 4 bytes of length and 2 of packet id the frame has
// 24. The tests use 25 as the game's own number, and a token of 0 is refused as another project.
std::string version(int number, std::int64_t token) { return frame(3, i16(number) + i64(0) + i64(token)); }

// Hosts that are not in the map get an error as their answer. The addresses must be valid
// literals, because the result of parse is dereferenced unchecked.
void resolveTo(std::map<std::string, std::vector<const char*>> hosts) {
  engine::Resolver::replace([hosts = std::move(hosts)](const std::string& host) {
    engine::Resolver::Answer answer;
    if (!hosts.contains(host)) return engine::Resolver::Answer{.error = "unknown"};
    for (const char* const address : hosts.at(host)) answer.addresses.push_back(*engine::IpAddress::parse(address));
    return answer;
  });
}

}  // namespace

class ThreadsFaults : public InBothModes {
protected:
  // The count is taken at the call, so only a login that happens later satisfies it. Call it after
  // the connection is lost. The second wait is for the client, which learns of its login after the
  // server has counted it.
  bool comesBack() {
    const int before = server->logins;
    return waitFor([&] { return server->logins > before; }) && waitUntilLoggedIn();
  }
  bool losesTheConnection() {
    return waitFor([] { return !client().connected; });
  }
};
INSTANTIATE_TEST_SUITE_P(, ThreadsFaults, testing::Bool(), InBothModes::name);

// For each case the logged-in client is disconnected, meets the fault in its next login, and must
// then get in again without help. The cases share one world, so each starts from the account that
// the one before left behind.
TEST_P(ThreadsFaults, InTheLogin) {
  // None empties the password beforehand, so the client has to register anew. Kept expects the
  // same account id after the fault, Forgotten expects the client to drop its account and come
  // back with another id.
  enum Account { None, Kept, Forgotten };
  struct Case {
    const char* name;
    Account account;
    // The first bytes of the client's frame after its length, in hex: the packet id and, for
    // packet 4, the step of the login.
    const char* trigger;
    TestServer::Act act;
    const char* error = "";
    // Zero means that the time until the client gives up is not measured.
    float secondsToGiveUp = 0;
  };
  // Lengths in frames count themselves and the packet id. The long version carries one byte too
  // many, 4 + 2 + 18 + 1 = 25 = 0x19, which is why its error shows 00000019 0003.
  const Case cases[] = {
      {"no version", Kept, "0003", staysSilent, "", 5},
      {"other version", Kept, "0003", sends(version(24, 1) + wire::frame(5, "")), "unexpected packet received 5", 60},
      {"other project", Kept, "0003", sends(version(25, 0)), "ProjectUniqueId incorrect!", 60},
      {"long version",
          Kept,
          "0003",
          sends(wire::frame(3, i16(25) + i64(0) + i64(-1) + "!")),
          "hex 000000190003 conId",
          5},
      {"no puzzle", None, "0004 01", staysSilent, "", 5},
      {"hard puzzle", None, "0004 01", sends(TestServer::puzzle(1, 60'001)), "solving puzzle failed"},
      {"no base64", None, "0004 01", sends(login(1, 1, 0, "?!")), "solving puzzle failed"},
      {"no registration", None, "0004 02", staysSilent, "", 5},
      {"refused registration", None, "0004 02", sends(login(9))},
      {"try again", Kept, "0004 03", sends(login(12, 7)), "Can try again. Error code 7"},
      {"wrong password", Forgotten, "0004 03", closesAfter(login(12, 8)), "Clearing client login info"},
      {"elsewhere", Forgotten, "0004 03", closesAfter(login(13), true), "Multiple logins"},
      {"maintenance", Kept, "0004 03", sends(login(14))},
      {"no save",
          Kept,
          "0004 03",
          sends(login(11, 0, 10) + wire::frame(24, i8(0))),
          "Cannot receive ClientConfigs",
          10},
      {"save before login", Kept, "0004 03", sends(TestServer::Save().frame()), "Cannot receive saveData", 10},
      {"close after login", Kept, "0004 03", closesAfter(login(11, 0, 10))},
  };
  ASSERT_TRUE(startAndLogIn());
  // This value must survive the whole table, including the cases in which the account is lost.
  save().setInt(IntValues::SuperHero_Count, 3);
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    // Without this, an error of an earlier case could satisfy the wait for this one's.
    world->forgetErrors();
    const std::int64_t account = session().getMainAccountId();
    const std::string password = session().getMainAccountPass();
    if (c.account == None) MainBase::account->password = std::string();  // as after the loss of its key
    // The disconnect leads to one connection that runs into the fault and to another that
    // succeeds, hence the wait for more than connections + 1 below.
    const int connections = server->connections;
    // Armed before the disconnect, or the new login might already be past the trigger. The server
    // clears the fault when it has struck, which the next wait relies on.
    server->fault = {hex(c.trigger), c.act};
    session().disconnect();
    ASSERT_TRUE(waitFor([&] { return !server->fault; }));
    ASSERT_TRUE(!*c.error || waitForError(c.error));
    if (c.secondsToGiveUp > 0) {
      EXPECT_NEAR(hurryUntil([] { return !client().connected; }), c.secondsToGiveUp, 1);
    }
    ASSERT_TRUE(waitFor([&] { return server->connections > connections + 1; }) && waitUntilLoggedIn());
    EXPECT_EQ(session().getMainAccountId() == account, c.account == Kept);
    EXPECT_EQ(session().userId, session().getMainAccountId());
    // Neither the password from before the case nor the present one may appear in the log.
    EXPECT_FALSE(world->logged(password) || world->logged(session().getMainAccountPass()));
  }
  EXPECT_EQ(save().getInt(IntValues::SuperHero_Count), 3);
}

TEST_P(ThreadsFaults, InTheStream) {
  // A length of 5 is less than the 6 bytes of length and id, and 0x00960001 announces 9,830,401
  // bytes. Neither can be skipped like an unknown packet, so the client has to drop the
  // connection.
  const std::pair<const char*, TestServer::Act> cases[] = {
      {"short frame", sends(hex("00000005 0002"))},
      {"long frame", sends(hex("00960001 0002"))},
      {"close", closesAfter("")},
      {"close with notice", closesAfter("", true)},
      {"close in a frame", closesAfter(info(8, 0).substr(0, 9))},
      {"close in a transfer", closesAfter(chunk(100, info(8, 0).substr(0, 9)))},
      {"transfer in a transfer", sends(chunk(0, chunk(0, info(8, 0))))},
      {"endless transfer",
          [](Peer& peer) {
            // Each chunk claims that INT32_MAX bytes are still to come, so the transfer never
            // completes. The client must give up within these 106 * 100,000 = 10.6 million bytes.
            for (int i = 0; i < 106; ++i) peer.send(chunk(INT32_MAX, std::string(100'000, 'x')));
          }},
  };
  ASSERT_TRUE(startAndLogIn());
  for (const auto& [name, act] : cases) {
    SCOPED_TRACE(name);
    server.tell(act);
    // The order matters: comesBack counts logins from the moment the loss has been seen.
    ASSERT_TRUE(losesTheConnection() && comesBack());
  }

  server->listens = false;
  ASSERT_TRUE(losesTheConnection());
  // Read after the loss, so that a higher count proves that the client asks for the gateway list
  // again while nobody listens.
  const int queries = server->listQueries;
  ASSERT_TRUE(waitFor([&] { return server->listQueries > queries; }));
  server->listens = true;
  ASSERT_TRUE(waitUntilLoggedIn() && roundTrip());

  server->answersPings = false;
  // The connection stays open but pings go unanswered; the client drops it after about 60 seconds.
  EXPECT_NEAR(hurryUntil([] { return !client().connected; }), 60, 1);
  server->answersPings = true;
  EXPECT_TRUE(comesBack());
  // All these returns used the first account; none of them registered a new one.
  EXPECT_EQ(server->accounts.size(), 1u);
}

// The values 1, 2, 4, 8 and 16 are sent in differently cut pieces and must add up to 31, so one
// that is lost or arrives twice is noticed. Of (1LL << 32) + 2 only the low 32 bits count.
TEST_P(ThreadsFaults, FramesArriveHoweverTheyAreCut) {
  ASSERT_TRUE(startAndLogIn());
  const std::string password = session().getMainAccountPass();
  server.tell([&](Peer& peer) {
    peer.send(wire::frame(5, "?") + wire::frame(15, utf16(password)) + info(12, 1) + info(12, (1LL << 32) + 2));
    // A separate send for every byte, so that even the length of the frame arrives in pieces.
    for (const char byte : info(12, 4)) peer.send({byte});
    // Inside a test, frame means the fixture's method that advances the game, so the one that
    // builds packets needs its namespace. Without threads this frame has 6 + 20 + 8 + 4 + 102,362
    // = 102,400 bytes, and another one follows in the same send.
    peer.send(
        wire::frame(32, std::string(20, '\0') + i64(0) + sized32(std::string(threaded ? 400'000 : 102'362, 'x'))) +
        info(12, 8));
    // The cut after 7 bytes lies just behind the length and id. A remainder of -1 ends the
    // transfer just as 0 does.
    peer.send(chunk(9, info(12, 16).substr(0, 7)) + chunk(-1, info(12, 16).substr(7)));
  });
  EXPECT_TRUE(waitFor([] { return session().queuedBytesOnServer == 31; }));
  EXPECT_EQ(session().packetInfo(Network::PacketID::SharedData).countReceived, 1);
  EXPECT_TRUE(waitForError("unexpected packet received 5 len 7 buffer hex 0000000700053F conId"));
  // 0x2E is 46: 6 bytes of length and id and 40 for a password of 20 UTF-16 characters. For this
  // packet the log stops after the id, while that of packet 5 shows its contents.
  EXPECT_TRUE(waitForError("buffer hex 0000002E000F conId")) << "a password may follow";
  EXPECT_EQ(server->connections, 1);
}

TEST_P(ThreadsFaults, ConfigurationsOrRunsThatDoNotCome) {
  // The server does not listen until its configurations and the fault are in place, so the first
  // login already meets them.
  server->listens = false;
  ASSERT_TRUE(start());
  server->configs = {{4, 1, 1, std::string(40, '\1')}};
  server->chunkSize = 20;
  server->fault = {hex("0018"), staysSilent};
  server->listens = true;
  ASSERT_TRUE(waitFor([&] { return !server->fault; }));
  EXPECT_NEAR(hurryUntil([] { return !client().connected; }), 5, 1);
  // The count of connections lost this way goes back to zero once the configurations have arrived.
  EXPECT_EQ(session().customTimeoutList.requestClientConfigsDisconnections, 1);
  ASSERT_TRUE(waitUntilLoggedIn());
  EXPECT_EQ(session().customTimeoutList.requestClientConfigsDisconnections, 0);

  server->fault = {hex("0020"), sends(info(12, 1000))};
  session().DownloadGhostDatasNow({{1, 1}});
  ASSERT_TRUE(waitFor([] { return session().queuedBytesOnServer > 0; }));
  // 4 * 15.5 = 62 seconds pass, more than the 60 after which a silent server is dropped. The round
  // trips keep the connection alive, so it is the stalled download that must end it.
  for (int i = 0; i < 4; ++i) {  // the server is not silent, only slow
    EXPECT_TRUE(roundTrip());
    hurryFor(15.5f);
  }
  // The first connection ended for want of configurations and the second for want of runs, so this
  // is the third.
  EXPECT_TRUE(waitFor([&] { return server->connections == 3 && !session().ghostDataDownloadOngoing; }));
}

TEST_P(ThreadsFaults, AnImpostorGetsNoPlainText) {
  const TestCertificates& all = TestCertificates::get();
  const std::pair<const TestCertificates::Identity*, const char*> impostors[] = {
      {&all.wrongName, "RemoteCertificateNameMismatch subject CN=Stranger issuer CN=Intermediate expires"},
      {&all.expired, "errors certificate has expired"},
      {&all.foreign, "Certificate chain failed"},
      {&all.selfSigned, "Certificate chain failed 1 errors unknown_cert"},
      {&all.otherBranch, "Certificate chain failed 3 errors unknown_cert"},
      {&all.signedByLeaf, "Certificate chain failed"}};
  // The client does not complete a handshake with a server that offers TLS 1.3 alone.
  server->onlyTls13 = true;
  ASSERT_TRUE(start() && waitFor([&] { return server->handshakesFailed > 0; }));
  for (const auto& [identity, error] : impostors) {
    server->identity = *identity;
    server->onlyTls13 = false;
    // Compared with the connections and not with the failures: those already open may still fail
    // with the previous identity. One failure more than that must belong to the new identity.
    const int before = server->connections;
    ASSERT_TRUE(waitFor([&] { return server->handshakesFailed > before; }));
    // Forgotten only now, after a failure with the new identity, so the error awaited next is not
    // a leftover.
    world->forgetErrors();
    EXPECT_TRUE(waitForError(error)) << error;
  }

  server->shakesHands = false;
  ASSERT_TRUE(waitFor([&] { return server->silentHandshakes > 0; }));
  // In none of these handshakes did a single frame of the game reach the server.
  EXPECT_THAT(server->frames, testing::IsEmpty());
  server->identity = all.good;
  server->shakesHands = true;
  // Up to 48 * 0.25 = 12 seconds of game time for the client to abandon the handshake that hangs
  // and try again.
  for (int i = 0; i < 48 && !client().connected; ++i) frame(0.25f);
  EXPECT_TRUE(waitUntilLoggedIn());
}

TEST_P(ThreadsFaults, TheLoadBalancerIsAskedUntilItsListIsGood) {
  const std::string good = server->list;
  const std::pair<std::function<void(std::string&)>, const char*> spoiled[] = {
      {[](std::string& reply) { reply[3] ^= 1; }, "corrupted data from 127.0.0.1:"},
      {[](std::string& reply) { reply.resize(24); }, "LB not enough data"}};
  // A reply cut to 19 bytes is dropped without an error and asked for again, whereas one of 24
  // bytes is reported below.
  server->alterReply = [](std::string& reply) { reply.resize(19); };
  ASSERT_TRUE(start() && waitFor([&] { return server->listQueries > 1; }));
  EXPECT_THAT(world->errors(), testing::IsEmpty());
  for (const auto& [alter, error] : spoiled) {
    server->alterReply = alter;
    EXPECT_TRUE(waitForError(error)) << error;
  }
  // This list is intact, but its only entry has 95 where the usable ones have 10, so it offers no
  // gateway to connect to.
  server->list = i8(4) + server.record(95);
  server->alterReply = nullptr;
  EXPECT_TRUE(waitForError("no gateway found"));
  EXPECT_EQ(server->connections, 0);
  server->list = good;
  EXPECT_TRUE(waitUntilLoggedIn());
}

TEST_P(ThreadsFaults, TheNextGatewayIsTakenWhenTheFirstIsDown) {
  TestServer second("127.0.0.2");
  server->listens = false;
  server->answersUdp = false;  // so that the list must come over TCP
  // The second server gives no list either, so the one used can only come from the first server,
  // over TCP.
  second->answersUdp = second->answersTcp = false;
  server->list = i8(2) + "127.0.0.1\t::1\t" + std::to_string(server.port) + "\t10\t25\n127.0.0.2\t\t" +
                 std::to_string(second.port) + "\t10\t25\n";
  ASSERT_TRUE(start());
  // The comma runs a frame of 0.02 seconds before each check. Such small steps keep the short
  // phases of connecting from being passed over.
  ASSERT_TRUE(waitFor([&] { return frame(0.02f), session().gatewayList->hasList(); }));
  ASSERT_TRUE(waitFor([&] { return frame(0.02f), client().checkingNetworkStatus; }));
  ASSERT_TRUE(waitUntilLoggedIn());
  EXPECT_EQ(session().lastConnectedServerIp, "127.0.0.2");
  EXPECT_GT(second->balancerPings, 0);
}

TEST_P(ThreadsFaults, ALongMaintenanceIsWaitedForWithPauses) {
  ASSERT_TRUE(startAndLogIn());
  // Waits for the status check to end and to begin again, so that the measurement starts with a
  // new round and not in the one that the answer has just ended.
  const auto secondsUntilTheNextTry = [&](const std::string& answer) {
    server->fault = {hex("0004 03"), sends(answer)};
    EXPECT_TRUE(waitFor([] { return !client().checkingNetworkStatus; }));
    EXPECT_TRUE(waitFor([] { return client().checkingNetworkStatus; }));
    return hurryUntil([] { return client().hasAttempts() || client().connected; });
  };
  // The notice may come in place of the login or right after a successful one; the pauses must be
  // the same.
  for (const std::string& answer : {login(14), login(11, 0, 10) + login(14)}) {
    session().disconnect();
    EXPECT_EQ(secondsUntilTheNextTry(answer), 0) << "another gateway might be open";
    EXPECT_NEAR(secondsUntilTheNextTry(answer), 5, 0.5);
    EXPECT_NEAR(secondsUntilTheNextTry(answer), 5, 0.5);
    ASSERT_TRUE(waitUntilLoggedIn());
    // 4 * 16 = 64 seconds of an intact connection reset the pauses, so the second answer starts
    // again with a try at once. The round trips keep the server from seeming silent.
    for (int pings = 0; pings < 4; ++pings) {  // a minute later it is another maintenance
      EXPECT_TRUE(roundTrip());
      hurryFor(16);
    }
  }
}

class ThreadsIPv6 : public testing::TestWithParam<bool> {
protected:
  void SetUp() override {
    if (!TestServer::hasIPv6()) GTEST_SKIP() << "this machine has no IPv6";
    // The world is built only after the check for IPv6, hence the optional. The mode has to be set
    // before the game starts.
    game.emplace("::1").threaded = GetParam();
  }
  void expectLogin() {
    ASSERT_TRUE(game->startAndLogIn() && game->roundTrip());
    EXPECT_EQ(game->session().lastConnectedServerIp, "::1");
    EXPECT_THAT(game->server->complaints, testing::IsEmpty());
    EXPECT_THAT(game->world->errors(), testing::IsEmpty());
  }
  std::optional<OnlineWorld> game;
};
INSTANTIATE_TEST_SUITE_P(, ThreadsIPv6, testing::Bool(), InBothModes::name);

TEST_P(ThreadsIPv6, IsEnoughByItself) { expectLogin(); }

TEST_P(ThreadsIPv6, IsTriedWhenIPv4IsRefused) {
  resolveTo({{"game.test", {"127.0.0.9", "::1"}}});
  game->host = "game.test";
  expectLogin();
  EXPECT_EQ(game->session().gatewayList->gateways().at(0)->ip4, "127.0.0.9") << "the list has none of its own";
}

TEST(ThreadsDiscovery, FollowsATestGateway) {
  OnlineWorld game("127.0.0.2");
  TestServer next("127.0.0.2");
  resolveTo({{"game.test", {"127.0.0.1", "127.0.0.2"}}, {"next.game.test", {"127.0.0.2"}}});
  game.host = "game.test";
  // The first entry is for version 24 and is passed over; the second matches the game's 25 and is
  // a name, which has to be resolved in its turn. The last line has no line feed and must be read
  // all the same.
  game.server->list = i8(2) + "127.0.0.2\t\t" + std::to_string(game.server.port) + "\t10\t24\nnext.game.test\t\t" +
                      std::to_string(next.port) + "\t10\t25";
  ASSERT_TRUE(game.startAndLogIn());
  EXPECT_EQ(next->serverName, "next.game.test");
  EXPECT_EQ(game.server->connections, 0);
}

TEST(ThreadsDiscovery, AsksTheResolverAgainAndNeverWaitsForIt) {
  OnlineWorld game("127.0.0.2");
  // Shared with the replaced resolver, because a call may still hang in it after the test has
  // moved on.
  const auto stuck = std::make_shared<std::atomic<bool>>(true);
  engine::Resolver::replace([stuck](const std::string&) {
    stuck->wait(true);
    return engine::Resolver::Answer{.error = "no network"};
  });
  game.host = "game.test";
  ASSERT_TRUE(game.start());
  // Start has returned and the game runs on although the resolver is still stuck.
  EXPECT_EQ(game.session().connectingToServerProgress(), 1);
  // Replaced before the stuck call is released. That call still answers with an error, so the
  // login succeeds only if the client asks a second time.
  resolveTo({{"game.test", {"127.0.0.2"}}});
  *stuck = false;
  stuck->notify_all();
  ASSERT_TRUE(game.waitUntilLoggedIn());
  EXPECT_EQ(game.server->serverName, "game.test");
}

TEST(ThreadsDiscovery, SaysOnceThatItIgnoresTheLoopbackAsAnAnswer) {
  OnlineWorld game;
  resolveTo({{"game.test", {"127.0.0.1"}}});
  game.host = "game.test";
  testing::internal::CaptureStderr();
  // Kept in a variable and checked after the capture ends, since an ASSERT would leave the test
  // with stderr still captured.
  const bool started = game.start();
  game.hurryFor(60);
  const std::string log = testing::internal::GetCapturedStderr(),
                    warning = "ignores 127.0.0.1 as the address of game.test";
  EXPECT_TRUE(started);
  EXPECT_NE(log.find(warning), log.npos) << log;
  // The first and the last occurrence are the same one, so the warning stands in the log once in
  // these 60 seconds.
  EXPECT_EQ(log.find(warning), log.rfind(warning)) << log;
  EXPECT_EQ(game.server->listQueries, 0);
}

TEST(ThreadsDiscovery, AnOldGameAsksToBeUpdatedAndStaysAway) {
  OnlineWorld game;
  // The only gateway is for version 24, not the game's 25, so there is nothing to connect to and
  // the notice appears.
  game.server->list = i8(4) + game.server.record(10, 24);
  ASSERT_TRUE(game.start() && game.waitFor([&] { return game.isShown("Update available"); }));
  game.world->seconds(12);
  // Saves a picture of the notice if the environment variable names a folder; the checks do not
  // depend on it.
  if (const char* const folder = std::getenv("PICTURES"))
    game.world->application.writePicture(std::filesystem::path(folder) / "update.png");
  EXPECT_TRUE(game.session().needToUpdate());
  EXPECT_EQ(game.server->connections, 0);
  game.world->pressBackKey();
  game.world->seconds(1);
  EXPECT_FALSE(game.isShown("Update available"));
  EXPECT_THAT(game.world->errors(), testing::IsEmpty());
}

TEST(ThreadsDiscovery, AServerThatIsUpdatedMeanwhileIsAnnouncedOnce) {
  OnlineWorld game;
  ASSERT_TRUE(game.startAndLogIn());
  game.server->list = i8(4) + game.server.record(10, 26);
  game.server->listens = false;
  ASSERT_TRUE(game.waitFor([&] { return game.isShown("Update available"); }));
  game.world->seconds(1);
  game.world->pressBackKey();
  const int queries = game.server->listQueries;
  // At least three more lists arrive after the notice was closed, and each of them would be a
  // reason to show it again.
  ASSERT_TRUE(game.waitFor([&] { return game.server->listQueries > queries + 2; }));
  game.world->seconds(1);
  EXPECT_FALSE(game.isShown("Update available"));
}

TEST(ThreadsDiscovery, TheNoticeOfAnUpdateWaitsForALessonThatWouldKeepItOpen) {
  OnlineWorld game;
  ASSERT_TRUE(game.startAndLogIn());
  const auto play = engine::Scenes::findByName("Play")->getComponent<engine::RectTransform>();
  Teacher::PointAt(play, Quennet::Input::ID::Button_GoToRace, TutorialType::UpgradeGadget);
  game.session().addMessage(Network::MessageType::UpdateRequired, 0);
  game.world->seconds(1);
  EXPECT_FALSE(game.isShown("Update available"));
  Teacher::Dismiss();
  EXPECT_TRUE(game.waitFor([&] { return game.isShown("Update available"); }));
}

// The first puzzle has no solution, for a frame may come between the two.
TEST(ThreadsLogin, ASecondPuzzleEndsTheConnection) {
  OnlineWorld game;
  // Both puzzles travel in one transfer and arrive together. Which of the two messages is logged
  // depends on whether the solver has already failed at the first when the second is handled.
  game.server->fault = {hex("0004 01"), sends(chunk(0, TestServer::puzzle(1, 60'001) + TestServer::puzzle(2, 1)))};
  game.server->listens = false;
  ASSERT_TRUE(game.start());
  game.server->listens = true;
  ASSERT_TRUE(game.waitUntilLoggedIn());
  EXPECT_TRUE(game.world->logged("puzzle solver already active") || game.world->logged("solving puzzle failed"));
  EXPECT_EQ(game.server->connections, 2);
}
