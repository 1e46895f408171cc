// Bytes in, bytes out, and the rules that need no game around them.

#include "engine/base/Random.hpp"
#include "engine/net/ThreadGroup.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/net/connection/ThreadedConnection.hpp"
#include "game/net/discovery/GatewayList.hpp"
#include "game/net/packets/OtherGamesPackets.hpp"
#include "game/net/packets/SessionPackets.hpp"
#include "game/net/session/CountryCodes.hpp"
#include "game/net/session/PromoCode.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/util/InternetCheck.hpp"
#include "tests/net/OnlineWorld.hpp"

#include <gmock/gmock.h>

#include <arpa/inet.h>

using namespace wire;
using Network::Gateway;
using Network::GatewayList;
using testing::ElementsAre;
using testing::HasSubstr;
namespace Balancer = Network::LoadBalancerProtocol;

namespace {

// Collects the log while it lives. The hook holds this object's address, so the destructor has to
// take it down. Texts are joined without a separator, and take() empties the store for the next
// check.
class Errors {
public:
  Errors() {
    engine::setLogHook([this](std::string_view text, std::string_view, engine::LogType) { lines += text; });
  }
  ~Errors() { engine::setLogHook({}); }
  std::string take() { return std::exchange(lines, {}); }

private:
  std::string lines;
};

// A free TCP port of the loopback whose peers the test plays itself.
struct Listener {
  Listener() {
    sockaddr_in own{AF_INET, 0, {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof own;
    EXPECT_EQ(bind(descriptor, reinterpret_cast<sockaddr*>(&own), size) | listen(descriptor, 1) |
                  getsockname(descriptor, reinterpret_cast<sockaddr*>(&own), &size),
        0);
    port = ntohs(own.sin_port);
  }
  ~Listener() { close(descriptor); }
  Listener(const Listener&) = delete;

  const int descriptor = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  std::uint16_t port = 0;
};

struct Deaf final : Network::ConnectionListener {
  void addMessage(Network::MessageType, std::int64_t) override {}
  void addPacket(Network::Connection&, Network::Packet) override {}
};

// A frame starts with four bytes of length and two of id, so the id is read at offset 4. The
// foreign bytes on both sides, with the offset 2, expose a packet that counts from the array's
// start or reads past its own end.
std::optional<Network::Packet> build(const std::string& bytes) {
  const auto id = static_cast<Network::PacketID>(Reader{std::string_view(bytes).substr(4)}.number(2));
  return Network::buildPacket(copyBytes(span("xx" + bytes + "yy")), static_cast<int>(bytes.size()), id, 2);
}

// Puts one byte ahead of the packet and cuts it off again, so a length counted from the buffer's
// start instead of the packet's would come out one too high.
template <class Record> std::string written(const Record& record) {
  ByteData data = ByteData::writer(4);
  data.writeInt8(0);
  Network::writePacket(data, record);
  return of(data.m_data->written()).substr(1);
}

// One of each that a client receives.
std::vector<std::string> goodFrames() {
  GhostDataRecorder run({.multiplayerRaceId = 1, .locationId = 1, .characterId = 1}, 0);
  run.endAt(1000, {});
  // The length counts itself and the id: 0x16 is 22, made of 4 + 2 and the 16 bytes of two 64-bit
  // numbers.
  return {hex("00000016 0001 0000000000000001 0000000000000002"),
      hex("00000016 0002 7FFFFFFFFFFFFFFF 7FFFFFFFFFFFFFFF"),
      hex("00000018 0003 0019 8000000000000000 0000000000000001"),
      login(11, 0, 10, "Name"),
      info(12, INT32_MAX),
      info(8, 0x4544),
      frame(15, hex("02 01 0001 41 0002 4200 0000000000000003")),
      frame(18, hex("0001 01 0000 0000 0000 0001 000000010203 0001") + std::string(27, '\1')),
      frame(22, std::string(37, '\2')),
      frame(24, hex("02 0001 0002 0004 00000008 0000000100000002 0001 0003 0001 00000005") + "4\tGo\n"),
      frame(24, hex("01 0001 0009 0007 0000000D") + R"({"Changed":0})"),
      chunk(0, info(13, 0)),
      frame(26, hex("00000001 00000002 0002 4100 0000")),
      frame(27, hex("0001 0000 0001 07 0000 0000 0000 00000001 09")),
      frame(28, std::string(24, '\0') + hex("02 4100 00000001") + std::string(21, '\3') + hex("00000001 41 01 00")),
      frame(29, hex("02 01 01 000000000000000B 0000 02 0002 4142")),
      frame(30, hex("00000002 00000000 000000000000000A 0000 0001 00000001 00000001 FF")),
      TestServer::Save{1, 3, "blob", "hash"}.frame(),
      TestServer::ghostPack(1, 1, {of(*run.Serialize())})};
}

// Makes up to three changes at or after from; the bytes before it stay. Of eight kinds, one cuts
// the string, three write an extreme value and four set a random byte. Writing near the end
// lengthens the string: four bytes over the last one add three. The loop stops once a cut leaves
// nothing after from, so the remainder's divisor stays above zero.
std::string mutated(std::string bytes, std::size_t from, engine::MersenneTwister& chance) {
  const std::string extremes[] = {hex("7FFFFFFF"), hex("80000000"), hex("FFFF"), hex("7F"), hex("00000000")};
  for (std::uint32_t changes = 1 + chance.next() % 3; changes > 0 && bytes.size() > from; --changes) {
    const std::size_t at = from + chance.next() % (bytes.size() - from);
    const std::string& extreme = extremes[chance.next() % std::size(extremes)];
    if (const std::uint32_t kind = chance.next() % 8; kind == 0)
      bytes.resize(at);
    else if (kind < 4)
      bytes.replace(at, extreme.size(), extreme);
    else
      bytes[at] = static_cast<char>(chance.next());
  }
  return bytes;
}

// Masks the payload with the request's own random bytes, then reads it with the server's key,
// whichever key masked it. Where a list has no IPv4 address or a private one, the tests expect
// 9.9.9.9.
std::optional<std::vector<Gateway>> readList(
    const std::string& payload, const std::string& key = TestServer::replyKey) {
  const Balancer::Request request = Balancer::makeRequest(false, 0, 25);
  const std::string reply = TestServer::maskedReply(of(request.sentRandom), payload, key);
  return Balancer::readReply(span(reply), {request, TestServer::replyKey, "there", "9.9.9.9"});
}

}  // namespace

TEST(Packets, MustFillTheirFrameExactly) {
  for (const std::string& good : goodFrames()) {
    SCOPED_TRACE(Reader{std::string_view(good).substr(4)}.number(2));
    EXPECT_TRUE(build(good)->m_valid);
    EXPECT_EQ(build(good)->m_len, std::ssize(good));
    EXPECT_FALSE(build(good + '\0')->m_valid);
    EXPECT_FALSE(build(good.substr(0, good.size() - 1))->m_valid);
  }
  for (const int id : {-1, 0, 5, 19, 23, 33}) EXPECT_FALSE(build(frame(id, ""))) << id;
  EXPECT_TRUE(build(frame(24, hex("00")))->m_valid);
  // As a signed byte, 80 is -128. A loop over that count would run zero times and seem to fill the
  // frame like the empty list above, so the count itself has to be refused.
  EXPECT_FALSE(build(frame(24, hex("80")))->m_valid);

  Errors errors;
  EXPECT_FALSE(build(frame(28, std::string(25, '\0') + i32(2'000'000'000) + std::string(6, '\0')))->m_valid);
  EXPECT_THAT(errors.take(), HasSubstr("array too big 2000000000"));
}

TEST(Packets, OfOtherGamesHaveTheirLengths) {
  EXPECT_EQ(written(Network::PacketSaveChange{}), frame(19, std::string(55, '\0')));
  EXPECT_EQ(written(Network::PacketBossPassed{1, 2}), frame(20, hex("00000001 0002") + std::string(180, '\0')));
  EXPECT_EQ(written(Network::PacketGetBossDifficulty{1, {2}}), frame(21, hex("00000001 40") + std::string(119, '\0')));
  EXPECT_EQ(written(Network::PacketSaveDataItems{{{}}}), frame(23, hex("01") + std::string(27, '\0')));
}

TEST(Packets, NameTheRaceOfAPackInExactlyFiveBytes) {
  Network::GhostDataPackMetaData metaData;
  // Four and six bytes have to fail. The five come last because the checks below use what they
  // left in metaData. Their first byte is 07, yet Write puts 01 there.
  for (const char* const bytes : {"07 02 03 01", "07 02 03 0104 00", "07 02 03 0104"}) {
    ByteData data(copyBytes(span(hex(bytes))));
    EXPECT_EQ(metaData.Read(data), data.len == 5) << bytes;
  }
  EXPECT_EQ(metaData.qualifierIdArenaId.arenaId, 3);
  ByteData data = ByteData::writer(5);
  metaData.Write(data);
  EXPECT_EQ(of(data.m_data->written()), hex("01 02 03 0104"));
}

TEST(LoadBalancer, IsAskedWithTheGamesVersion) {
  const std::pair<const char*, std::uint32_t> words[] = {
      {"1.2.3.4", 0x01010203}, {"1.2", 0x010102FF}, {"1.2.300", 0x010102FF}, {"7", 0x01070000}, {"beta", 0x01000000}};
  for (const auto& [text, word] : words) EXPECT_EQ(Balancer::versionWord(text), word) << text;
  const Balancer::Request ping = Balancer::makeRequest(true, 0x01020304, 25);
  EXPECT_EQ(of(ping.sendBytes), hex("5B5319DF 01020304 04 0019 01 00 00") + of(ping.sentRandom));
  EXPECT_EQ(ping.sentRandom.size(), 8u);
}

TEST(LoadBalancer, ListsAreReadInBothForms) {
  Errors errors;
  // Masked by another program.
  const Balancer::Request request{{}, {1, 2, 3, 4, 5, 6, 7, 8}};
  // Depends on the key and on the eight numbers above, so neither can change without making it
  // anew. As maskedReply has no part in it, it also exposes a mistake that server and reader
  // share.
  const std::string literal = hex("163B9550DE7F48EFD2B381B5AE148AFD 61626364 2A5A4D088BEA58BFBCC630E2486F");
  const Gateway first{"4.3.2.1", "", 9051, 9051, 25, 25, 0.5f};
  EXPECT_THAT(*Balancer::readReply(span(literal), {request, TestServer::replyKey}), ElementsAre(first));

  // Length 00 leaves out the IPv4 address, and 10 announces 16 bytes of IPv6. Then come port 1 for
  // both, 5F as 95 percent, and the versions 24 and 26, which Gateway lists the other way round.
  EXPECT_THAT(*readList(hex("03 00 10 20010DB8000000000000000000000001 0001 5F 0018 001A")),
      ElementsAre(Gateway{"9.9.9.9", "2001:db8::1", 1, 1, 26, 24, 0.95f}));
  EXPECT_THAT(
      *readList(
          hex("02") + "4.3.2.1\t\t9051\t50\t25\n\n10.1.2.3\t::1\t2\tx\t24\n4.3.2.2\t9051\t50\t25\n4.3.2.3\t\t1\t1\t1"),
      ElementsAre(first, Gateway{"9.9.9.9", "::1", 2, 2, 24, 24, 0}));
  EXPECT_EQ(errors.take(), "");

  // In the first error 9 is the payload's size and 22 the request's. The third payload announces
  // 127 bytes of IPv4 with eight there, the fourth 16 of IPv6 with seven. The fifth ends with six
  // bytes where port, load and two versions take 2 + 1 + 4.
  const std::pair<const char*, const char*> refused[] = {
      {"04 0000000000000000", "LoadBalancer not enough data 9 sent 22"},
      {"07 AB000000", "unknown load balancer version 7 bytes 07AB000000"},
      {"04 7F 0000000000000000", "before ipv4"},
      {"04 00 10 00000000000000", "before ipv6"},
      {"04 04 01020304 00 000000000000", "after ipv6"}};
  for (const auto& [payload, error] : refused) {
    EXPECT_FALSE(readList(hex(payload))) << error;
    EXPECT_THAT(errors.take(), HasSubstr(error));
  }
  EXPECT_NE(readList(hex("04 04 01020304 00 235B 32 0019 0019"), "somebody else's key."), std::vector{first});
}

TEST(LoadBalancer, AlteredRepliesDoNoHarm) {
  // The fixed seed makes a failure repeatable. Lists are altered before readList masks them, so
  // the damage reaches the parser itself.
  engine::MersenneTwister chance(1);
  const std::string lists[] = {
      hex("04 04 01020304 10 20010DB8000000000000000000000001 235B 32 0019 0019 00 00 0001 00 0001 0001"),
      hex("02") + "4.3.2.1\t::1\t9051\t50\t25\nhost.test\t\t1\t99999999999\t26\n",
      hex("01") + "4.3.2.1\t9051\t50\t25\n"};
  int read = 0;
  for (int i = 0; i < 10'000; ++i) {
    const auto gateways = readList(mutated(lists[i % 3], 0, chance));
    read += gateways.has_value();
    ASSERT_LE(gateways.value_or(std::vector<Gateway>()).size(), 6u);
  }
  // Shows that many altered lists are still read to a result; otherwise the loop would test little
  // but refusals.
  EXPECT_GT(read, 3000);
}

TEST(ThreadsSession, AlteredFramesDoNoHarm) {
  OnlineWorld game;
  ASSERT_TRUE(game.startAndLogIn());
  engine::MersenneTwister chance(2);
  const std::vector<std::string> frames = goodFrames();
  for (int round = 0; round < 40; ++round) {
    std::string stream;
    for (int i = 0; i < 250; ++i) {
      const std::string& good = frames[chance.next() % frames.size()];
      // The first six bytes stay, so substr(6, 4) below has a valid start even after the deepest
      // cut. The length is then written anew from the altered size, which keeps the frames behind
      // a damaged one in step.
      const std::string altered = mutated(good, 6, chance);
      // Most of those that end the connection come last, or the rest would never be looked at.
      const bool mayEnd = good[5] == 3 || good[5] == 4 || good[5] == 25;
      if (good[5] != 30 || altered.substr(6, 4) != i32(1))
        stream.insert(mayEnd ? stream.size() : 0, i32(std::ssize(altered)) + altered.substr(4));
    }
    const int connections = game.server->connections;
    game.server.tell([stream](TestServer::Peer& peer) {
      peer.send(stream);
      peer.close(true);
    });
    ASSERT_TRUE(game.waitFor([&] { return game.server->connections > connections; }) && game.waitUntilLoggedIn())
        << round;
    // Fits Exception and exception alike. Other errors are tolerated here and dropped before the
    // next round.
    ASSERT_FALSE(game.world->logged("xception")) << round;
    game.world->forgetErrors();
  }
}

TEST(Nat64, FindsWhereTheNetworkPutsAnAddress) {
  const auto address = [](const char* text) { return *engine::IpAddress::parse(text); };
  const std::pair<const char*, const char*> cases[] = {{"64:ff9b::1", "64:ff9b::102:304"},
      {"2001:db8:c000:221::", "2001:db8:102:304::"},
      {"2001:db8:1c0:2:21::", "2001:db8:101:203:4::"},
      {"2001:db8:122:344:c0:2:2100:7", "2001:db8:122:344:1:203:400:7"},
      {"2001:db8:122:344::c000:221", "2001:db8:122:344::102:304"},
      {"2001:db8:122:344:100::c000:221", ""},
      {"2001:db8::1", ""}};
  for (const auto& [sample, made] : cases) {
    const auto form = Network::Nat64::checkIPv4EmbeddedInIPv6(address("192.0.2.33"), address(sample));
    EXPECT_EQ(form ? form->createIPv6_EmbeddedIPv4("1.2.3.4") : "", made) << sample;
  }
}

TEST(Codes, OfPromotionsAndCountries) {
  Errors errors;
  // The empty piece between two commas is not counted, so Coins is pair 1, diamonds 3 and
  // coins=abc 4. Case matters: Coins fails where coins is taken.
  const auto code =
      Network::PromoCode::parsePromoCodeRewards("coins=100,,Coins=1,resetProgress=1.5,diamonds,coins=abc", 1);
  ASSERT_EQ(code.listRewards.size(), 2u);
  EXPECT_EQ(code.listRewards[1].rewardValue, 1.5);
  EXPECT_TRUE(code.containsDestructiveRewards);
  EXPECT_THAT(errors.take(),
      testing::ContainsRegex("parse failed for pair 1.*split failed for pair 3.*parse failed for pair 4"));

  // The first letter is the low byte: D is 44 and E is 45, so 0x4544, or 17,732.
  EXPECT_EQ(Network::PackCountryCodeToInt("DE"), 17'732);
  EXPECT_EQ(Network::UnpackIntCountryCode(Network::PackCountryCodeToInt("D")), "??");
  for (const char* const country : {"GB", "YT", "??", ""}) EXPECT_TRUE(Network::IsEuropeanUnionCountry(country));
  for (const char* const country : {"US", "D A", "G"}) EXPECT_FALSE(Network::IsEuropeanUnionCountry(country));
}

// A list of gateways by itself, with load balancers that never answer: the test does that.
class ThreadsGateways : public testing::Test {
protected:
  using Query = Network::LoadBalancerConnection::Query;

  ThreadsGateways() {
    silent->answersUdp = silent->answersTcp = false;
    world.reachMenu();
    client = engine::SceneObject::create("Client")->addComponent<NetworkClient>();
  }

  GatewayList& begin(std::string suffix = ".game.test") {
    list.emplace(GatewayList::Setup{25, "127.0.0.2", port, "", std::move(suffix), "1.0"}, *client, deaf);
    list->startCheckingLoadBalancer();
    list->startDnsLookup("127.0.0.2", false);
    return *list;
  }
  Gateway gateway(std::string ip4, std::int16_t version = 25, float usage = 0) {
    return {std::move(ip4), "", port, port, version, version, usage};
  }
  std::vector<std::string> handedOut() {
    std::vector<std::string> all;
    // Runs until nothing is given, which ends one turn. Ports are shown as a distance from the
    // test's own, so expectations need not know it.
    while (const auto next = list->getNextGateway(25))
      all.push_back(next->ip4 + ":" + std::to_string(next->port4 - port));
    return all;
  }

  GameWorld world;
  TestServer silent{"127.0.0.2"};
  const std::uint16_t port = static_cast<std::uint16_t>(silent.port);
  Deaf deaf;
  engine::Ref<NetworkClient> client;
  // Declared last and so destroyed first, before the client and the listener that it was given.
  std::optional<GatewayList> list;
};

TEST_F(ThreadsGateways, AreAskedOverUdpThenTcpThenOtherPorts) {
  TestServer other("127.0.0.2");
  other->answersUdp = other->answersTcp = false;
  begin().listAlternateUdpPorts = {static_cast<std::uint16_t>(other.port + 1)};
  std::map<std::string, int> first;
  // Eleven seconds in steps of 100 ms. emplace leaves an existing entry alone, so the map keeps
  // the moment at which each way was first seen waiting, such as TCP at 5000.
  for (int millis = 0; millis < 11'000; millis += 100) {
    list->Update(100, false);
    for (const auto& query : list->connection()->waiting())
      first.emplace(engine::nameOf(query->transportType) + (query->port == port + 1 ? "" : " other"), millis);
  }
  EXPECT_EQ(
      first, (std::map<std::string, int>{{"UDP", 0}, {"TCP", 5000}, {"UDP other", 10'000}, {"TCP other", 10'000}}));

  // An answer by way of an alternate port moves the gateway to 443, and the next update starts a
  // ping over UDP and one over TCP.
  list->callback_loadbalancer({gateway("127.0.0.3")}, Query{.isAltPort = true});
  EXPECT_EQ(list->gateways().front()->port4, 443);
  list->Update(0, false);
  std::vector<std::string> routines;
  for (const auto& routine : list->runningRoutines()) routines.push_back(routine.ToString());
  EXPECT_THAT(routines, ElementsAre("UDP_ping", "TCP_ping"));
}

TEST_F(ThreadsGateways, AreHandedOutInTurnWithTheResolversAnswerFourth) {
  begin().Update(0, false);
  list->callback_loadbalancer(
      {gateway("127.0.0.3"), gateway("127.0.0.4", 26), gateway("127.0.0.5", 25, 0.95f), gateway("127.0.0.6")}, {});
  list->callback_loadbalancer({gateway("127.0.0.7")}, {});  // too late
  for (int turn = 0; turn < 2; ++turn)
    EXPECT_THAT(handedOut(), ElementsAre("127.0.0.3:0", "127.0.0.2:0", "127.0.0.6:0"));
}

TEST_F(ThreadsGateways, AForgedListCannotNameAStrangersHost) {
  // evilgame.test ends in game.test, so comparing the ends is not enough: a suffix without its
  // leading dot must not admit it, nor an empty one evil.test.
  const std::tuple<const char*, const char*, bool> cases[] = {{".game.test", "next.game.test", true},
      {".game.test", "evilgame.test", false},
      {"game.test", "evilgame.test", false},
      {"", "evil.test", false}};
  for (const auto& [suffix, host, isFollowed] : cases) {
    begin(suffix).Update(0, false);
    list->callback_loadbalancer({gateway("127.0.0.3", 24), gateway(host)}, {});
    EXPECT_EQ(list->getHostDns() == host, isFollowed) << host;
  }
}

TEST(ThreadsConnection, GivesUpASilentHandshakeAndIsMorePatientNextTime) {
  TestServer server;
  server->shakesHands = false;
  Deaf deaf;
  engine::ThreadGroup threads;
  const auto attempt = Network::ThreadedConnection::start({.ip = *engine::IpAddress::parse(server.address),
                                                              .port = std::uint16_t(server.port),
                                                              .listener = &deaf,
                                                              .handshakeTimeoutMillis = 20},
      threads);
  EXPECT_FALSE(attempt->sendData(span("too early")));
  threads.join();
  EXPECT_EQ(attempt->getState(), Network::Connection::State::Stopped);
  EXPECT_EQ(Network::ThreadedConnection::handshakeFailures, 1);
}

TEST(ThreadsConnection, HasOneTimeLimitForTheWholeHandshake) {
  const Listener listener;
  std::atomic<bool> ended = false;
  std::thread peer([&] {
    const int client = accept(listener.descriptor, nullptr, nullptr);
    send(client, "\x16\x03\x03\x40\x00", 5, MSG_NOSIGNAL);  // the beginning of a long record
    // A byte every 10 ms for about ten seconds: a limit of 100 ms that started again with each
    // byte would not run out in that time.
    for (int left = 1000; left > 0 && !ended; --left) {
      // The game may close its end in between; without MSG_NOSIGNAL the next write could end the
      // process by SIGPIPE.
      send(client, "", 1, MSG_NOSIGNAL);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(ended) << "it still waits for the next byte";
    close(client);
  });
  Deaf deaf;
  engine::ThreadGroup threads;
  Network::ThreadedConnection::handshakeFailures = 0;
  Network::ThreadedConnection::start({.ip = *engine::IpAddress::parse("127.0.0.1"),
                                         .port = listener.port,
                                         .listener = &deaf,
                                         .handshakeTimeoutMillis = 100},
      threads);
  threads.join();
  ended = true;
  peer.join();
}

TEST(ThreadsInternetCheck, WantsTheAnswer200) {
  const Listener listener;
  const std::string host = "127.0.0.1:" + std::to_string(listener.port);
  for (const std::string answer : {"HTTP/1.1 200 OK\r\n\r\n", "HTTP/1.1 302 Found\r\n\r\n", "hello"}) {
    std::optional<bool> result;
    engine::Routine check =
        Tools::CheckInternetConnection([&](bool online) { result = online; }, "http://" + host + "/a");
    // The system completes the connection through the listener's backlog, so the check can begin
    // it here and accept can follow in the same thread.
    check.step();
    const int peer = accept(listener.descriptor, nullptr, nullptr);
    char request[200]{};
    recv(peer, request, sizeof request - 1, 0);
    EXPECT_THAT(request, testing::StartsWith("HEAD /a HTTP/1.1\r\nHost: " + host + "\r\n"));
    send(peer, answer.data(), answer.size(), MSG_NOSIGNAL);
    close(peer);
    while (check.step()) std::this_thread::yield();
    // An empty result equals neither true nor false, so a callback that was not called fails here
    // too.
    EXPECT_EQ(result, answer.find("200") != answer.npos) << answer;
  }
}
