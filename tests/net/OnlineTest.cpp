// The real game against a server that does its duty.

#include "engine/base/Files.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/flow/ApplicationReload.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/net/packets/OtherGamesPackets.hpp"
#include "game/net/session/SessionServices.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/ghosts/GhostPool.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/ui/events/EventHandler.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"
#include "tests/net/OnlineWorld.hpp"
#include "tools/races/RaceDirector.hpp"

#include <gmock/gmock.h>

#include <unistd.h>
#include <chrono>

using namespace wire;
using testing::IsEmpty;

namespace {

// Stands for all that a player has achieved.
constexpr IntValues progress = IntValues::SuperHero_Count;

// Copies the running game's save into a separate database object and changes one value there, so
// the game itself is untouched. The hash is made from the finished blob and its version; a later
// change to either would make the save count as damaged.
TestServer::Save saveWith(std::int32_t value, std::int32_t generation) {
  UserDataBase other;
  TestServer::Save save{.generation = generation};
  other.LoadSave(1, 0, 1, OnlineWorld::save().GenerateSaveData(save.version));
  other.setInt(progress, value);
  save.blob = of(*other.GenerateSaveData(save.version));
  save.hash = TestServer::hashOf(save.blob, save.version);
  return save;
}

// Reads the blob with the game's own loader, into an object of its own.
std::int32_t progressIn(const TestServer::Save& save) {
  UserDataBase read;
  read.LoadSave(save.version, 0, save.generation, copyBytes(span(save.blob)));
  return read.getInt(progress);
}

// Builds the smallest run the tests need: a recorder that ends at once at z = 20, without any
// frames of movement.
std::string runOf(std::int16_t race, std::int16_t spot, std::int64_t runId) {
  GhostDataRecorder recorder(
      {.multiplayerRaceId = race, .locationId = 1, .spot = spot, .characterId = 1, .runId = runId}, 0);
  recorder.endAt(1'000'000, {0, 0, 20});
  return of(*recorder.Serialize());
}

}  // namespace

class ThreadsOnline : public InBothModes {
protected:
  bool restartSoftly() {
    // The reference turns false when the old handler is destroyed. Without waiting for that, the
    // conditions below could already hold in the old menu, before the reload has begun.
    const engine::Ref<PacketHandler> old = PacketHandler::instance;
    MainBase::instance->doApplicationReload();
    if (!waitFor([&] { return !old; })) return false;
    return hurryUntil([] { return !ApplicationReload::instance && GameWorld::inMenu() && !Loading::instance; }) < 100;
  }
};
INSTANTIATE_TEST_SUITE_P(, ThreadsOnline, testing::Bool(), InBothModes::name);

TEST_P(ThreadsOnline, ANewPlayerRegistersAndHisSaveGoesUp) {
  ASSERT_TRUE(startAndLogIn());
  EXPECT_EQ(MainBase::account->accountId, 10);
  EXPECT_EQ(MainBase::account->name, "Runner");
  // The account exists as soon as it is registered, but its generation stays at 0 until the first
  // save has been uploaded.
  EXPECT_TRUE(waitFor([&] { return server->accounts[10].save.generation > 0; }));
  EXPECT_EQ(session().firstSeenIsoCountryCode, "DE");
  // Dividing by 100 allows for the time that the test takes: anything from 1,700,000,000 to
  // 1,700,000,099 passes.
  EXPECT_EQ(session().GetServerTimeInIntFormatMinusEpoch() / 100, 17'000'000);
  EXPECT_TRUE(Tools::flagCheck(session().internetAccessFlags, 1 | 2 | 8 | 16));

  const std::vector<std::string> frames = server->frames;
  EXPECT_EQ(frames[0], hex("00000018 0003 0019 7102030405060709 0000000000000001"));
  // The three steps of the login: 0x29 = 41 bytes for the first, 0x51 = 81 for the registration
  // and 81 for the login itself. The 81 are 6 + 1 + 8 + 24 + 2 + 40, the last being the password
  // of 20 UTF-16 characters.
  EXPECT_EQ(session().packetInfo(Network::PacketID::LoginClient).bytesSent, 41 + 81 + 81);
  EXPECT_EQ(frames[1], hex("00000029 0004 01") + std::string(34, '\0'));
  EXPECT_EQ(frames[2],
      hex("00000051 0004 02 00000000000010E1") + std::string(24, '\0') + hex("0028") +
          utf16(session().getMainAccountPass()));

  // Nothing waits for the last save but the quit itself.
  save().setInt(progress, 77);
  EXPECT_THAT(world->errors(), IsEmpty());
  // Ends the game while the server lives on to receive the last save.
  world.reset();
  // There is no game left to advance, so this loop goes by the real clock. The save is read only
  // after the close, when nothing more can arrive.
  for (const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
       server->closed == 0 && std::chrono::steady_clock::now() < end;)
    std::this_thread::yield();
  const TestServer::Save last = server->accounts[10].save;
  EXPECT_EQ(progressIn(last), 77);
}

