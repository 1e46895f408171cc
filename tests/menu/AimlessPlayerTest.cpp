/*
 * Plays the game with random touches and back keys, and fails when no race comes in time, when
 * nothing can be pressed for too long, or when errors are logged. Each call of act plants the
 * input for one frame and then runs it, and it counts a round when a new level appears. One test
 * plays on from the menu in a single program. The other starts the program repeatedly on one data
 * folder, so that each start meets what the earlier ones left. The seed decides the player's
 * choices, so a failure can be repeated.
 */
#include "engine/time/Time.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/time/DateTime.hpp"
#include "tests/support/Controls.hpp"
#include "tests/support/GameWorld.hpp"
#include "tools/races/RaceDirector.hpp"

#include <random>

namespace {

// Gives the second argument only when the variable is unset; text that is no number counts as 0,
// as atoi has it.
int numberFrom(const char* variable, int otherwise) {
  return std::getenv(variable) ? std::atoi(std::getenv(variable)) : otherwise;
}

// Runs well, and so wins all that there is to win; but in the menus two fingers of his press anything and swipe
// anywhere, and he presses the back key.
class AimlessPlayer {
public:
  AimlessPlayer(GameWorld& world, unsigned seed) : world(world), random(seed) {}

  std::int32_t rounds = 0;  // that he has started

  void act() {
    const engine::Ref<LevelController> level = LevelController::instance;
    // Comparing with the last race makes each level count once and starts the autopilot once,
    // though this runs every frame.
    if (level && level->updateMultiplayerController && level != lastRace) {
      lastRace = level;
      ++rounds;
      RaceDirector::startAutopilot();
    }
    // A paused race has a time scale of 0 and counts as a menu, so he soon presses his way out of
    // it.
    const bool isRacing = level && Main::instance->RuntimeStatisticsValues->PlayMode() == PLAYMODE::multiplayer &&
                          !level->RunEnding && engine::Time::timeScale() > 0;
    // During a running race each new touch and each back key is a thousand times rarer: the key
    // comes once in 60,000 frames instead of once in 60. The autopilot can thus mostly finish
    // undisturbed.
    const int leisure = isRacing ? 1000 : 1;
    if (oneIn(60 * leisure)) world.application.plantBackKey();
    for (const int finger : {0, 1}) move(finger, (finger == 0 ? 4 : 15) * leisure);
    world.frames();
  }

  int pick(std::size_t count) { return static_cast<int>(random() % count); }
  bool oneIn(std::size_t count) { return pick(count) == 0; }

private:
  // The place is set exactly while the finger is down, so Began, Moved and Ended come in a valid
  // order. The pause matters only for putting the finger down; one that is already down when a
  // race begins is lifted as quickly as ever.
  void move(int finger, int pause) {
    std::optional<engine::Vector2>& place = places[finger];
    if (place && oneIn(3)) {
      world.application.plantTouch({engine::TouchPhase::Ended, *place, finger});
      place.reset();
    } else if (place && oneIn(12)) {
      *place += engine::Vector2(static_cast<float>(pick(401) - 200), static_cast<float>(pick(401) - 200));
      world.application.plantTouch({engine::TouchPhase::Moved, *place, finger});
    } else if (!place && oneIn(pause)) {
      place = choosePlace();
      world.application.plantTouch({engine::TouchPhase::Began, *place, finger});
    }
  }

  engine::Vector2 choosePlace() {
    // The event itself is changed, since a touch at a random place could also hit such a button
    // and end the program. It is done before each touch because new screens bring new buttons.
    for (const auto& button : engine::Scenes::findAll<InputListener>())
      if (button->arg2 == Quennet::Input::ID::Button_CloseApplication)
        button->arg2 = Quennet::Input::ID::Button_ClosePanel;
    std::vector<Control> controls = Control::all();
    // He would seldom see a final otherwise.
    if (!oneIn(10))
      std::erase_if(controls,
          [](const Control& control) { return control.event == Quennet::Input::ID::Button_QuitRaceConfirmation; });
    // One touch in five goes anywhere on the 540 by 960 area, as does each one when there is
    // nothing to press.
    if (controls.empty() || oneIn(5)) return {static_cast<float>(pick(540)), static_cast<float>(pick(960))};
    return controls[pick(controls.size())].position;
  }

