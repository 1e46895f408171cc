/*
 * Takes DataHandler through starts, focus changes, pauses and quits, and checks session counts,
 * statistics, dates and what reaches the SaveData table. pass() moves the clock between the calls,
 * so hours and days go by at once. store() shows the values in memory and look() those in the
 * database; comparing the two tells whether a change has been written.
 */
#include "game/persistence/save/DataHandler.hpp"

#include "engine/base/Registration.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/net/session/PacketHandler.hpp"
#include "tests/persistence/TestGame.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

// Counts the calls of reset() instead of acting on them. The empty start and frame hooks keep the
// handler idle, so the count shows only what the code under test asked for.
class TestSession : public PacketHandler {
public:
  int disconnected = 0;
  void reset() override { ++disconnected; }
  void onStart() override {}
  void onFrame() override {}
};
COMPONENT(TestSession, PacketHandler);

namespace {

using testing::IsEmpty;
using testing::MatchesRegex;

class DataHandlerTest : public testing::Test, public TestGame {
protected:
  std::int32_t sessions() { return store().getInt(IntValues::SessionCount); }
  std::string storedGeneration() const { return look("SELECT generationCount FROM SaveData;").at(0); }
  // A change such as modifyInt() moves generationCount in memory, and a save writes the count
  // along, so equal numbers mean that no change is waiting.
  bool everythingIsSaved() { return storedGeneration() == std::to_string(store().generationCount); }
};

TEST_F(DataHandlerTest, KnowsThePlayerAtTheNextStart) {
  ASSERT_TRUE(start());
  const std::string guid = store().guidString;
  EXPECT_THAT(guid, MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
  EXPECT_EQ(store().getInt(IntValues::Version), 1);
  EXPECT_EQ(data->getSecondsSinceFirstLaunch(), 0);
  RuntimeStatisticsBase::Add(RUNTIMESTAT::CountRuns, 2);
  pass(86400);

  ASSERT_TRUE(restart());
  EXPECT_EQ(store().guidString, guid);
  EXPECT_EQ(sessions(), 2);
  EXPECT_EQ(data->getDaysSinceFirstLaunch(), 1);
  EXPECT_EQ(store().getStat(RUNTIMESTAT::CountRuns), 2);
  EXPECT_THAT(errors, IsEmpty());
}

TEST_F(DataHandlerTest, WritesAGuidInItsMixedOrder) {
  ASSERT_TRUE(start());
  // The first number fills the first three groups, each with its bytes reversed: 00112233 becomes
  // 33221100, 4455 becomes 5544 and 6677 becomes 7766. The second number keeps its order.
  store().setLong(LongValues::PluginUserId1, 0x0011223344556677);
  store().setLong(LongValues::PluginUserId2, static_cast<std::int64_t>(0x8899AABBCCDDEEFF));
  data->initUserData(1);
  EXPECT_EQ(store().guidString, "33221100-5544-7766-8899-aabbccddeeff");
}

TEST_F(DataHandlerTest, EndsTheSessionAfterALongAbsence) {
  struct Case {
    const char* name;
    std::int64_t seconds;
    bool pause;  // else only the focus is lost
    bool ignored;
    std::int32_t sessions;  // more than before
  };
  ASSERT_TRUE(start());
  // The limit lies between 299 and 301 seconds. The advert comes last because its
  // ignoreApplicationPause(true) is not taken back in the loop and would hold for later cases.
  for (const Case& c : {
           Case{"short", 299, true, false, 0},
           Case{"long", 301, true, false, 1},
           Case{"long without focus, short pause", 301, false, false, 1},
           Case{"long advert, which must come last", 900, true, true, 0},
       }) {
    SCOPED_TRACE(c.name);
    if (c.ignored) MainBase::instance->ignoreApplicationPause(true, IgnoreApplicationPauseReason::ShowAd);
    const std::int32_t before = sessions();
    store().modifyInt(IntValues::Likes, 1);
    data->onFocus(false);
    if (c.pause) data->onPause(true);
    EXPECT_EQ(everythingIsSaved(), c.ignored);
    pass(c.seconds);
    data->onPause(false);
    world.frames();
    EXPECT_EQ(sessions() - before, c.sessions);
    // A short absence leaves the change waiting. A new session writes it, and the ignored pause
    // had it written before the absence.
    EXPECT_EQ(everythingIsSaved(), c.ignored || c.sessions > 0);
    EXPECT_TRUE(data->_sessionOpen);
  }
}

TEST_F(DataHandlerTest, LeavesTheServerAndReturns) {
  const auto client = engine::SceneObject::create("Client")->addComponent<NetworkClient>();
  const auto session = engine::SceneObject::create("Server session")->addComponent<TestSession>();
  ASSERT_TRUE(start());
  data->CloseSession(false);
  EXPECT_EQ(session->disconnected, 0) << "without networking";

  settings->featuresAssetBase->networking = true;
  data->savePlayerData({.sendToServer = true});
  EXPECT_EQ(session->disconnected, 0);
  data->savePlayerData({.disconnectNetwork = true});
  EXPECT_EQ(session->disconnected, 1) << "also when there is nothing to save";

  session->internetAccessFlags = InternetAccessFlags::Login;
  data->onPause(true);
  EXPECT_EQ(session->internetAccessFlags, InternetAccessFlags::None);
  pass(301);
  data->onPause(false);
  EXPECT_TRUE(data->_sessionOpen);
  EXPECT_GT(client->timeSinceLastConnectTry, 5);
  data->onQuit();
  EXPECT_TRUE(client->onHold);
  // One disconnect came from disconnectNetwork above; pause, return and quit together add just one
  // more.
  EXPECT_EQ(session->disconnected, 2);
  EXPECT_FALSE(database->db.isOpen());
}

TEST_F(DataHandlerTest, CountsARunOnceOverAllSessions) {
  ASSERT_TRUE(start());
  const auto lifetime = [this] { return store().getStat(RUNTIMESTAT::CountRuns); };
  RuntimeStatisticsBase::Add(RUNTIMESTAT::CountRuns, 1);
  data->CloseSession(false);
  EXPECT_EQ(lifetime(), 1);
  // Opening again takes the 1 out of the stored total, and the run lives on outside it until the
  // next close stores 1 + 1 = 2. Were it left in, it would count twice: 1 + 2 = 3.
  data->OpenSession();
  EXPECT_EQ(lifetime(), 0);
  RuntimeStatisticsBase::Add(RUNTIMESTAT::CountRuns, 1);
  data->CloseSession(true);
  EXPECT_EQ(lifetime(), 2);
  EXPECT_EQ(RuntimeStatisticsBase::Get(RUNTIMESTAT::CountRuns), 0);
}

TEST_F(DataHandlerTest, CountsDaysByTheLocalDate) {
  struct Case {
    const char* name;
    std::int64_t hours;  // since the session before
    std::int32_t activeDays, sessionsToday;
  };
  ASSERT_TRUE(start());
  for (const Case& c : {
           // The clock starts late on the last day of the year: 1 hour later it is the same date
           // and 3 hours later the next, so a day is counted long before 24 hours are over.
           Case{"still the last day of the year", 1, 0, 2},
           Case{"New Year", 2, 1, 1},
           Case{"later on that day", 20, 1, 2},
           Case{"the next morning", 10, 2, 1},
       }) {
    SCOPED_TRACE(c.name);
    pass(c.hours * 3600);
    data->CloseSession(false);
    data->OpenSession();
    EXPECT_EQ(store().getInt(IntValues::ActiveDaysAfterInstall), c.activeDays);
    EXPECT_EQ(store().getInt(IntValues::SessionsCurrentDay), c.sessionsToday);
  }
}

TEST_F(DataHandlerTest, TakesSaveDataOfALaterVersion) {
  ASSERT_TRUE(start());
  store().setInt(IntValues::Version, 2);
  // Read after the version was set, so that the last check shows that forcing the version down
  // does not itself count as a change.
  const std::int32_t changes = store().generationCount;
  EXPECT_EQ(data->initUserData(2), 1);
  EXPECT_TRUE(logged("forcing save data version down from 2 to 1"));
  EXPECT_EQ(store().getInt(IntValues::Version), 1);
  EXPECT_EQ(store().generationCount, changes);
}

}  // namespace
