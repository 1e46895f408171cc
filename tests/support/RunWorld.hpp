#pragma once

#include "game/framework/input/SwipeType.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "tests/support/GameWorld.hpp"
#include "tools/races/RaceDirector.hpp"

#include <string_view>

enum class Site : std::uint8_t;

// The real game for a player who is past all lessons, with the way into a run and a finger to play it.
//   RunWorld world;
//   ASSERT_TRUE(world.startFreeRun());
//   world.runTo(60);
//   world.swipe(SWIPETYPE::Up);
// With PICTURES=folder in the environment it is drawn, and `picture` writes there.
class RunWorld : public GameWorld {
public:
  explicit RunWorld(const Adjust& adjust = {});

  // --- into a run; false when it does not come about

  // Until the hero runs. Without a site on one of those that the game would choose.
  bool startFreeRun(std::uint32_t seed = 1, Site site = {});
  // Until "go".
  bool startRace(const RaceDirector::Round& round = {}) { return director.start(round); }
  RaceDirector director{[this] { frames(); }};

  // --- fingers; each lets the few frames run that it takes

  void swipe(SWIPETYPE direction);
  // The finger stays until `release`.
  void hold();
  void release();
  // These two let no frame run. The finger leaves with a flick, unless that is None.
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
