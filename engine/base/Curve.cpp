/*
 * Evaluates curves as cubic Hermite segments between neighbouring keys and builds simple curves of
 * two keys. The search is binary, so keys must be ordered by time.
 */
#include "engine/base/Curve.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

float Curve::evaluate(float t) const {
  if (keys.empty()) return 0;
  // Written as a negation so that NaN also ends here and never reaches the search.
  if (!(t > keys.front().time)) return keys.front().value;
  if (t >= keys.back().time) return keys.back().value;
  // The checks above leave a key on either side of `t`, with a.time <= t < b.time, so `span` is
  // above 0.
  const auto next =
      std::upper_bound(keys.begin(), keys.end(), t, [](float time, const CurveKey& key) { return time < key.time; });
  const CurveKey& a = next[-1];
  const CurveKey& b = *next;
  const float span = b.time - a.time;
  const float u = (t - a.time) / span, u2 = u * u, u3 = u2 * u;
  // An infinite tangent makes a step: the value of `a` holds until the time of `b`.
  if (!std::isfinite(a.outTangent) || !std::isfinite(b.inTangent)) return a.value;
  // Tangents are slopes per unit of time, hence the factor `span`. From (0, 0) to (2, 4) with
  // slopes 2, t = 1 gives u = 0.5 and 0 + 0.5 + 2 - 0.5 = 2.
  return (2 * u3 - 3 * u2 + 1) * a.value + (u3 - 2 * u2 + u) * span * a.outTangent + (3 * u2 - 2 * u3) * b.value +
         (u3 - u2) * span * b.inTangent;
}

Curve Curve::linear(float fromTime, float fromValue, float toTime, float toValue) {
  const float slope = toTime == fromTime ? 0 : (toValue - fromValue) / (toTime - fromTime);
  return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}

Curve Curve::easeInOut(float fromTime, float fromValue, float toTime, float toValue) {
  return {{{fromTime, fromValue, 0, 0}, {toTime, toValue, 0, 0}}};
}

}  // namespace engine
