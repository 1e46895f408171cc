/*
 * Follows the player's data through long absences, quitting, level changes and restarts within the
 * application. The tests change the likes in memory and do not save them themselves, so a right
 * value afterwards shows that the game did. What was stored is read either straight from the
 * database or through a new start on the same data.
 */
#include "engine/scene/Scenes.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/flow/ApplicationReload.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "tests/support/GameWorld.hpp"

namespace {

UserData& userData() { return *DataHandler::instance->userData; }

// The likes that the file holds.
std::int32_t storedLikes() {
  // Reads the save from the database into fresh user data, so a value that exists only in memory
  // is not mistaken for a stored one.
  const auto read = Quennet::Database::makeJob<Quennet::Database::ReadSaveData>(MainBase::account->accountId);
  Database::instance->executeSelect(*read);
  UserData store;
  store.LoadSave(read->version, read->timestamp, read->generationCount, read->rawData);
  return store.getInt(IntValues::Likes);
}

}  // namespace

TEST(ThreadsSession, EndsWithALongAbsenceAndNothingIsLost) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  const std::int32_t first = userData().getInt(IntValues::SessionCount);

  userData().setInt(IntValues::Likes, 5);
  const auto leaveFor = [&](float seconds) {
    world.application.focus(false);
    world.application.pause(true);
    world.frames();
    // Makes the first frame after the pause as long as the absence, so minutes pass without
    // waiting for them. The usual frame time has to come back before anything else runs.
    world.application.setFixedFrameTime(seconds);
    world.application.pause(false);
    world.application.focus(true);
    world.frames();
    world.application.setFixedFrameTime(GameWorld::frameTime);
    world.seconds(1);
  };
  // The limit lies between the two absences: 290 seconds continue the session, 310 begin another.
  // The likes must have been stored by then.
  leaveFor(290);
  EXPECT_EQ(userData().getInt(IntValues::SessionCount), first);
  leaveFor(310);
  EXPECT_EQ(userData().getInt(IntValues::SessionCount), first + 1);
  EXPECT_EQ(storedLikes(), 5);
  EXPECT_TRUE(GameWorld::inMenu());
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(ThreadsSession, QuittingInARaceSavesAndEndsTheWayBack) {
  const TestFolder data;
  GameWorld::earlierRun(data.path, [](GameWorld& world) {
    ASSERT_TRUE(world.reachMenu());
    Main::instance->loadLevel();
    // Ten frames into the loading of a level, so quitting meets the game on its way.
    world.frames(10);
    userData().setInt(IntValues::Likes, 6);
    MainBase::quit();
    world.frames();
    EXPECT_EQ(world.errors(), std::vector<std::string>());
  });
  GameWorld world(data.path);
  ASSERT_TRUE(world.reachMenu());
  EXPECT_EQ(userData().getInt(IntValues::Likes), 6);
}

TEST(ThreadsSession, ALevelSavesButNeverOverSaveDataThatCouldNotBeRead) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  for (const bool unread : {false, true}) {
    // With false the likes go from 0 to 1 and are stored. With true they become 2 in memory, but
    // the stored 1 must stay, since a save that could not be read might still hold the player's
    // progress.
    userData().storedDataUnread = unread;
    userData().modifyInt(IntValues::Likes, 1);
    Main::instance->loadLevel();
    ASSERT_TRUE(world.until([] { return GameWorld::isState(GAMESTATE::Game); }));
    EXPECT_EQ(storedLikes(), 1);
    Main::instance->loadMenu("", GAMESTATE::MainMenu);
    ASSERT_TRUE(world.until(GameWorld::inMenu));
  }
}

TEST(ThreadsSession, ARestartWithinTheApplicationBeginsAgainWithWhatIsStored) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  world.seconds(1);
  // Counted after the menu has had a second to settle, as after each restart below, so the numbers
  // can be compared.
  const std::size_t objects = engine::Scenes::findAll<engine::Transform>().size();
  for (int restart = 1; restart <= 3 && !HasFailure(); ++restart) {
    userData().setInt(IntValues::Likes, restart);
    const engine::Ref<Main> old = Main::instance;
    old->doApplicationReload();
    // Waits until the old Main is destroyed and loading has begun, or reachMenu could be content
    // with the menu that is about to go.
    ASSERT_TRUE(world.until([&] { return !old && Loading::instance; }));
    ASSERT_TRUE(world.reachMenu());
    world.seconds(1);
    EXPECT_EQ(userData().getInt(IntValues::Likes), restart);
    // The object that carries out the restart must not outlive it.
    EXPECT_FALSE(ApplicationReload::instance);
    EXPECT_EQ(engine::Scenes::findAll<engine::Transform>().size(), objects) << "nothing stands there twice";
  }
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}