TEST(ThreadsRestart, LogsInAgainAlsoWhenTheGameWasKilled) {
  // Each run has a server of its own, and the fork comes before all threads.
  const TestFolder data, notes;
  // The child plays the game that gets killed, the parent the one started afterwards on the same
  // data folder.
  if (const pid_t child = fork(); child == 0) {
    OnlineWorld earlier;
    earlier.server->listens = false;
    bool good = earlier.start(data.path);
    earlier.save().setInt(progress, 5);
    earlier.server->fault = {hex("0004 03"), [](TestServer::Peer&) {}};  // registered, never logged in
    earlier.server->listens = true;
    // Waits until the login has been swallowed and the database has written its jobs, because the
    // kill below leaves no time for that.
    good = good &&
           earlier.waitFor([&] { return !earlier.server->fault && DatabaseBase::_instance.load()->allJobsDone(); });
    // The parent cannot see the child's memory, so the password that the server was given travels
    // in a file outside the game's data folder.
    engine::replaceFile(notes.path / "password", earlier.server->accounts[10].password);
    // Leaves without running destructors, so the game cannot save or say goodbye. The exit code is
    // 0 when all went well.
    std::_Exit(!good);
  } else {
    // If fork or waitpid fails, the status stays at -1 and the next line reports it.
    int status = -1;
    waitpid(child, &status, 0);
    ASSERT_EQ(status, 0);
  }
  const std::string password = of(*engine::readFile(notes.path / "password"));
  OnlineWorld game;
  // The new server knows only this account. A game that had forgotten it would register a second
  // one, which the count of accounts below would show.
  game.server->accounts[10].password = password;
  ASSERT_TRUE(game.start(data.path) && game.waitUntilLoggedIn());
  EXPECT_EQ(game.server->accounts.size(), 1u);
  EXPECT_EQ(game.save().getInt(progress), 5);
  EXPECT_THAT(game.world->errors(), IsEmpty());
  game.world.reset();
  // The world is gone by now, so the files are in their final state. The password must not stand
  // in any of them as plain text; what cannot be read counts as empty.
  for (const auto& file : std::filesystem::recursive_directory_iterator(data.path))
    EXPECT_EQ(of(engine::readFile(file).value_or(std::vector<std::uint8_t>())).find(password), std::string::npos)
        << file;
}

TEST_P(ThreadsOnline, OnlyANewerWholeSaveComesDown) {
  struct Case {
    const char* name;
    std::int32_t ahead;
    bool wrongHash;
    const char* error;
  };
  ASSERT_TRUE(startAndLogIn() && roundTrip());
  // The numbers are added to the generation of the game's own save. An equal one is refused like
  // an older one, and 1 << 30 ahead is too far to be believed.
  for (const Case& c : {Case{"older", -1},
           {"equal", 0},
           {"damaged", 50, true, "hash not correct"},
           {"too new", 1 << 30, false, "generation too high"}}) {
    TestServer::Save copy = saveWith(9, save().generationCount + c.ahead);
    // The hash of the same bytes under another version number does not match, although the blob
    // itself is intact.
    if (c.wrongHash) copy.hash = TestServer::hashOf(copy.blob, 2);
    server.push(copy.frame());
    ASSERT_TRUE(waitFor([&, before = session().packetInfo(Network::PacketID::SaveDataOlvex).countReceived] {
      return session().packetInfo(Network::PacketID::SaveDataOlvex).countReceived > before;
    }));
    EXPECT_EQ(save().getInt(progress), 0) << c.name;
    EXPECT_TRUE(!c.error || world->logged(c.error)) << c.name;
  }
  // 5000 generations ahead are accepted. This save is not pushed but waits in the account, so it
  // comes down with the next login.
  const TestServer::Save newer = saveWith(9, save().generationCount + 5000);
  server->accounts[10].save = newer;
  session().disconnect();
  EXPECT_TRUE(waitFor([] { return save().getInt(progress) == 9; }));

  // With the server out of reach, the value after the restart can only come from what was stored
  // locally.
  server->listens = false;
  ASSERT_TRUE(restartSoftly());
  EXPECT_EQ(save().getInt(progress), 9) << "from the database";
}

