/*
 * Drives the whole game through one round trip by raising button events directly: menu, loading,
 * race, menu. Each stage depends on the state that the one before has left, so the order of the
 * steps matters.
 */
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/ui/events/EventHandler.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/GameWorld.hpp"

#include <gtest/gtest.h>

using Quennet::Input::ID;

// The real game, from the menu into a race and back, by the events that its buttons send.
TEST(EventTable, LeadsIntoARaceAndBack) {
  GameWorld world;
  // Has to stop the test on failure, because the next lines dereference objects of the running
  // game.
  ASSERT_TRUE(world.reachMenu());
  world.forgetErrors();
  EventHandler& events = *EventHandler::instance;
  // A reference, so it shows the counts as they stand after the race has started.
  const PlayerProgress::RaceRecords& records = RaceModule::Instance()->RaceRecordPlayerProgress->value;

  Gval::playerTransform->object().setActive(false);
  events.DefaultBehaviour(ID::Button_StartGame, "3");  // without a runner nothing starts
  EXPECT_TRUE(GameWorld::isState(GAMESTATE::MainMenu));
  Gval::playerTransform->object().setActive(true);

  MainBase::UserDataInstance()->setInt(IntValues::FarthestGuide_Seen, 1);
  events.DefaultBehaviour(ID::Button_GoToRace);
  EXPECT_EQ(GUIPanels::instance->activePanelCount(), 0);
  // Checks two counters at once: one race start and one round start give 1 + 10 * 1 = 11.
  EXPECT_EQ(records.raceStartCount + 10 * records.roundStartCount, 11);
  EXPECT_EQ(Main::instance->RuntimeStatisticsValues->PlayMode(), PLAYMODE::multiplayer);
  EXPECT_TRUE(events.IsInputBlocked());

  // The block on input does not stop a directly raised event. It reaches the game, which refuses
  // it because a level is already loading.
  events.DefaultBehaviour(ID::Button_StartGame, "3");
  EXPECT_TRUE(world.logged("Bad GameState to enter level 3 LoadingScreen"));
  // The instance may still be null while loading, so it is tested first.
  ASSERT_TRUE(world.until([] { return LevelController::instance && LevelController::instance->InitializeDone(); }));
  EXPECT_FALSE(events.IsInputBlocked());
  EXPECT_GT(Main::instance->RuntimeStatisticsValues->loadTimeSeconds, 0);

  events.DefaultBehaviour(ID::Button_Menu);
  EXPECT_TRUE(world.until(GameWorld::inMenu));
  EXPECT_TRUE(GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_Home));
}
