#pragma once

#include "engine/base/Fields.hpp"

#include <vector>

namespace engine {

struct CurveKey {
  float time = 0, value = 0, inTangent = 0, outTangent = 0;
  FIELDS(time, value, inTangent, outTangent)
};

// A smooth curve through `keys`, which are ordered by time. Before the first key it has the value of the first key,
// after the last key that of the last one; without keys it is 0.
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
