#pragma once

#include "engine/base/Random.hpp"

#include <cstdint>
#include <string_view>

namespace engine {
class Application;
}

// One finger that flicks in any direction and now and then stays down for a boost. Each seed has habits of its own: it
// may be quick or slow, and some only sway from left to right and back.
class BlindFinger {
public:
  BlindFinger(engine::Application& application, std::uint32_t seed);

  // Before every frame; tells what it did, if anything.
  std::string_view act();
  void lift();

private:
  // From 0 to 1.
  float chance() { return static_cast<float>(random.next() % 1000) / 1000; }

  engine::Application& application;
  engine::MersenneTwister random;
  float patience;  // seconds; the longest rest between two gestures
  bool sways;
  double nextAt = 0;
  bool down = false, holds = false;
  std::uint32_t lastWay = 0;
};
