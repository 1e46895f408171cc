#pragma once

#include "engine/scene/Ref.hpp"
#include "game/runner/movement/MovementState.hpp"

#include <cstdint>
#include <string>
#include <vector>

class BasicRunnerController;

// Looks at the runners after every frame of a round, from "go" on.
class RoundWatch {
public:
  // An idle player may hang under a canopy for good.
  explicit RoundWatch(bool playerIsIdle);

  void afterFrame(float tookMicros);

  float seconds = 0;
  float metres = 0;                   // the player's, as the next
  std::vector<MOVEMENTSTATE> states;  // in the order in which they came
  bool playerHangs = false;           // and may
  std::int32_t stuck = 0;             // runners; each is also reported on standard error

  std::int32_t meanMicros() const;
  // What one frame in a thousand exceeds.
  std::int32_t slowMicros() const;

private:
  struct Progress {
    engine::Ref<BasicRunnerController> runner;
    float z = 0;
    float since = 0;
    bool wasStuck = false;
  };

  void follow(Progress& progress);

  const bool playerIsIdle;
  std::vector<Progress> runners;  // the player first
  std::vector<float> frameMicros;
};