TEST_P(ThreadsOnline, ConfigurationsComeInChunksAndAreKept) {
  server->listens = false;
  ASSERT_TRUE(start());
  // A clone, so that the game's present configuration does not change before the server's copy
  // arrives.
  const auto tuning = engine::clone(ResLoad::instance->GeneralConfigs);
  tuning->Changed += 1;
  tuning->MissionEnergyMax = 42;
  // Each entry has its type first and its version third. The last two must be left alone: one is
  // withdrawn, with zeros in place of its numbers, and the other has a type the game does not
  // know.
  server->configs = {{7, 1, 3, tuning->SerializeJson(false)},
      {1, 1, 4, std::to_string(engine::toInt(Loc::ID::txt_play)) + "\tGo go go\tLos\n"},
      {4, 1, 5, hex("00000007 00000020 FFFF")},
      {5, 0, 0, "withdrawn, and never seen"},
      {8, 1, 1, "unknown"}};
  server->chunkSize = 500;
  server->listens = true;
  // One sign for each of the three usable configurations: a number from type 7, a text from type 1
  // and a flag from type 4.
  const auto areApplied = [] {
    return ResLoad::instance->GeneralConfigs->MissionEnergyMax == 42 && isShown("Go go go") &&
           Main::instance->ccIntValues.getIntFlag(ClientConfigIntValues::BitValues1::adsDisabled);
  };
  EXPECT_TRUE(waitFor(areApplied));
  // The request names three configurations of 2 + 2 + 2 + 4 = 10 bytes each: 6 + 1 + 3 * 10 = 37 =
  // 0x25. The withdrawn and the unknown one are not in it.
  const std::vector request = {
      hex("00000025 0018 03 0001 0003 0007 00000000 0001 0004 0001 00000000 0001 0005 0004 00000000")};
  EXPECT_EQ(server->framesOf(24), request);
  EXPECT_GT(std::ranges::count(server->framesOf(1), hex("00000016 0001 0000000000000001 0000000000002800")), 3);
  EXPECT_THAT(world->errors(), IsEmpty());

  // The round trip gives a second request the time to reach the server, so its absence below means
  // something.
  ASSERT_TRUE(restartSoftly() && waitUntilLoggedIn() && roundTrip());
  EXPECT_TRUE(areApplied());
  EXPECT_EQ(server->framesOf(24), request) << "nothing is asked for twice";
  EXPECT_EQ(server->accounts.size(), 1u);
}

TEST_P(ThreadsOnline, AConfigurationOfUnknownTypeIsNotStored) {
  server->listens = false;
  ASSERT_TRUE(start());
  server->configs = {{4, 1, 1, "asked for"}};
  // The answer holds two configurations, the type 4 that was asked for and a type 0x012C = 300.
  // The first is stored under the name of its type; the other must not turn up under its number.
  server->fault = {hex("0018"), [](TestServer::Peer& peer) {
                     peer.send(wire::frame(24, hex("02 0001 0001 0004 00000001 20 0001 0001 012C 00000001 20")));
                   }};
  server->listens = true;
  ASSERT_TRUE(waitUntilLoggedIn());
  EXPECT_TRUE(DatabaseBase::_instance.load()->findClientConfig("IntValues"));
  EXPECT_FALSE(DatabaseBase::_instance.load()->findClientConfig("300"));
}

