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

// Colours from 0 to 1, blended between keys; white without any.
struct Gradient {
  std::vector<GradientKey> keys;
  FIELDS(keys)

  Color evaluate(float t) const;
};

// A value that may differ each time it is asked for: a constant, one between two constants, a curve, or one between two
// curves.
struct MinMaxCurve {
  ENUM_IN_CLASS(Mode, std::uint8_t, Constant, Curve, TwoCurves, TwoConstants)
  Mode mode = Mode::Constant;
  float constantMin = 0;
  float constantMax = 0;  // also the one constant
  float multiplier = 1;   // of the curves
  engine::Curve curveMin;
  engine::Curve curveMax;  // also the one curve
  FIELDS(mode, constantMin, constantMax, multiplier, curveMin, curveMax)

  MinMaxCurve() = default;
  MinMaxCurve(float constant) : constantMax(constant) {}
  MinMaxCurve(float min, float max) : mode(Mode::TwoConstants), constantMin(min), constantMax(max) {}
  // t along the curves, random from 0 to 1 between the two.
  float evaluate(float t, float random = 1) const;
};

}  // namespace engine
