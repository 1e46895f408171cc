// The game in a real window, played with the mouse and the keyboard of a virtual display.

#include "engine/graphics/GpuDevice.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Keyboard.hpp"
#include "engine/ui/Screen.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "tests/support/PlayedGame.hpp"
#include "tests/window/VirtualDisplay.hpp"

#include <gmock/gmock.h>

#include <sys/prctl.h>
#include <chrono>
#include <csignal>
#include <thread>

using enum GUIPANEL;
using engine::Vector2;

namespace {

// Every frame is drawn in software here, so there are few of them, and small ones.
constexpr float longFrame = 0.25f, shortFrame = 0.04f;

class InAWindow : public testing::Test {
protected:
  // Declared before the game, so DISPLAY is set when the game opens its window, and the server is
  // still there when the game closes it.
  VirtualDisplay display{800, 600};
  PlayedGame game{PlayedGame::PastTutorial, {}, [](engine::ApplicationSettings& settings) {
                    settings.display = engine::ApplicationSettings::Display::Window;
                    settings.fixedFrameTime = longFrame;
                    // inWindow relies on this size of 180 by 320, and so do the places used for
                    // swipes.
                    settings.screenWidth = 180;
                    settings.screenHeight = 320;
                    settings.dotsPerInch /= 3;
                  }};

  void SetUp() override {
    ASSERT_TRUE(display.findWindow());
    // Without a window manager nobody else gives the window the focus, and keys would be lost.
    display.giveFocus(true);
  }
  void TearDown() override { EXPECT_THAT(game.errors(), testing::IsEmpty()); }

  // Events cross a socket, and the loss of the focus is held back for a moment: real time has to pass.
  template <class Condition> bool arrives(Condition&& condition) {
    // Waits in real time, for what comes from outside. The frames are set to a millisecond
    // meanwhile, so that the race hardly moves on while events are under way.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    game.application.setFixedFrameTime(0.001f);
    while (!condition() && std::chrono::steady_clock::now() < end) game.frames();
    game.application.setFixedFrameTime(shortFrame);
    return condition();
  }
  // The counterpart of arrives: waits in game time, for what the game does by itself, in as few
  // frames as possible. A limit of 0.25 allows one long frame, and a condition that already holds
  // takes none.
  template <class Condition> bool comes(Condition&& condition, float mostSeconds) {
    game.application.setFixedFrameTime(longFrame);
    for (float passed = 0; !condition() && passed < mostSeconds; passed += longFrame) game.frames();
    game.application.setFixedFrameTime(shortFrame);
    return condition();
  }
  void pass(float seconds) {
    // The condition never holds, so the full time passes: 0.5 s are two long frames.
    comes([] { return false; }, seconds);
  }

  static bool fingerIsDown() { return !engine::touches().empty(); }
  // Where a pixel of the game's screen is seen, in a window that is at least as wide for its height.
  Vector2 inWindow(Vector2 pixel) const {
    // The game's picture fills the height and is centred, and its y runs up while the window's
    // runs down. In a window of 760 by 480 the scale is 1.5, and pixel (90, 130) is seen at (380,
    // 285).
    const Vector2 window = display.windowSize();
    const float scale = window.y / 320;
    return {window.x / 2 + (pixel.x - 90) * scale, window.y - pixel.y * scale};
  }
  void mouseDown(Vector2 pixel) {
    display.moveMouse(inWindow(pixel));
    display.mouseButton(true);
    // A failed assertion here leaves only this helper. The test goes on unless it wraps the call
    // in ASSERT_NO_FATAL_FAILURE.
    ASSERT_TRUE(arrives(fingerIsDown));
  }
  void mouseUp() {
    display.mouseButton(false);
    ASSERT_TRUE(arrives([] { return !fingerIsDown(); }));
  }
  void click(std::string_view control) {
    ASSERT_TRUE(comes([&] { return PlayedGame::takesPress(control); }, 20)) << control;
    pass(0.5f);
    // Looked up after the wait, so the click goes to where the control is by then.
    const engine::Vector3 middle = engine::Scenes::findByName(control)->transform().position();
    mouseDown({middle.x, middle.y});
    game.frames();
    mouseUp();
  }

  void swipeWithMouse(SWIPETYPE way) {
    // Indexed by the value of SWIPETYPE, so the order must follow that enum: left, right, up and
    // down come after the first entry. Up is positive y, as in the game's pixels.
    constexpr Vector2 rest(90, 130), moves[] = {{0, 0}, {-40, 0}, {40, 0}, {0, 40}, {0, -40}};
    mouseDown(rest);
    display.moveMouse(inWindow(rest + moves[engine::toInt(way)]));
    mouseUp();
  }
  // Waits for the press to be seen before letting go, so that both do not fall between two looks
  // at the keyboard.
  void strike(const char* name, engine::Key key) {
    display.key(name, true);
    ASSERT_TRUE(arrives([key] { return engine::keyIsDown(key); })) << name;
    display.key(name, false);
    ASSERT_TRUE(arrives([key] { return !engine::keyIsDown(key); })) << name;
  }
  void swipeWithKeys(SWIPETYPE way) {
    using enum engine::Key;
    constexpr engine::Key keys[] = {Space, Left, Right, Up, Down};
    // The names of the four directions are also the names of the arrow keys in X.
    strike(engine::nameOf(way).c_str(), keys[engine::toInt(way)]);
  }

