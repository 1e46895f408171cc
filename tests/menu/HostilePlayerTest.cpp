/*
 * Throws random touches, back keys, interruptions, language changes, reloads and uneven frame
 * times at the game for thousands of frames. After each frame the test asks what is wrong at the
 * moment and fails only when the same trouble lasts too long. Lessons are begun again from time to
 * time, so that their restrictions are tried as well. At the end the player lets go, and the
 * objects in the menu are compared with those from before he began.
 */
#include "engine/time/Time.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/flow/ApplicationReload.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/meta/progress/EventsGameModule.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/progress/VictoryRoadTransactor.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "game/util/time/DateTime.hpp"
#include "tests/support/GameWorld.hpp"
#include "tools/races/RaceDirector.hpp"

#include <algorithm>
#include <random>
#include <set>

namespace {

// The checks and actions that reach into the game ask this first, since its parts may be missing
// while it loads or reloads.
bool gameStands() { return Main::instance && !Loading::instance && !ApplicationReload::instance; }

// Presses with three fingers whatever can be pressed, and all that may happen to a phone happens to this one.
class HostilePlayer {
public:
  HostilePlayer(GameWorld& world, unsigned seed) : world(world), random(seed) {}

  // Plants input only; the caller runs the frame. Each line draws for itself, so several things
  // may happen between the same two frames.
  void act() {
    for (int finger = 0; finger < 3; ++finger) moveFinger(finger);
    if (oneIn(40)) world.application.plantBackKey();
    if (oneIn(400)) leaveAndReturn();
    if (oneIn(200) && gameStands()) SettingsBase::_instance->langIndexChanged(1 + pick(2));
    if (oneIn(1000)) world.application.notifyLowMemory();
    // Half of the changes go back to the usual frame time, a quarter to very long frames and a
    // quarter to very short ones.
    if (oneIn(100)) world.application.setFixedFrameTime(oneIn(2) ? GameWorld::frameTime : oneIn(2) ? 0.3f : 0.004f);
    if (oneIn(5000) && gameStands()) Main::instance->doApplicationReload();
  }
  // Without this, fingers still down and an odd frame time would disturb the checks after the
  // play.
  void letGo() {
    for (int finger = 0; finger < 3; ++finger) lift(finger, engine::TouchPhase::Ended);
    world.application.setFixedFrameTime(GameWorld::frameTime);
  }

private:
  // The remainder is taken without a sign, so it lies between 0 and count - 1. The count must be
  // above 0.
  int pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
  bool oneIn(int count) { return pick(count) == 0; }

  // The first finger comes down about once in 4 frames, the others once in 30. A finger that is
  // down is lifted one time in three, and otherwise jumps to another place one time in four, which
  // makes 2/3 * 1/4, or one frame in six.
  void moveFinger(int finger) {
    if (!down[finger]) {
      if (!oneIn(finger == 0 ? 4 : 30)) return;
      down[finger] = true;
      position[finger] = choosePlace();
      world.application.plantTouch({engine::TouchPhase::Began, position[finger], finger});
    } else if (oneIn(3)) {
      lift(finger, oneIn(8) ? engine::TouchPhase::Canceled : engine::TouchPhase::Ended);
    } else if (oneIn(4)) {
      position[finger] = choosePlace();
      world.application.plantTouch({engine::TouchPhase::Moved, position[finger], finger});
    }
  }
  void lift(int finger, engine::TouchPhase phase) {
    // The exchange makes this do nothing for a finger that is not down, so letGo may call it for
    // all three.
    if (std::exchange(down[finger], false)) world.application.plantTouch({phase, position[finger], finger});
  }
  // Mostly on a button, but never on one that ends the game.
  engine::Vector2 choosePlace() {
    std::vector<engine::Vector2> buttons;
    for (const auto& button : engine::Scenes::findAll<InputListener>()) {
      // Hidden buttons are changed too, before the test for visibility, and a touch at a random
      // place then cannot end the game either.
      if (button->arg2 == Quennet::Input::ID::Button_CloseApplication)
        button->arg2 = Quennet::Input::ID::Button_ClosePanel;
      if (button->object().activeInHierarchy()) buttons.push_back(button->transform().position().xy());
    }
    if (buttons.empty() || oneIn(4)) return {static_cast<float>(pick(540)), static_cast<float>(pick(960))};
    return buttons[static_cast<std::size_t>(pick(static_cast<int>(buttons.size())))];
  }
  // The calls are nested as on a phone: focus goes first and comes back last, with the pause in
  // between. Half of the time no frame runs meanwhile, and the game gets the whole absence at
  // once.
  void leaveAndReturn() {
    const bool pauses = oneIn(2);
    world.application.focus(false);
    if (pauses) world.application.pause(true);
    if (oneIn(2)) world.frames();
    if (pauses) world.application.pause(false);
    world.application.focus(true);
  }