TEST(ThreadsTuning, ARaceIsRunWithTheServersCopyAndItsGroup) {
  OnlineWorld online;
  online.server->listens = false;
  ASSERT_TRUE(online.start());
  const auto shipped = ResLoad::instance->GeneralConfigs, tuning = engine::clone(shipped);
  tuning->Changed += 1;
  tuning->BasicRunnerSettings.MovementSpeed = 16;
  // With 100 percent, every player falls into group 0, so the test does not depend on chance.
  tuning->AbTestGroups.at(0).percentageOfUsers = 100;  // who run 15 % faster
  online.server->configs = {{7, 1, 3, tuning->SerializeJson(false)}};
  online.server->listens = true;
  ASSERT_TRUE(online.waitFor([] { return ResLoad::instance->AbTestGroupIndex == 0; }));
  // The clone went through JSON and back, and must still refer to the very same gadget data as the
  // shipped asset.
  EXPECT_EQ(ResLoad::instance->GeneralConfigs->GadgetData, shipped->GadgetData);

  const auto play = [&] { online.frame(GameWorld::frameTime); };
  RaceDirector director(play);
  ASSERT_TRUE(director.start({.gadget = "EQ_20001"}));
  for (int i = 0; i < 30; ++i) play();
  EXPECT_TRUE(director.player()->MainController->gadgetSystem);
  // Both changes must have worked together: the server's 16 times the group's 1.15 gives 18.4.
  EXPECT_FLOAT_EQ(director.player()->Settings->MovementSpeed, 16 * 1.15f);
  EXPECT_THAT(online.world->errors(), IsEmpty());
}

TEST(ServerTuning, ACopyThatNoRaceCouldRunWithIsRefused) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  const auto shipped = ResLoad::instance->GeneralConfigs;
  // Each fragment spoils one member and leaves the others as shipped. The values include zeros,
  // negative speeds, empty lists, a wrong asset and both ends of the 32-bit range; a bad value
  // inside a test group is refused as well.
  const std::pair<const char*, const char*> cases[] = {
      {R"("DefaultSpawnGroupSettings": [[1]])", "has no usable DefaultSpawnGroupSettings"},
      {R"("siteValues": {"sites": []})", "has no usable siteValues.sites"},
      {R"("multiplayerSettings": {"qualifiers": []})", "has no usable multiplayerSettings.qualifiers"},
      {R"("GadgetData": "")", "has no usable GadgetData"},
      {R"("BasicRunnerSettings": {"MovementSpeed": -1})", "has no usable MovementSpeed"},
      {R"("BasicRunnerSettings": {"wallClimbSpeed": 0})", "has no usable wallClimbSpeed"},
      {R"("BasicRunnerSettings": {"LiftUpSpeed": 0})", "has no usable LiftUpSpeed"},
      {R"("BasicRunnerSettings": {"LiftForwardSpeed": 0})", "has no usable LiftForwardSpeed"},
      {R"("GadgetData": "XFiles/Likes.asset")", "asset json deserialize fail"},
      {R"("multiplayerCollectables": [{"maxCount": 2000000000}])", "has no usable multiplayerCollectables.maxCount"},
      {R"("multiplayerCollectables": [{"maxCount": -1}])", "has no usable multiplayerCollectables.maxCount"},
      {R"("BasicRunnerSettings": {"CurveSettings": {"CurveGap": [0, 2147483647]}})", "has no usable CurveGap"},
      {R"("BasicRunnerSettings": {"CurveSettings": {"CurveLength": [-2147483648, 9]}})", "has no usable CurveLength"},
      {R"("BasicRunnerSettings": {"CurveSettings": {"VerticalCurveGap": [2000000000, 0]}})", "VerticalCurveGap"},
      {R"("SpeedIncreaseSteps": -2147483648)", "has no usable SpeedIncreaseSteps"},
      {R"("AbTestGroups": [{"ints": [["SpeedIncreaseSteps", -2147483648]]}])", "has no usable SpeedIncreaseSteps"},
  };
  for (const auto& [member, error] : cases) {
    std::string json = shipped->SerializeJson(false);
    // Inserted before the closing brace, the fragment becomes the last member of the object.
    json.insert(json.size() - 1, R"(, "Changed": 99, )" + std::string(member));  // the later of two members holds
    ResLoad::instance->OverrideAsset(
        "GeneralConfigs", 1, copyBytes(std::vector<std::uint8_t>(json.begin(), json.end())));
    // Compares the asset itself and not its contents: a refused copy leaves the old object in
    // place.
    EXPECT_EQ(ResLoad::instance->GeneralConfigs, shipped) << member;
    EXPECT_TRUE(world.logged(error)) << member;
  }
}