  static bool isIn(MOVEMENTSTATE state) { return PlayedGame::runner().MovementState() == state; }
  static bool boosts() { return PlayedGame::level().playerSkills->boosting; }

  // On the free stretch behind the start.
  template <class Swipe> void expectEverySwipeWorks(Swipe&& swipe) {
    const std::int32_t lane = PlayedGame::runner().CurrentLane;
    // From the left lane there is no further way left, so there the first swipe goes right. The
    // second one leads back to the starting lane either way.
    const bool onTheLeft = PlayedGame::position().x < -1;
    swipe(onTheLeft ? SWIPETYPE::Right : SWIPETYPE::Left);
    EXPECT_TRUE(comes([&] { return PlayedGame::runner().CurrentLane == lane + (onTheLeft ? 1 : -1); }, 0.25f));
    swipe(onTheLeft ? SWIPETYPE::Left : SWIPETYPE::Right);
    EXPECT_TRUE(comes([&] { return PlayedGame::runner().CurrentLane == lane; }, 0.25f));
    // The slide comes before the jump, so the upward swipe also has to work out of a slide.
    swipe(SWIPETYPE::Down);
    EXPECT_TRUE(comes([] { return isIn(MOVEMENTSTATE::Sliding); }, 0.25f));
    swipe(SWIPETYPE::Up);
    EXPECT_TRUE(comes([] { return isIn(MOVEMENTSTATE::Jumping); }, 0.25f));
  }
  void waitForGo() {
    ASSERT_TRUE(comes(PlayedGame::raceIsOn, 60));
    pass(0.5f);
  }
};

}  // namespace

TEST_F(InAWindow, ARoundIsPlayedToItsEndWithMouseAndKeys) {
  EXPECT_EQ(engine::GpuDevice::samples(), 1) << "slow in software";
  ASSERT_TRUE(game.director.start({}));
  ASSERT_TRUE(game.director.goHome());
  click("Play");
  // Without this wrapper a race that never starts would not stop the test, and the swipes would go
  // nowhere.
  ASSERT_NO_FATAL_FAILURE(waitForGo());
  expectEverySwipeWorks([&](SWIPETYPE way) { swipeWithMouse(way); });

  constexpr SWIPETYPE ways[] = {SWIPETYPE::Up, SWIPETYPE::Left, SWIPETYPE::Down, SWIPETYPE::Right};
  // Up to 60 swipes, each after 2.5 s of game time, until the run has ended. Every third is made
  // with the mouse. As 3 and 4 share no factor, each direction gets its turn with both devices.
  // Whether a swipe helps does not matter here.
  for (int swipe = 0; swipe < 60 && !comes([] { return PlayedGame::level().runEndedCalled; }, 2.5f); ++swipe)
    swipe % 3 ? swipeWithKeys(ways[swipe % 4]) : swipeWithMouse(ways[swipe % 4]);
  EXPECT_TRUE(comes([] { return PlayedGame::isOpen(UiCanvas_RaceFinished); }, 30));
  EXPECT_GT(RaceModule::Instance()->position, 0);
}

TEST_F(InAWindow, TheKeysWorkAndClicksStillHitAfterResizing) {
  ASSERT_TRUE(game.startRace());
  pass(0.5f);
  expectEverySwipeWorks([&](SWIPETYPE way) { swipeWithKeys(way); });

  strike("Escape", engine::Key::Escape);
  // Escape pauses the race, and a time scale of 0 is how that shows.
  ASSERT_TRUE(comes([] { return engine::Time::timeScale() == 0; }, 1));
  display.resizeWindow(760, 480);
  // At 480 high the picture is 180 * 1.5 = 270 wide, which leaves bars of (760 - 270) / 2 = 245 on
  // both sides. The columns looked at lie 5 pixels to either side of the edges at 245 and 515.
  const auto isBlack = [&](float x) { return display.isBlack({x, 400}); };
  EXPECT_TRUE(arrives([&] { return isBlack(240) && !isBlack(250) && !isBlack(510) && isBlack(520); }));
  // Hits only if the game maps the mouse through the new scale and the bars, as inWindow does.
  click("Continue");
  ASSERT_TRUE(comes([] { return engine::Time::timeScale() == 1; }, 5));
}

