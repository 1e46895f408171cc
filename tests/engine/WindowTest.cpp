/*
 * Pushes made-up events into SDL's own queue and checks, one engine frame later, what they have
 * become: touches, wheel notches, the back key or a request to quit. The steps build on each
 * other, so their order matters: the mouse button goes down, moves and comes up before the wheel
 * and the finger follow, and quitting comes last.
 */
#include "engine/ui/Touches.hpp"
#include "tests/support/TestWorld.hpp"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

using namespace engine;

namespace {

void push(SDL_Event event) { SDL_PushEvent(&event); }

SDL_Event mouse(Uint32 type, int x, int y) {
  SDL_Event event{};
  event.type = type;
  if (type == SDL_MOUSEMOTION)
    event.motion = {type, 0, 0, 0, SDL_BUTTON_LMASK, x, y, 0, 0};
  else
    event.button = {type, 0, 0, 0, SDL_BUTTON_LEFT, 0, 1, 0, x, y};
  return event;
}

}  // namespace

// The window system's own driver without a screen stands for a real one.
TEST(Window, TurnsItsEventsIntoInput) {
#ifdef __SANITIZE_ADDRESS__
  const __lsan::ScopedDisabler theDriverKeepsSomeMemory;
#endif
  // Comes before the world is built, since SDL reads the variable when its video part starts.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  ApplicationSettings settings;
  settings.display = ApplicationSettings::Display::Window;
  settings.screenWidth = 200;
  settings.screenHeight = 400;
  TestWorld world(settings);
  world.frames();

  push(mouse(SDL_MOUSEBUTTONDOWN, 50, 100));
  world.frames();
  ASSERT_EQ(touches().size(), 1u);
  EXPECT_EQ(touches()[0].phase, TouchPhase::Began);
  EXPECT_EQ(touches()[0].finger, 0);
  EXPECT_NEAR(touches()[0].position.x, 50, 1);
  // SDL counts y from the top and touches count it from the bottom: 400 - 100 = 300.
  EXPECT_NEAR(touches()[0].position.y, 300, 1);
  push(mouse(SDL_MOUSEMOTION, 60, 100));
  world.frames();
  EXPECT_EQ(touches()[0].phase, TouchPhase::Moved);
  push(mouse(SDL_MOUSEBUTTONUP, 60, 100));
  world.frames();
  EXPECT_EQ(touches()[0].phase, TouchPhase::Ended);

  SDL_Event wheel{};
  wheel.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = 1, .mouseX = 50, .mouseY = 100};
  push(wheel);
  // Notches of one frame add up, with the sign turned: twice 1 gives -2.
  push(wheel);
  world.frames();
  EXPECT_EQ(mouseWheel().notches, -2);
  EXPECT_NEAR(mouseWheel().position.y, 300, 1);
  world.frames();
  EXPECT_EQ(mouseWheel().notches, 0);

  SDL_Event finger{};
  // Finger positions are fractions of the window: 0.5 * 200 = 100 across, and 0.25 * 400 = 100
  // from the top, which is 300 from the bottom.
  finger.tfinger = {SDL_FINGERDOWN, 0, 1, 777, 0.5f, 0.25f, 0, 0, 1, 0};
  push(finger);
  SDL_Event key{};
  key.key.type = SDL_KEYDOWN;
  key.key.keysym.sym = SDLK_ESCAPE;
  push(key);
  world.frames();
  ASSERT_EQ(touches().size(), 1u);
  EXPECT_EQ(touches()[0].position, Vector2(100, 300));
  EXPECT_TRUE(backKeyWentDown());

  SDL_Event quit{};
  quit.type = SDL_QUIT;
  push(quit);
  world.frames();
  EXPECT_TRUE(world.application.isQuitting());
}
