#pragma once

#include "engine/base/Math.hpp"

#include <array>
#include <cstdint>

namespace engine {

// The engine's shared random source, seeded by the application; main thread only.
class Random {
public:
  // A whole number from `a` up to, but not including, `b`; `a` if the range is empty.
  static int range(int a, int b);
  // From `a` to `b`, both included.
  static float range(float a, float b);
  // 0 to 1, both included.
  static float value();
  static Vector3 insideUnitSphere();
  static void seed(std::uint32_t seed);
};

// MT19937: the same seed gives the same numbers everywhere and in every version.
class MersenneTwister {
public:
  explicit MersenneTwister(std::uint32_t seed = 5489u);
  std::uint32_t next();

private:
  std::array<std::uint32_t, 624> state_;
  int index_ = 624;
};

// Random bytes from the operating system, for identifiers, keys and passwords; any thread.
void secureRandom(void* bytes, std::size_t count);
// A random GUID (version 4).
std::array<std::uint8_t, 16> newGuid();

}  // namespace engine