TEST_P(ThreadsOnline, AnOwnRunGoesUpComesBackInAPackAndIsRacedAgainst) {
  ASSERT_TRUE(startAndLogIn());
  FeatureOnOff& features = *Settings::instance->features();
  features.saveOwnGhostDatas = false;
  int frames = 0;
  const auto play = [&] {
    frame(GameWorld::frameTime);
    if (++frames % 1000 == 0) roundTrip();  // or the server might seem silent
  };
  RaceDirector director(play);
  // The spot follows from the seed, so seeds 1 to 19 are tried until the player stands where the
  // test wants him. It returns false if none fits or a race does not start.
  const auto startOnSpot = [&](int spot) {
    for (std::uint32_t seed = 1; seed < 20 && director.start({.seed = seed}); ++seed)
      if (director.player()->ghostDataRecorder->metaData.spot == spot) return true;
    return false;
  };
  ASSERT_TRUE(startOnSpot(1));
  director.startAutopilot();
  // At most 7000 frames, so a run that never ends fails the checks below instead of hanging.
  for (int left = 7000; left > 0 && !LevelController::instance->runEndedCalled; --left) play();
  // The round trip ensures that the server has the upload before its lists are read.
  ASSERT_TRUE(director.goHome() && roundTrip());
  const std::string upload = server->framesOf(32).back(), run = server->runs.back();
  // The first 4 bytes, the length, are skipped. Bytes 14 to 21 are left out of both comparisons;
  // in requests for runs an id stands there.
  EXPECT_EQ(upload.substr(4, 10), hex("0020 04 00 0001 00000000"));
  EXPECT_EQ(upload.substr(22), hex("00000001 00000005 01 01 01 0001 00000000") + sized32(run));

  // From here on the server has nothing to offer but the run just made.
  server->runs = {run};
  session().DownloadGhostDatasNow({{1, 1}});
  ASSERT_TRUE(waitFor([] { return session().ghostsDownloadedCount == 1; }));
  features.spawnOnlyBotsInMultiplayer = false;
  // Another spot than the 1 on which the run was recorded, so that the ghost and the player do not
  // claim the same place.
  ASSERT_TRUE(startOnSpot(3));
  for (int i = 0; i < 180; ++i) play();
  const auto& ghosts = LevelController::instance->multiplayerController->playbackControllers;
  ASSERT_EQ(ghosts.size(), 1u) << "the other spots have substitutes";
  EXPECT_GT(ghosts[0]->transform().position().z, 20);
  // The ghost's end lies far down the track, so the whole run came back and not just its
  // beginning.
  EXPECT_GT(ghosts[0]->finalPosZ(), 500);
  EXPECT_THAT(world->errors(), IsEmpty());
}

TEST_P(ThreadsOnline, AsksByItselfForTheRunsThatEachRaceLacks) {
  downloadsGhosts = true;
  server->listens = false;
  ASSERT_TRUE(start());
  for (std::int16_t i = 0; i < 300; ++i) server->runs.push_back(runOf(2, i % 60, i));  // the first gets an id here
  // The ids start at 1000, clear of the 0 to 299 of the other race. 300 + 250 gives the 550 runs
  // awaited below.
  for (std::int16_t i = 0; i < 250; ++i) server->runs.push_back(runOf(3, i % 75, 1000 + i));
  server->listens = true;
  ASSERT_TRUE(waitUntilLoggedIn());
  for (int i = 0; i < 20; ++i) frame(0.25f);  // its first request came too early
  ASSERT_TRUE(waitFor([] { return !session().ghostDataDownloadOngoing && session().ghostsDownloadedCount == 550; }));
  // The frame has 0x2B = 43 bytes. At byte 14 stands an id of 8 bytes, here 0, and at byte 22 the
  // number of runs wanted, 0xFA = 250.
  EXPECT_EQ(server->framesOf(32).back(),
      hex("0000002B 0020 02 00 0001 00000000 0000000000000000 000000FA 00000005 01 01") +
          i8(std::ssize(ResLoad::instance->races->playedRaces())) + hex("0000 00000000 00000000"))
      << "for the last race";

  // Cleared so that only the requests made from now on are counted.
  server->frames.clear();
  session().DownloadGhostDatasNow({{1, 2}, {1, 3}});
  ASSERT_TRUE(waitFor([] { return !session().ghostDataDownloadOngoing; }));
  const std::vector<std::string> again = server->framesOf(32);
  ASSERT_EQ(again.size(), 1u) << "the third has enough";
  // The number wanted is 250 less what is stored. Race 2 holds 300 runs, which gives -50; race 3
  // holds 250, which gives 0, and is not asked for.
  EXPECT_EQ(again[0].substr(14, 12), i64(777) + i32(-50));
  EXPECT_THAT(world->errors(), IsEmpty());
}

