/*
 * Checks what Settings does once save data has loaded and how it waits for an advertising id. The
 * fixture adds TestSettings, TestData and Analytics to a world with a TestMain, whose messages the
 * tests read. Calls to saveDataLoaded start work that goes on over later frames, so the tests let
 * frames pass before they look at the saves or messages.
 */
#include "engine/base/Registration.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/net/session/PacketHandler.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "tests/framework/TestSettings.hpp"
#include "tests/support/TestMain.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using testing::ElementsAre;

// A session that does nothing by itself: the empty overrides keep the base's start and frame work
// out, so the tests alone set its state.
class TestSession : public PacketHandler {
public:
  void connect(std::int64_t milliseconds) {
    encrypted = saveReceived = true;
    // Tests call connect repeatedly, so the client is added just the first time.
    if (!NetworkClient::instance) object().addComponent<NetworkClient>()->connected = true;
    ticksStartedConnecting = 5'000'000;
    // A millisecond has 10'000 ticks: 60'001 ms give 5'000'000 + 600'010'000 = 605'010'000, the
    // number in the expected message.
    ticksSaveDataReceived = ticksStartedConnecting + milliseconds * 10'000;
  }
  void ApplyAllClientConfigsNow() override {}
  void onStart() override {}
  void onFrame() override {}
};

COMPONENT(TestSession, PacketHandler);

template <class T> engine::Ref<T> add() { return engine::SceneObject::create("Part of the game")->addComponent<T>(); }

class SettingsTest : public testing::Test {
protected:
  SettingsTest() {
    main = TestMain::create();
    settings = add<TestSettings>();
    data = add<TestData>();
    add<Analytics>();
    world.frames();
  }

  TestWorld world;
  engine::Ref<TestMain> main;
  engine::Ref<TestSettings> settings;
  engine::Ref<TestData> data;
};

TEST_F(SettingsTest, OpensTheFirstSessionAndSaves) {
  settings->featuresAssetBase->networking = true;
  add<TestSession>();
  settings->saveDataLoaded(true, false);
  EXPECT_TRUE(data->_sessionOpen);
  EXPECT_EQ(data->sessionsAfterFullLaunch, 1);
  EXPECT_EQ(settings->checks, 1);
  EXPECT_EQ(data->saves, 1);
  world.frames(5);
  EXPECT_TRUE(settings->pluginsInitialized);
  // One save happens within the call, the second only as frames pass.
  EXPECT_EQ(data->saves, 2);

  settings->saveDataLoaded(false, false);  // the server had nothing new
  world.frames(5);
  EXPECT_EQ(settings->checks, 1);
  EXPECT_EQ(data->saves, 2);
  // Either flag alone leads to a check of the user data, but the session that is already open must
  // not be counted again.
  settings->saveDataLoaded(false, true);
  world.frames(5);
  EXPECT_EQ(settings->checks, 2);
  EXPECT_EQ(data->saves, 3);
  EXPECT_EQ(data->sessionsAfterFullLaunch, 1);
}

TEST_F(SettingsTest, LogsATimeToConnectThatCannotBeTrue) {
  settings->featuresAssetBase->networking = true;
  data->_sessionOpenOnce = true;
  const auto session = add<TestSession>();
  // 0 and 60'000 are the accepted limits and log nothing; 60'001 is reported as -2 and a negative
  // time as well.
  for (const std::int64_t milliseconds : {0, 60'000, 60'001, -3}) {
    session->connect(milliseconds);
    settings->saveDataLoaded(false, false);
    world.frames(5);
  }
  EXPECT_THAT(main->messages(),
      ElementsAre("could not calculate connect time -2 ticksSaveDataReceived 605010000 ticksStartedConnecting 5000000",
          "could not calculate connect time -3 ticksSaveDataReceived 4970000 ticksStartedConnecting 5000000"));
}

TEST_F(SettingsTest, WaitsFiveSecondsForTheAdvertisingId) {
  const auto canContinue = std::make_shared<JobQueueJobs::IntReference>();
  // The request is accepted but nobody calls answer, so the first routine has to run into its time
  // limit.
  settings->advertisingIds = true;
  settings->startRoutine(settings->InitErrorTrackingPlugins("user", true, canContinue));
  // After 49 frames the routine must still wait, and three frames later it must have gone on
  // without an id.
  world.frames(49);
  EXPECT_EQ(canContinue->Value, 0);
  world.frames(3);
  EXPECT_EQ(canContinue->Value, 1);
  EXPECT_THAT(main->messages(), ElementsAre("Could not get advertisingId"));
  EXPECT_TRUE(data->userDataBase->getIntFlag(IntValueFlag::AnalyticsInit));

  canContinue->Value = 0;
  settings->startRoutine(settings->InitErrorTrackingPlugins("user", true, canContinue));
  // Calls the receiver kept by requestAdvertisingId in place of the system. Two frames are then
  // enough, with no wait for the time limit.
  settings->answer("an id");
  world.frames(2);
  EXPECT_EQ(canContinue->Value, 1);
  EXPECT_EQ(settings->advertisingId, "an id");
}

}  // namespace
