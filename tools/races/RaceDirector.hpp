#pragma once

#include "engine/base/Random.hpp"
#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <functional>
#include <optional>

class BasicRunnerController;

// Brings the running game from any state into a chosen round, with the events that its screens would send. Races and
// rounds count from 1. Functions return false if the game does not get there within a minute of its own time.
class RaceDirector {
public:
  struct Round {
    std::int32_t race = 1;
    std::int32_t round = 1;
    std::uint32_t seed = 1;
    std::int32_t unlocked = 0;          // number of unlocked races; those up to `race` always are
    const char* gadget = nullptr;       // id of a gadget to wear, at its first level
    std::optional<std::int32_t> stats;  // value of each stat of the player; without one that of a middling bot
  };

  // Call it before the boot scene. The game then begins without its tutorial and its splash screen.
  static void skipTheIntroduction();

  // `nextFrame` lets one frame pass.
  explicit RaceDirector(std::function<void()> nextFrame_) : nextFrame(std::move(nextFrame_)) {}

  // Returns to the home screen from the start of the program, a run or a result. Likes that were earned are dropped.
  bool goHome();
  // Starts a round and waits for "go". The player has completed all lessons, has no trophies, and has the stats of an
  // average bot.
  bool start(const Round& round);
  bool startFreeRun(std::uint32_t seed);
  // Waits from the finish line to the screen with the round's result.
  bool reachResult();

  // Seeds the random choices from now on, and the track of the next run. The ids of recorded runs stay different.
  static void seedChance(std::uint32_t seed);
  // Let a computer drive the player for the rest of this run, with or without boosts.
  static void startAutopilot();
  static void startAutopilotWithoutBoost(std::int32_t skill);
  // Call it in every frame: the player stops just before the finish line until all bots have crossed it.
  static void letAllPass();
  // Call it in every frame: it makes about three swipes a second.
  static void swipeAtRandom(engine::MersenneTwister& chance);
  // Returns null outside of a level.
  static engine::Ref<BasicRunnerController> player();

private:
  bool until(const std::function<bool()>& condition);

  std::function<void()> nextFrame;
};