TEST_P(ThreadsOnline, StoresOfAPackOnlyWhatBelongsThere) {
  ASSERT_TRUE(startAndLogIn());
  const std::string good = runOf(1, 0, 5), two = TestServer::ghostPack(1, 1, {good, good});
  // Overwrites the 2 bytes at offset 33 that hold the number of runs. With 3 the reader runs out
  // of data, with 1 it stops before the end; both must be reported.
  const auto withCount = [&](int count) { return std::string(two).replace(33, 2, i16(count)); };
  const std::string races = std::to_string(ResLoad::instance->races->playedRaces().size());
  const std::pair<std::string, std::string> damaged[] = {{withCount(3), "GhostData read fail 3/3"},
      {withCount(1), "GhostData end position"},
      {TestServer::ghostPack(1, 99, {runOf(99, 0, 6)}), "LocationId 1 raceId oob 99 max " + races}};
  for (const auto& [pack, error] : damaged) {
    server.push(pack);
    EXPECT_TRUE(waitForError(error)) << error;
  }
  // Of these six only the last fits: the others have another race, a spot above 219, a negative
  // spot, a negative id, or are no run at all. One bad run does not spoil the rest of its pack.
  server.push(TestServer::ghostPack(
      1, 1, {runOf(2, 1, 7), runOf(1, 220, 8), runOf(1, -1, 9), runOf(1, 2, -10), "no run", runOf(1, 219, 11)}));
  ASSERT_TRUE(waitFor([] { return session().ghostsDownloadedCount > 0; }));
  // Joins the ids of the whole table into one text, so any run stored besides 11 would show.
  Quennet::Database::JobReadString stored("SELECT group_concat(runId) FROM GhostData;");
  DatabaseBase::_instance.load()->executeSelect(stored);
  EXPECT_EQ(stored.value, "11");
}

