/*
 * Converts a travelled distance into a position on a path. The pattern type first gives a point in
 * a plane, sideways and forward, which GetPointAlongPath then spreads over the caller's two
 * directions. Noise, sine and curve patterns advance by the full distance and only swing sideways,
 * while Bezier patterns take both coordinates from their curves. Nothing is remembered between
 * calls here, so distances may be asked for in any order.
 */
#include "game/devtools/patterns/MovementPattern.hpp"

#include "engine/base/Registration.hpp"
#include "game/devtools/patterns/BezierCurveData.hpp"

#include <cmath>

using engine::Vector2;
using engine::Vector3;

ASSET(MovementPattern, engine::ConfigAsset);

namespace {

// Gradient noise from 0 to 1. Returns 0.5 wherever both `x` and `y` are whole numbers.
float perlinNoise(float x, float y) {
  const auto slope = [x, y](float cornerX, float cornerY) {
    // Mixes the corner's coordinates into one of 256 directions, so a corner gets the same slope
    // each time. Unsigned arithmetic lets the products wrap around.
    std::uint32_t mixed = static_cast<std::uint32_t>(engine::toInt32(cornerX)) * 0x9e3779b1u +
                          static_cast<std::uint32_t>(engine::toInt32(cornerY)) * 0x85ebca77u;
    mixed = (mixed ^ mixed >> 15) * 0x2c1b3c6du;
    const float angle = static_cast<float>(mixed >> 24) / 256 * 2 * engine::pi;
    return std::cos(angle) * (x - cornerX) + std::sin(angle) * (y - cornerY);
  };
  // Goes from 0 to 1 and is flat at both ends, so neighbouring cells join smoothly.
  const auto fade = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
  const float left = std::floor(x), bottom = std::floor(y);
  const auto row = [&](float at) { return engine::lerp(slope(left, at), slope(left + 1, at), fade(x - left)); };
  // The blended slopes reach at most about 0.71, so the division brings them to within 0.5 of the
  // middle.
  return engine::clamp01(0.5f + engine::lerp(row(bottom), row(bottom + 1), fade(y - bottom)) / std::sqrt(2.0f));
}

Vector3 pointOnCurves(const std::vector<engine::Asset<Bezier::BezierCurveData>>& curves, float distance) {
  float lap = 0;
  Vector3 lapEnd;
  for (const auto& curve : curves) {
    if (!curve) continue;
    lap += curve->length();
    lapEnd += curve->GetEndPosition();
  }
  if (lap <= 0) return {};

  // With curves of length 4 and 6, a distance of 18 is one lap and 8 more, which is 4 into the
  // second curve. A distance of exactly one lap stays in the first.
  const float laps = distance > lap ? std::floor(distance / lap) : 0;
  distance -= laps * lap;
  Vector3 offset = lapEnd * laps;
  for (const auto& curve : curves) {
    if (!curve) continue;
    if (distance <= curve->length()) return offset + curve->GetPointAtDistance(distance);
    distance -= curve->length();
    offset += curve->GetEndPosition();
  }
  // Reached when rounding leaves a little distance after the last curve.
  return offset;
}

}  // namespace

Vector3 MovementPattern::GetPointAlongPath(float distance, const Vector3& forward, const Vector3& right) const {
  const Vector2 point = pointInPlane(distance);
  return right * point.x + forward * point.y;
}

Vector2 MovementPattern::pointInPlane(float distance) const {
  const float x = Offset + Frequency * distance;
  switch (Type) {
    case PatternType::StraightLine: return {0, distance};
    case PatternType::PerlinNoise:
      // The second coordinate is a whole number, so each seed reads one row of corners.
      // Subtracting 0.5 centres the swing on the path.
      return {Magnitude * (perlinNoise(x, static_cast<float>(Seed) * 10) - 0.5f), distance};
    case PatternType::SineWave: return {Magnitude * std::sin(2 * engine::pi * x), distance};
    case PatternType::AnimationCurve: return {Magnitude * AnimationCurve.evaluate(x), distance};
    case PatternType::BezierCurve:
      if (!BezierCurve || SizeMultiplier == 0) return {};
      // The curve is measured in its own units: with a multiplier of 2, a distance of 10 reads the
      // point at 5 and doubles it.
      return BezierCurve->GetPointAtDistance(distance / SizeMultiplier).xy() * SizeMultiplier;
    case PatternType::BezierCurveGroup:
      if (SizeMultiplier == 0) return {};
      return pointOnCurves(BezierCurveArray, distance / SizeMultiplier).xy() * SizeMultiplier;
    default: return {};
  }
}
