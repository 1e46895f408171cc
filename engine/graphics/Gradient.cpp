/*
 * Blends linearly between neighbouring colour keys, and takes numbers from constants or curves
 * with `random` as the weight between two.
 */
#include "engine/graphics/Gradient.hpp"

namespace engine {

Color Gradient::evaluate(float t) const {
  if (keys.empty()) return Color::white;
  if (t <= keys.front().time) return keys.front().color;
  // Expects keys sorted by time. For keys at 0.2 and 0.6, t = 0.3 gives the weight 0.25.
  for (std::size_t i = 1; i < keys.size(); ++i) {
    const GradientKey &from = keys[i - 1], &to = keys[i];
    if (t < to.time) return lerp(from.color, to.color, (t - from.time) / (to.time - from.time));
  }
  return keys.back().color;
}

float MinMaxCurve::evaluate(float t, float random) const {
  switch (mode) {
    case Mode::Constant: return constantMax;
    case Mode::TwoConstants: return lerp(constantMin, constantMax, random);
    case Mode::Curve: return curveMax.evaluate(t) * multiplier;
    case Mode::TwoCurves: return lerp(curveMin.evaluate(t), curveMax.evaluate(t), random) * multiplier;
  }
  return 0;
}

}  // namespace engine