TEST_P(ThreadsOnline, StoresAThousandRunsOfAPackAndNoMoreForThatRace) {
  ASSERT_TRUE(startAndLogIn());
  std::int64_t nextId = 1;
  // The first pack is stored whole. The second is cut to 1000 runs, as it finds only 600 there,
  // and the third finds 1600 and adds nothing.
  for (const std::size_t size : {600, 1100, 600}) {  // all at once, so none is stored when the next one comes
    std::vector<std::string> runs(size);
    for (std::string& run : runs) run = runOf(1, 0, nextId++);
    for (std::string pack = TestServer::ghostPack(1, 1, runs); !pack.empty();) {
      const std::string part = pack.substr(0, 50'000);
      pack.erase(0, part.size());
      // The part has already been taken off the pack, so its size is what is still to come. The
      // last chunk therefore carries 0, which ends the transfer.
      server.push(chunk(std::ssize(pack), part));
    }
  }
  ASSERT_TRUE(waitFor([] { return session().ghostsDownloadedCount > 0; }) && roundTrip());
  // The count is right only when the database has finished writing the runs.
  ASSERT_TRUE(waitFor([] { return DatabaseBase::_instance.load()->allJobsDone(); }));
  Quennet::Database::JobReadInt stored("SELECT COUNT(*) FROM GhostData;");
  DatabaseBase::_instance.load()->executeSelect(stored);
  EXPECT_EQ(stored.value, 600 + 1000) << "the third pack found more than a thousand";
}

TEST_P(ThreadsOnline, TheNotificationsSwitchKeepsTheConnection) {
  ASSERT_TRUE(startAndLogIn());
  const bool before = DataHandlerBase::_instance->IsNotificationPersmissionGiven();
  EventHandler::instance->DefaultBehaviour(Quennet::Input::ID::Button_ToggleNotifications);
  EXPECT_NE(DataHandlerBase::_instance->IsNotificationPersmissionGiven(), before);
  EXPECT_TRUE(roundTrip());
  EXPECT_EQ(server->connections, 1);
}

TEST_P(ThreadsOnline, OffersCodesFriendsAndTheDeletionOfData) {
  using Network::SoMeNetworks;
  ASSERT_TRUE(startAndLogIn());
  Network::SessionServices& services = session().services();
  // Arms a single reply to the next packet of this id, so it has to be called again before each
  // request that needs one.
  const auto answer = [&](int id, std::string reply) {
    server->fault = {i16(id), [reply](TestServer::Peer& peer) { peer.send(reply); }};
  };

  answer(26, wire::frame(26, i64(0) + sized16(utf16("X")) + sized16(utf16("coins=100"))));
  EXPECT_TRUE(services.tryClaimPromoCode("X"));
  // Refused because the first code is still unanswered. Only the reply, awaited next, makes room
  // for another.
  EXPECT_FALSE(services.tryClaimPromoCode("Y"));
  EXPECT_TRUE(waitFor([&] { return services.canTryToClaimPromoCode(); }));
  // 4 + 2 + 8 + 2 + 2 + 2 = 20 = 0x14 bytes. The text is UTF-16 with the low byte first, so X
  // becomes 5800 with a size of 2.
  EXPECT_EQ(server->framesOf(26).at(0), hex("00000014 001A 00000000 00000000 0002 5800 0000"));

  // The second round shows that a finished login leaves the service ready for another.
  for (int logins = 0; logins < 2;) {
    answer(15, wire::frame(15, hex("03 01 0000 0000") + i64(0)));
    ASSERT_TRUE(services.sendSomeLogin(SoMeNetworks::GooglePlay, "token", [&](const auto&) { ++logins; }));
    ASSERT_TRUE(waitFor([&, before = logins] { return logins > before; }));
  }

  services.listFacebookFriends = {{{"ab", "Ann"}, {"../c", "Cy"}}};
  answer(29, wire::frame(29, hex("02 0B 00 0000")));  // busy
  EXPECT_TRUE(services.sendGetHighscores(true, true));
  ASSERT_TRUE(roundTrip());
  // The reply gives each name as an offset and a size within "ab../c". The first is 0 and 2; the
  // second is 2 and 5, which ends at 7 in a text of 6 and must be refused, as the log shows below.
  answer(29, wire::frame(29, hex("02 01 02 0000000000000021 0000 02 0000000000000022 0002 05 0006") + "ab../c"));
  for (int i = 0; i < 3; ++i) frame(0.25f);
  ASSERT_TRUE(waitFor([&] { return !server->framesOf(28).empty(); }));
  // The second request, sent by itself after the busy answer. Here the sizes are right: 2 and 4
  // make up the 6 characters.
  EXPECT_EQ(server->framesOf(29).at(1),
      hex("00000027 001D 02 00 02 0000000000000000 0000 02 0000000000000000 0002 04 0006") + "ab../c");
  EXPECT_EQ(server->framesOf(28).at(0).substr(31, 12), i32(2) + i64(0x21));
  EXPECT_TRUE(world->logged("Some id string oob 7 index 1"));
  EXPECT_THAT(services.getFriend(0x21, SoMeNetworks::Facebook)->getIconSavePath(), testing::EndsWith("/ab.png"));
  // An id that contains a path gets no file name, since the picture would otherwise land outside
  // its folder.
  EXPECT_EQ(services.listFacebookFriends->at(1).getIconSavePath(), "");

  answer(30, wire::frame(30, hex("00000001 00000001 000000000000000A 0000 0000")));
  EXPECT_TRUE(services.sendGDPRRequest({.requestType = Network::GDPRRequestTypes::DeleteData, .userId = 10}));
  ASSERT_TRUE(waitFor([] { return client().onHold; }));
  // The result is ignored because no attempt is expected. This only lets time pass, and the count
  // of connections then shows that the client kept still.
  hurryUntil([] { return client().hasAttempts(); });
  EXPECT_EQ(server->connections, 1);
  EXPECT_TRUE(restartSoftly() && waitUntilLoggedIn());
}

TEST_P(ThreadsOnline, LeavesAServerOnlyWhenItHasTakenEverything) {
  ASSERT_TRUE(startAndLogIn());
  const int queries = server->listQueries;
  EXPECT_TRUE(session().sendPacket_SaveChanges({}, false));
  EXPECT_TRUE(session().closeConnectionAfterPing());
  ASSERT_TRUE(waitFor([&] { return server->logins == 2; }));
  // The changes were sent just before the close was requested and still arrived, exactly once.
  EXPECT_EQ(server->framesOf(19).size(), 1u);
  EXPECT_GT(server->listQueries, queries);
  EXPECT_THAT(world->errors(), IsEmpty());
}

TEST_P(ThreadsOnline, RestartsSoftlyAtEveryStepOfAConnection) {
  server->configs = {{4, 1, 5, std::string(64, 'x')}};
  server->fault = {hex("0003"), [](TestServer::Peer&) {}};
  ASSERT_TRUE(start());
  // Each round waits until the client has reached the step armed before, arms the next one and
  // restarts in the middle. No packet of the client begins with FFFF, so the last fault never
  // strikes and the login can finish.
  for (const char* const next : {"0004 01", "0004 02", "0004 03", "0018", "FFFF"}) {
    ASSERT_TRUE(waitFor([&] { return !server->fault; }));
    // Announces 100 more bytes that never come, so the restart also interrupts a half-received
    // transfer.
    server->fault = {hex(next), [](TestServer::Peer& peer) { peer.send(chunk(100, "the beginning")); }};
    ASSERT_TRUE(restartSoftly()) << next;
  }
  EXPECT_TRUE(waitUntilLoggedIn());
  // Without its first letter the word is found in either spelling, Exception or exception.
  EXPECT_FALSE(world->logged("xception"));
}

class ThreadsQuit : public testing::TestWithParam<std::tuple<bool, int>>, public OnlineWorld {};
// The range 0 to 3 stands for the values of Silence in the test below; a new one there needs a
// higher bound here.
INSTANTIATE_TEST_SUITE_P(, ThreadsQuit, testing::Combine(testing::Bool(), testing::Range(0, 4)));

TEST_P(ThreadsQuit, DoesNotWaitForASilentServer) {
  enum Silence { Balancer, Handshake, Login, Everything };
  threaded = std::get<0>(GetParam());
  const int silence = std::get<1>(GetParam());
  server->answersUdp = server->answersTcp = silence != Balancer;
  server->shakesHands = silence != Handshake;
  if (silence == Login) server->fault = {hex("0004 03"), [](TestServer::Peer&) {}};
  const TestFolder data(memoryFolder());  // on a busy disk, the last save may take a second by itself
  ASSERT_TRUE(start(data.path));
  // Each kind of silence has its own sign that the game is now waiting for the server, and the
  // quit must come at that moment.
  ASSERT_TRUE(waitFor([&] {
    return silence == Balancer    ? server->listQueries > 0
           : silence == Handshake ? server->connections > 0
           : silence == Login     ? !server->fault
                                  : session().isLoggedIn();
  }));
  const auto deaf = std::make_shared<std::atomic<bool>>(silence == Everything);
  if (*deaf) {  // it stops reading, and what the game sends piles up
    // Blocks the server inside the act, so it no longer reads. The 20 packets of a megabyte each
    // are meant to be more than the connection can take up.
    server.tell([deaf](TestServer::Peer&) { deaf->wait(true); });
    for (int i = 0; i < 20; ++i) session().send(PacketSharedData::ghostUpload({1, 1}, 0, makeBytes(1'000'000)));
  }
  const auto begin = std::chrono::steady_clock::now();
  // Only the end of the game is timed, and it must take less than a second of real time.
  world.reset();
  const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - begin;
  EXPECT_LT(seconds.count(), 1);
  RecordProperty("seconds", std::to_string(seconds.count()));
  *deaf = false;
  // Wakes the server from its wait in the act, where it would otherwise stay for good.
  deaf->notify_all();
}
