#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"

#include <vector>

namespace Bezier {
class BezierCurveData;
}

// A path: where something is after it has travelled a distance.
class MovementPattern : public engine::ConfigAsset {
public:
  // clang-format off
  ENUM_IN_CLASS(PatternType, std::int32_t,
                None, StraightLine, PerlinNoise, SineWave, AnimationCurve, BezierCurve, BezierCurveGroup)
  // clang-format on

  PatternType Type{};
  // Noise, wave and keyed curve swing sideways: by Magnitude times their value at Offset + Frequency × distance.
  float Frequency = 1;
  float Magnitude = 1;
  float Offset = 0;
  std::int32_t Seed = 0;
  engine::Curve AnimationCurve;
  // These are drawn with x sideways and y forward, and repeat.
  float SizeMultiplier = 1;
  engine::Asset<Bezier::BezierCurveData> BezierCurve;
  std::vector<engine::Asset<Bezier::BezierCurveData>> BezierCurveArray;
  FIELDS(Type, Frequency, Magnitude, Offset, Seed, AnimationCurve, SizeMultiplier, BezierCurve, BezierCurveArray)

  // From the start of the path; zero when it lacks its curves.
  engine::Vector3 GetPointAlongPath(float distance, const engine::Vector3& forward, const engine::Vector3& right) const;

private:
  // x sideways, y forward.
  engine::Vector2 pointInPlane(float distance) const;
};