  GameWorld& world;
  std::mt19937 random;
  bool down[3] = {};
  engine::Vector2 position[3];
};

// What may last no longer than a moment; empty when all is well.
std::string trouble() {
  // The order matters: the later lines use objects that are there only once the game stands, and
  // the latest panel is asked for only when there is one. The text also serves as the identity of
  // the trouble, by which the caller measures how long it lasts.
  if (!gameStands()) return {};
  const GUIPanels& screens = *GUIPanels::instance;
  const bool inRace = GameWorld::isState(GAMESTATE::Game);
  if (!inRace && !GameWorld::inMenu()) return "on the way between the scenes";
  if (screens.loadingPanelsCount() > 0) return "loading a screen";
  if (screens.activePanelCount() == 0) return "no screen";
  if (!screens.GetLatestPanel()->object().activeInHierarchy()) return "a hidden screen on top";
  if (LoadingScreenBase::_instance->LoadingScreenVisible()) return "black";
  const bool paused =
      GameWorld::isOpen(GUIPANEL::UiCanvas_PauseMenu) || GameWorld::isOpen(GUIPANEL::UiCanvas_QuitRaceConfirmation);
  // Time must stand still exactly while one of the two pause screens is open, so a mismatch either
  // way is trouble.
  if (paused != (engine::Time::timeScale() == 0)) return paused ? "a pause that runs" : "frozen";
  if (paused && engine::Scenes::findByName("Pause")) return "a button for the pause within the pause";
  return {};
}

// True while a lesson lets only one button through and does not point at it. Home may celebrate first.
bool isLessonHidden() {
  return gameStands() && EventHandlerBase::_instance->onlyAllowInputId != Quennet::Input::ID::None &&
         !GameWorld::isOpen(GUIPANEL::UiCanvas_Home) && !GameWorld::isSeen("Finger");
}

// Asks for the last lesson to be completed and for home to stand alone, so that beginLessons never
// cuts into lessons under way.
bool isAtHomeWithNothingToLearn() {
  if (!gameStands() || !GameWorld::inMenu() || !GameWorld::isOpen(GUIPANEL::UiCanvas_Home)) return false;
  const GUIPanels& screens = *GUIPanels::instance;
  return screens.activePanelCount() == 1 && screens.loadingPanelsCount() == 0 &&
         TutorialPlayerProgressModule::Instance()->GetState(TutorialType::SelectSkateboard) == TutorialState::Completed;
}

// As after the first victory.
void beginLessons() {
  // The slots are cleared before the bag is added, and the lessons are reset before the first is
  // made active, or the reset would undo it. Home is shown last, when all the progress is in
  // place.
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  for (std::int32_t slot = 0; slot < PlayerProgress::TimedChestValue::MAX; ++slot) progress.Collect(slot);
  progress.timedChest->value.Add("RUN_TRAINING_BAG_COMMON");
  progress.timedChest->Save();
  GadgetProgressModule::instance()->gadgetProgressions->value.Reset();
  GadgetProgressModule::instance()->gadgetProgressions->Save();
  TutorialPlayerProgressModule& lessons = *TutorialPlayerProgressModule::Instance();
  lessons.tutorialPlayerProgress->value.Reset();
  lessons.SetState(TutorialType::TrainingBag, TutorialState::Active);
  lessons.Save();
  RaceModule::Instance()->SetRaceIndex(0);
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
}

std::multiset<std::string> objectsInMenu(GameWorld& world) {
  // These are made when they are first asked for.
  MainBase::instance->AdEventListener();
  VictoryRoadTransactor::Instance();
  EventsGameModule::Instance();
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
  world.seconds(2);
  // A multiset keeps equal paths apart, so a second copy of an object is noticed, and it is
  // sorted, as set_difference requires.
  std::multiset<std::string> paths;
  for (const engine::Ref<engine::Transform> one : engine::Scenes::findAll<engine::Transform>())
    paths.insert(Tools::getFullPath(one));
  // It follows the race that is chosen.
  std::erase_if(paths, [](const std::string& path) { return path.starts_with("/Menu/Scenery/"); });
  return paths;
}

class HostilePlayerTest : public testing::TestWithParam<unsigned> {};

}  // namespace

