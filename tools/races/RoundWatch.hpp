#pragma once

#include "engine/scene/Ref.hpp"
#include "game/runner/movement/MovementState.hpp"
#include "tools/races/SolidsWatch.hpp"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class BasicRunnerController;

// Observes the runners after every frame of a round, from "go" on.
class RoundWatch {
public:
  // An aimless player, who is idle or swipes at random, may hang under a canopy for a long time. That counts as stuck
  // only after he has swiped to both sides in vain.
  explicit RoundWatch(bool playerIsAimless);

  void afterFrame(float tookMicros);

  float seconds = 0;
  float metres = 0;                   // how far the player has come
  std::vector<MOVEMENTSTATE> states;  // those of the player, in the order in which they first occurred
  bool playerRests = false;           // hangs under a canopy and has not tried to leave, or lets all pass
  std::int32_t stuck = 0;             // number of stuck runners; each is also reported on standard error
  // Number of faults of this kind, of all runners. Each is also reported on standard error.
  std::int32_t faultCount(SolidsFault kind) const { return faults.at(engine::toInt(kind)); }
  bool allWell() const { return stuck == 0 && faults == Faults{}; }

  std::int32_t meanMicros() const;
  // The time that one frame in a thousand exceeds.
  std::int32_t slowMicros() const;

private:
  struct Progress {
    engine::Ref<BasicRunnerController> runner;
    float z = 0;
    float since = 0;
    bool wasStuck = false;
    SolidsWatch solids;
  };
  using Faults = std::array<std::int32_t, engine::toInt(SolidsFault::IsPaidTwice) + 1>;

  bool hangsOfItsOwnAccord(const BasicRunnerController& player);
  void follow(Progress& progress);

  const bool playerIsAimless;
  std::int32_t leftSwipes = 0, rightSwipes = 0;  // the counts when the player was last free
  std::vector<Progress> runners;                 // the player first
  std::vector<float> frameMicros;
  Faults faults{};
};
