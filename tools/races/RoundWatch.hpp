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
  // An idle player may hang under a canopy forever. That does not count as stuck.
  explicit RoundWatch(bool playerIsIdle);

  void afterFrame(float tookMicros);

  float seconds = 0;
  float metres = 0;                   // how far the player has come
  std::vector<MOVEMENTSTATE> states;  // those of the player, in the order in which they first occurred
  bool playerHangs = false;           // an idle player hangs under a canopy, or the player lets all pass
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

  void follow(Progress& progress);

  const bool playerIsIdle;
  std::vector<Progress> runners;  // the player first
  std::vector<float> frameMicros;
  Faults faults{};
};