TEST_P(HostilePlayerTest, FindsNoWayToBreakTheGame) {
  // Both must have passed: loading takes its frames, however long they are.
  constexpr double moment = 3;
  constexpr int momentFrames = 300;
  GameWorld world([](engine::ApplicationSettings& settings) {
    // Training bags wait for game time.
    settings.utcClock = [] {
      static const DateTime start = *DateTime::parse("2025-01-08 10:00:00");
      return start.ticks + static_cast<std::int64_t>(engine::Time::unscaledTime() * DateTime::ticksPerSecond);
    };
  });
  ASSERT_TRUE(world.reachMenu());
  // Some things are made in the first run, and stay.
  RaceDirector director([&] { world.frames(); });
  ASSERT_TRUE(director.start({}) && director.goHome());
  const std::multiset<std::string> objects = objectsInMenu(world);
  HostilePlayer player(world, GetParam());
  std::string present;
  double since = 0, lessonSeen = 0;
  int sinceFrame = 0;
  int races = 0;
  for (int frame = 0; frame < 15'000 && !HasFailure(); ++frame) {
    // Checked at frame 0 and then every 500 frames; when he is elsewhere or still learning, the
    // next chance is 500 frames later.
    if (frame % 500 == 0 && isAtHomeWithNothingToLearn()) beginLessons();
    const bool wasInRace = GameWorld::isState(GAMESTATE::Game);
    player.act();
    world.frames();
    // Adds 1 only in the frame in which the game enters a race, not for each frame spent there.
    races += !wasInRace && GameWorld::isState(GAMESTATE::Game);
    // The clock starts anew when all is well or when the trouble is another one, so only the same
    // trouble without a break adds up.
    if (const std::string now = trouble(); now.empty() || now != present) {
      present = now;
      since = engine::Time::unscaledTime();
      sinceFrame = frame;
    }
    // With frames of 0.3 seconds, 3 seconds pass in about 10 frames, and the count of 300 decides.
    // With 0.004 seconds, 300 frames take only 1.2 seconds, and the time decides.
    EXPECT_FALSE(engine::Time::unscaledTime() - since > moment && frame - sinceFrame > momentFrames)
        << present << " in frame " << frame;
    // While no lesson is hidden this moves along with the time, so the difference is how long one
    // has been hidden without a break.
    if (!isLessonHidden()) lessonSeen = engine::Time::unscaledTime();
    EXPECT_LT(engine::Time::unscaledTime() - lessonSeen, 1)
        << GUIPanels::instance->ActivePanelsDebug() << " takes only "
        << engine::nameOf(EventHandlerBase::_instance->onlyAllowInputId) << " in frame " << frame;
  }
  // Guards against a test that passes because he hardly ever got into a race.
  EXPECT_GT(races, 5);

  player.letGo();
  // Waits until nothing is amiss before the state is read, as a reload or a change of scene may
  // still be under way.
  ASSERT_TRUE(world.until([] { return gameStands() && trouble().empty(); })) << trouble();
  // The question for his name is part of a race: it starts when any screen replaces the question.
  if (GameWorld::isState(GAMESTATE::Game) || GameWorld::isOpen(GUIPANEL::UiCanvas_PlayerNameSetter))
    Main::instance->loadMenu("", GAMESTATE::MainMenu);
  ASSERT_TRUE(world.until(GameWorld::inMenu));
  std::vector<std::string> leftBehind;
  // Finds only what has been added since: a path that was there twice and is now there three times
  // is reported once, and one that has gone is not reported.
  std::ranges::set_difference(objectsInMenu(world), objects, std::back_inserter(leftBehind));
  EXPECT_EQ(leftBehind, std::vector<std::string>());
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

// HOSTILE_PLAYERS=100 for a long search.
INSTANTIATE_TEST_SUITE_P(Seeds,
    HostilePlayerTest,
    testing::Range(1u, 1u + (std::getenv("HOSTILE_PLAYERS") ? std::atoi(std::getenv("HOSTILE_PLAYERS")) : 3)));
