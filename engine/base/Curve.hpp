#pragma once

#include "engine/base/Fields.hpp"

#include <vector>

namespace engine {

struct CurveKey {
  float time = 0, value = 0, inTangent = 0, outTangent = 0;
  FIELDS(time, value, inTangent, outTangent)
};

// A smooth line through keys, ordered by time. Before the first and after the last key the end value holds; without
// keys it is 0 everywhere.
struct Curve {
  std::vector<CurveKey> keys;
  FIELDS(keys)

  float evaluate(float t) const;
  // The time of the last key, 0 without keys.
  float duration() const { return keys.empty() ? 0.0f : keys.back().time; }

  static Curve linear(float fromTime, float fromValue, float toTime, float toValue);
  static Curve easeInOut(float fromTime, float fromValue, float toTime, float toValue);
  static Curve constant(float value) { return linear(0, value, 1, value); }
};

}  // namespace engine