  GameWorld& world;
  std::mt19937 random;
  engine::Ref<LevelController> lastRace;
  std::optional<engine::Vector2> places[2];  // of the fingers that are down
};

// Tells the open screens and the only input that is let through, for the messages of failed
// checks. The screens may not exist yet early in a start.
std::string whereHeIs() {
  if (!GUIPanels::instance) return "no screens yet";
  return GUIPanels::instance->ActivePanelsDebug() + ", filter " +
         engine::nameOf(EventHandlerBase::_instance->onlyAllowInputId);
}

constexpr double longestSearch = 1800, longestDarkness = 20;  // seconds

// Something that he could press, and not behind the black canvas.
bool seesAButton() {
  const engine::Ref<LoadingScreenBase> canvas = LoadingScreenBase::_instance;
  return !(canvas && canvas->LoadingScreenVisible()) && !Control::all().empty();
}

// From the start of the program until the system is about to kill it: at any moment, or some time after he has found
// his way into a race.
void playUntilTheKill(const std::filesystem::path& folder, int start, unsigned seed) {
  GameWorld world(folder, [&](engine::ApplicationSettings& settings) {
    SettingsFile::take(R"({"features": {"showTutorial": true, "SplashScreenExtraTime": 0}})");
    settings.randomSeed = seed;
    settings.fixedFrameTime = 1 / 30.0f;
    // An hour later each time.
    settings.utcClock = [start] {
      // Start 3 begins at 13:00:00 on the game's clock, which then runs on with the unscaled time.
      static const DateTime first = *DateTime::parse("2025-01-08 10:00:00");
      return first.ticks +
             static_cast<std::int64_t>((engine::Time::unscaledTime() + start * 3600) * DateTime::ticksPerSecond);
    };
  });
  AimlessPlayer player(world, seed);
  const auto now = engine::Time::unscaledTime;
  // Half of the starts end within the first minute, at 0 to 59 seconds. For the others 3600 is
  // only a placeholder: without a race the check against longestSearch fails at 1800, and the
  // first race brings the end forward.
  double killAt = player.oneIn(2) ? player.pick(60) : 2 * longestSearch;
  bool isStrong = false;
  // With lastSeen at 0, the first button too must show within 20 seconds of the start.
  double nextLook = 0, lastSeen = 0;
  while (now() < killAt) {
    // Kept from before act, so that the step from 0 to 1 is noticed in the very frame in which the
    // first race begins.
    const std::int32_t rounds = player.rounds;
    player.act();
    if (now() > nextLook) {
      nextLook = now() + 0.5;
      if (seesAButton()) lastSeen = now();
      ASSERT_LT(now(), lastSeen + longestDarkness) << "nothing to press in " << whereHeIs();
    }
    ASSERT_TRUE(player.rounds > 0 || now() < longestSearch) << "no race, but " << whereHeIs();
    ASSERT_EQ(world.errors(), std::vector<std::string>());
    // The end comes 0 to 399 seconds into or after the first race, unless an earlier one was
    // already drawn.
    if (rounds == 0 && player.rounds == 1) killAt = std::min(killAt, now() + player.pick(400));
    // His strength is set once in each start, and not before the menu is there.
    if (!isStrong && GameWorld::inMenu()) {
      PlayerProgressModule::instance()->stats->value.run = 150;
      isStrong = true;
    }
  }
}

class AimlessPlayerTest : public testing::TestWithParam<int> {};

}  // namespace

TEST_P(AimlessPlayerTest, AlwaysFindsHisWayIntoAnotherRace) {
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
  // Seed 1 begins with 0 trophies, seed 2 with 10 and seed 12 with 110; seed 13 is back at 0.
  progress.victoryRoadPlayerProgress->value.trophies = static_cast<std::int32_t>((seed - 1) % 12 * 10);
  progress.stats->value.run = 150;

  // Whether he is a beginner is settled here, before he plays, so trophies won later do not excuse
  // him from the lesson.
  AimlessPlayer player(world, seed);
  // Further up the road he may win another gadget first, and then has no lesson about upgrades.
  const auto hasLearnedAll = [beginner = progress.victoryRoadPlayerProgress->value.trophies == 0] {
    return !beginner || TutorialPlayerProgressModule::Instance()->GetState(TutorialType::PlayUpgradedGadget) ==
                            TutorialState::Completed;
  };
  // A beginner plays on past the wanted rounds until the lesson is completed, but no further than
  // 60 rounds.
  while (!hasLearnedAll() || player.rounds < numberFrom("AIMLESS_ROUNDS", 4)) {
    ASSERT_TRUE(hasLearnedAll() || player.rounds < 60) << "the last lesson never comes";
    const std::int32_t rounds = player.rounds;
    // The time limit starts anew for each round, so it bounds the search for one race and not the
    // whole test.
    for (const double end = engine::Time::unscaledTime() + longestSearch; player.rounds == rounds; player.act())
      ASSERT_LT(engine::Time::unscaledTime(), end) << "after round " << rounds << " in " << whereHeIs();
    ASSERT_EQ(world.errors(), std::vector<std::string>());
  }
}

TEST_P(AimlessPlayerTest, FindsItAfterEveryStartFromTheFirstOneOn) {
  // One seed gives the whole series of starts, each with a seed of its own.
  std::mt19937 chance(GetParam());
  const TestFolder data;
  for (int start = 0; start < numberFrom("AIMLESS_STARTS", 8) && !HasFailure(); ++start) {
    SCOPED_TRACE("start " + std::to_string(start));
    // The seed is drawn when the lambda is made, in this process. Drawn inside the other one, it
    // would not move this generator on, and the starts would all play alike.
    GameWorld::inAnotherProcess([&, seed = chance()] { playUntilTheKill(data.path, start, seed); }, SIGKILL);
  }
}

// AIMLESS_PLAYERS=100 AIMLESS_ROUNDS=30 AIMLESS_STARTS=50 for a long search.
INSTANTIATE_TEST_SUITE_P(Seeds, AimlessPlayerTest, testing::Range(1, 1 + numberFrom("AIMLESS_PLAYERS", 1)));
