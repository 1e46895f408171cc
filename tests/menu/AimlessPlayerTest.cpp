#include "engine/time/Time.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/time/DateTime.hpp"
#include "tests/support/GameWorld.hpp"
#include "tools/races/RaceDirector.hpp"

#include <random>

namespace {

int numberFrom(const char* variable, int otherwise) {
  return std::getenv(variable) ? std::atoi(std::getenv(variable)) : otherwise;
}

// Runs well, and so wins all that there is to win; but in the menus he taps anywhere and presses the back key.
class AimlessPlayer {
public:
  AimlessPlayer(GameWorld& world, unsigned seed) : world(world), random(seed) {}

  std::int32_t rounds = 0;  // that he has started

  void act() {
    const engine::Ref<LevelController> level = LevelController::instance;
    if (level && level->updateMultiplayerController && level != lastRace) {
      lastRace = level;
      ++rounds;
      RaceDirector::startAutopilot();
    }
    const bool isRacing = level && Main::instance->RuntimeStatisticsValues->PlayMode() == PLAYMODE::multiplayer &&
                          !level->RunEnding && engine::Time::timeScale() > 0;
    if (oneIn(isRacing ? 3000 : 3)) oneIn(12) ? world.pressBackKey() : world.tap(choosePlace());
    world.frames();
  }

private:
  int pick(std::size_t count) { return static_cast<int>(random() % count); }
  bool oneIn(std::size_t count) { return pick(count) == 0; }

  engine::Vector2 choosePlace() {
    std::vector<engine::Vector2> buttons;
    for (const auto& button : engine::Scenes::findAll<InputListener>()) {
      if (button->arg2 == Quennet::Input::ID::Button_CloseApplication)
        button->arg2 = Quennet::Input::ID::Button_ClosePanel;
      // He would seldom see a final otherwise.
      const bool givesUp = button->arg2 == Quennet::Input::ID::Button_QuitRaceConfirmation;
      if (button->activeAndEnabled() && (!givesUp || oneIn(10))) buttons.push_back(button->transform().position().xy());
    }
    if (buttons.empty() || oneIn(5)) return {static_cast<float>(pick(540)), static_cast<float>(pick(960))};
    return buttons[pick(buttons.size())];
  }

  GameWorld& world;
  std::mt19937 random;
  engine::Ref<LevelController> lastRace;
};

std::string whereHeIs() {
  return GUIPanels::instance->ActivePanelsDebug() + ", filter " +
         engine::nameOf(EventHandlerBase::_instance->onlyAllowInputId);
}

class AimlessPlayerTest : public testing::TestWithParam<int> {};

}  // namespace

TEST_P(AimlessPlayerTest, AlwaysFindsHisWayIntoAnotherRace) {
  constexpr double longestSearch = 1800;  // seconds
  const unsigned seed = GetParam();
  GameWorld world([&](engine::ApplicationSettings& settings) {
    RaceDirector::skipTheIntroduction();
    settings.randomSeed = seed;
    settings.fixedFrameTime = 1 / 30.0f;
    // Bags train five times as fast.
    settings.utcClock = [] {
      static const DateTime start = *DateTime::parse("2025-01-08 10:00:00");
      return start.ticks + static_cast<std::int64_t>(engine::Time::unscaledTime() * 5 * DateTime::ticksPerSecond);
    };
  });
  ASSERT_TRUE(world.reachMenu());
  // Each begins at another place of the victory road, and strong enough to win.
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  progress.victoryRoadPlayerProgress->value.trophies = static_cast<std::int32_t>((seed - 1) % 12 * 10);
  progress.stats->value.run = 150;

  AimlessPlayer player(world, seed);
  // Further up the road he may win another gadget first, and then has no lesson about upgrades.
  const auto hasLearnedAll = [beginner = progress.victoryRoadPlayerProgress->value.trophies == 0] {
    return !beginner || TutorialPlayerProgressModule::Instance()->GetState(TutorialType::PlayUpgradedGadget) ==
                            TutorialState::Completed;
  };
  while (!hasLearnedAll() || player.rounds < numberFrom("AIMLESS_ROUNDS", 4)) {
    ASSERT_TRUE(hasLearnedAll() || player.rounds < 60) << "the last lesson never comes";
    const std::int32_t rounds = player.rounds;
    for (const double end = engine::Time::unscaledTime() + longestSearch; player.rounds == rounds; player.act())
      ASSERT_LT(engine::Time::unscaledTime(), end) << "after round " << rounds << " in " << whereHeIs();
    ASSERT_EQ(world.errors(), std::vector<std::string>());
  }
}

// AIMLESS_PLAYERS=100 AIMLESS_ROUNDS=30 for a long search.
INSTANTIATE_TEST_SUITE_P(Seeds, AimlessPlayerTest, testing::Range(1, 1 + numberFrom("AIMLESS_PLAYERS", 1)));
