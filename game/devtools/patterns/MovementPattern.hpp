#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"

#include <vector>

namespace Bezier {
class BezierCurveData;
}

// A path. It gives the position after a travelled distance.
class MovementPattern : public engine::ConfigAsset {
public:
  // clang-format off
  ENUM_IN_CLASS(PatternType, std::int32_t,
                None, StraightLine, PerlinNoise, SineWave, AnimationCurve, BezierCurve, BezierCurveGroup)
  // clang-format on

  PatternType Type{};
  // PerlinNoise, SineWave and AnimationCurve swing sideways: Magnitude × their value at Offset + Frequency × distance.
  float Frequency = 1;
  float Magnitude = 1;
  float Offset = 0;
  std::int32_t Seed = 0;
  engine::Curve AnimationCurve;
  // The Bezier curves are drawn with x as sideways and y as forward. At their end they repeat.
  float SizeMultiplier = 1;
  engine::Asset<Bezier::BezierCurveData> BezierCurve;
  std::vector<engine::Asset<Bezier::BezierCurveData>> BezierCurveArray;
  FIELDS(Type, Frequency, Magnitude, Offset, Seed, AnimationCurve, SizeMultiplier, BezierCurve, BezierCurveArray)

  // Relative to the start of the path. Zero if the curves that the type needs are missing.
  engine::Vector3 GetPointAlongPath(float distance, const engine::Vector3& forward, const engine::Vector3& right) const;

private:
  // x is sideways, y is forward.
  engine::Vector2 pointInPlane(float distance) const;
};
