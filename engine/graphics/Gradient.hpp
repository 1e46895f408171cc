#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"

#include <vector>

namespace engine {

struct GradientKey {
  float time = 0;
  Color color;
  FIELDS(time, color)
};

// Colours over a range from 0 to 1, blended between keys. Without keys it is white.
struct Gradient {
  std::vector<GradientKey> keys;
  FIELDS(keys)

  Color evaluate(float t) const;
};

// A value that may be different each time it is evaluated: a constant, a value between two constants, a curve, or a
// value between two curves.
struct MinMaxCurve {
  ENUM_IN_CLASS(Mode, std::uint8_t, Constant, Curve, TwoCurves, TwoConstants)
  Mode mode = Mode::Constant;
  float constantMin = 0;
  float constantMax = 0;  // also the value in the mode `Constant`
  float multiplier = 1;   // factor for the curves
  engine::Curve curveMin;
  engine::Curve curveMax;  // also the curve in the mode `Curve`
  FIELDS(mode, constantMin, constantMax, multiplier, curveMin, curveMax)

  MinMaxCurve() = default;
  MinMaxCurve(float constant) : constantMax(constant) {}
  MinMaxCurve(float min, float max) : mode(Mode::TwoConstants), constantMin(min), constantMax(max) {}
  // `t` is the position on the curves. `random`, from 0 to 1, chooses a value between the two constants or curves.
  float evaluate(float t, float random = 1) const;
};

}  // namespace engine