TEST_F(InAWindow, ARaceOutlastsTheFocusAndEndsWithTheWindow) {
  ASSERT_TRUE(game.startRace());
  pass(0.5f);

  // What is held when the focus goes is let go: its release will reach another window.
  for (const bool withKey : {true, false}) {
    withKey ? display.key("space", true) : mouseDown({90, 130});
    EXPECT_TRUE(arrives([] { return fingerIsDown() || engine::keyIsDown(engine::Key::Space); }));
    EXPECT_TRUE(comes(boosts, 3)) << withKey;
    display.giveFocus(false);
    // The key or button is still held on the display at this point, so the game itself must have
    // let go of it.
    EXPECT_TRUE(arrives([] { return !fingerIsDown() && !engine::keyIsDown(engine::Key::Space); })) << withKey;
    EXPECT_TRUE(comes([] { return !boosts(); }, 1)) << withKey;
    // Released while the window has no focus, so that the next turn starts with nothing held down.
    withKey ? display.key("space", false) : display.mouseButton(false);
    display.giveFocus(true);
    std::this_thread::sleep_for(std::chrono::milliseconds(300));  // a press that brings the focus is no click
    game.frames(2);
  }

  // Losing the focus twice must not have ended the run; otherwise closing the window would be
  // tested outside a race.
  ASSERT_FALSE(PlayedGame::level().runEndedCalled);
  display.closeWindow();
  EXPECT_TRUE(arrives([&] { return game.application.isQuitting(); }));
  EXPECT_TRUE(MainBase::quitting);
}

TEST_F(InAWindow, AHeldBackspaceDeletesAWholeName) {
  ASSERT_TRUE(game.reachMenu());
  click("Gear");
  click("Name field");
  const auto name = [] { return PlayedGame::text(UiCanvas_Settings, "Content/Window/Name field/Text"); };
  ASSERT_EQ(name(), "PLAYER");
  display.key("BackSpace", true);
  // One press has to clear all six letters, so it must repeat while the key is held. That takes
  // real time, hence arrives.
  EXPECT_TRUE(arrives([&] { return name().empty(); }));
  display.key("BackSpace", false);
}

// As a user starts it.
class TheProgram : public testing::Test {
protected:
  void SetUp() override {
    const std::filesystem::path game = programFolder() / "game";
    process = fork();
    if (process == 0) {
      // The program must not outlive a test run that is killed.
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      setenv("SDL_AUDIODRIVER", "dummy", 1);
      // Gives the program an empty data folder of its own, so that it neither finds nor changes
      // the saved game of the user.
      setenv("XDG_DATA_HOME", home.path.c_str(), 1);
      execl(game.c_str(), "game", nullptr);
      std::_Exit(127);
    }
    // The window alone is not enough: the tests go on when the database exists too. If the program
    // ends first, the assertion breaks off the wait.
    while (!(display.findWindow() && std::filesystem::exists(home.path / "brinbrin-run" / "db.sqlite"))) {
      ASSERT_FALSE(hasEnded()) << "by itself";
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
  }
  void TearDown() override {
    if (!hasEnded()) kill(process, SIGKILL);
  }
  // Keeps the result, because a process can be waited for only once; a second waitpid would fail.
  // The status is -1 until the program has ended and not negative afterwards, so it also serves as
  // the mark.
  bool hasEnded() { return status >= 0 || waitpid(process, &status, WNOHANG) == process; }
  bool endsWithin(std::chrono::milliseconds patience) {
    for (const auto end = std::chrono::steady_clock::now() + patience; std::chrono::steady_clock::now() < end;) {
      if (hasEnded()) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
  }

  // Constructed before SetUp forks, so the child inherits DISPLAY.
  VirtualDisplay display{800, 600};
  TestFolder home;
  pid_t process = 0;
  int status = -1;
};

TEST_F(TheProgram, FitsItsWindowToTheDesktopAndEndsWhenThatIsClosed) {
  EXPECT_EQ(display.windowTitle(), "Brinbrin Run");
  const Vector2 size = display.windowSize();
  // Smaller than the display's height of 600, with the proportions of 540 by 960 kept.
  EXPECT_LT(size.y, 600);
  EXPECT_NEAR(size.x / size.y, 540.0f / 960, 0.01f);
  display.closeWindow();
  EXPECT_TRUE(endsWithin(std::chrono::seconds(60)));
  // The raw status of waitpid: 0 means a normal exit with code 0, not an end by a signal.
  EXPECT_EQ(status, 0);
}

TEST_F(TheProgram, EndsOnASignalWhileItsWindowIsMinimised) {
  display.minimiseWindow();
  std::this_thread::sleep_for(std::chrono::seconds(1));  // until it sleeps
  kill(process, SIGTERM);
  EXPECT_TRUE(endsWithin(std::chrono::seconds(5)));
  // Had the signal itself killed the program, its number would be in the status. So 0 shows that
  // the program caught it and left in the normal way, although nothing was being shown.
  EXPECT_EQ(status, 0);
}
