#pragma once

#include "game/framework/input/SwipeType.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "tests/support/GameWorld.hpp"
#include "tools/races/RaceDirector.hpp"

#include <string_view>

enum class Site : std::uint8_t;

// The real game for a player who has had all lessons, with functions that start a run and swipe.
//   RunWorld world;
//   ASSERT_TRUE(world.startFreeRun());
//   world.runTo(60);
//   world.swipe(SWIPETYPE::Up);
// If the environment variable PICTURES names a folder, the game is drawn, and `picture` writes there.
class RunWorld : public GameWorld {
public:
  explicit RunWorld(const Adjust& adjust = {});

  // --- starting a run; these return false if it does not start

  // Runs frames until the hero runs. Without a `site`, the game chooses one.
  bool startFreeRun(std::uint32_t seed = 1, Site site = {});
  // Runs frames until "go".
  bool startRace(const RaceDirector::Round& round = {}) { return director.start(round); }
  RaceDirector director{[this] { frames(); }};

  // --- touches; each function runs the frames that the touch takes

  void swipe(SWIPETYPE direction);
  // The finger stays down until `release`.
  void hold();
  void release();
  // These two run no frame. `flick` is the direction in which the finger moves as it leaves, or None.
  void press();
  void lift(SWIPETYPE flick);

  // --- the run

  static MainCharacterController& hero() { return *level().MainCharacterController_; }
  static BasicRunnerController& runner() { return *hero().BasicRunner; }
  static engine::Vector3 position() { return level().playerPosition(); }
  bool runTo(float z, float mostSeconds = 60) {
    return until([z] { return position().z >= z; }, mostSeconds);
  }
  void picture(std::string_view name);
};
