/*
 * Pairs of bounds with a width and a random pick; nothing here enforces that the minimum is the
 * smaller one.
 */
#pragma once

#include "engine/base/Fields.hpp"
#include "engine/base/Random.hpp"

#include <cstdint>

// A range of numbers, for configuration records.
struct RangedFloat {
  float MinValue = 0;
  float MaxValue = 0;
  FIELDS(MinValue, MaxValue)

  float Range() const { return MaxValue - MinValue; }
  // Keeps the minimum: 2 to 5 with a range of 10 becomes 2 to 12.
  void SetRange(float range) { MaxValue = MinValue + range; }
  // `MaxValue` is included.
  float GetRandomValue() const { return engine::Random::range(MinValue, MaxValue); }
};

// For 1 to 4, `GetRandomValue` gives 1, 2 or 3, and `Range` is their count.
struct RangedInt {
  std::int32_t MinValue = 0;
  std::int32_t MaxValue = 0;
  FIELDS(MinValue, MaxValue)

  std::int32_t Range() const { return MaxValue - MinValue; }
  void SetRange(std::int32_t range) { MaxValue = MinValue + range; }
  // `MaxValue` is excluded.
  std::int32_t GetRandomValue() const { return engine::Random::range(MinValue, MaxValue); }
};
