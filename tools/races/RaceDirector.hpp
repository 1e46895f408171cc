#pragma once

#include "engine/base/Random.hpp"
#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <functional>

class BasicRunnerController;

// Takes the running game from wherever it is into a chosen round, by the events that its screens would send. Races and
// rounds count from 1. What does not come about within a minute of the game's time is reported with false.
class RaceDirector {
public:
  struct Round {
    std::int32_t race = 1;
    std::int32_t round = 1;
    std::uint32_t seed = 1;
    std::int32_t unlocked = 0;     // races; those up to `race` always are
    const char* gadget = nullptr;  // the id of one to wear, at level 1
  };

  // Before the boot scene: the game begins without its tutorial and its splash screen.
  static void skipTheIntroduction();

  // `nextFrame` lets one frame pass.
  explicit RaceDirector(std::function<void()> nextFrame_) : nextFrame(std::move(nextFrame_)) {}

  // From the start of the program, out of a run, or from a result. Likes that were earned are dropped.
  bool goHome();
  // Up to "go", for a player past all lessons, without trophies, and with the stats of a middling bot.
  bool start(const Round& round);
  bool startFreeRun(std::uint32_t seed);
  // From the finish line to the screen with the round's result.
  bool reachResult();

  // All chance from now on, and the track of the next run.
  static void seedChance(std::uint32_t seed);
  // For the rest of this run.
  static void startAutopilot();
  static void startAutopilotWithoutBoost(std::int32_t skill);
  // For this frame: about three swipes a second.
  static void swipeAtRandom(engine::MersenneTwister& chance);
  // None outside a level.
  static engine::Ref<BasicRunnerController> player();

private:
  bool until(const std::function<bool()>& condition);

  std::function<void()> nextFrame;
};
