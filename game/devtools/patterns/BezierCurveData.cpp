/*
 * Turns Bezier points into a chain of short straight segments and finds positions on it by
 * distance or by share of the length. The editing functions only mark the chain as dirty, and the
 * next call of length() or segments() rebuilds it. `_length` and `segments_` must therefore be
 * read only after one of these calls. The functions by `t` work on the control points directly and
 * supply the ends of the segments.
 */
#include "game/devtools/patterns/BezierCurveData.hpp"

#include "engine/base/Registration.hpp"

#include <algorithm>
#include <array>
#include <cmath>

using engine::Vector3;

namespace Bezier {

ASSET(BezierCurveData, engine::ConfigAsset);

// --- editing

void BezierCurveData::SetClose(bool close) {
  // `|=` keeps the mark of an earlier edit.
  dirty |= close != _close;
  _close = close;
}

void BezierCurveData::AddPoint(const BezierPointData& point) {
  points.push_back(point);
  dirty = true;
}

void BezierCurveData::RemovePoint(const BezierPointData& point) {
  if (const auto found = std::ranges::find(points, point); found != points.end()) points.erase(found);
  dirty = true;
}

void BezierCurveData::MovePointDown(int index) {
  // Also catches MovePointUp(0), which arrives here as -1.
  if (index < 0 || index + 1 >= std::ssize(points)) return;
  std::swap(points[index], points[index + 1]);
  dirty = true;
}

// --- by distance

void BezierCurveData::RecalculateLength() {
  segments_.clear();
  _length = 0;
  // Three points at a resolution of 30 give 60 segments, or 90 if the curve is closed.
  for (std::size_t i = 1; i < points.size(); ++i) _length += ApproximateLength(points[i - 1], points[i]);
  if (_close && !points.empty()) _length += ApproximateLength(points.back(), points.front());
  dirty = false;
}

float BezierCurveData::ApproximateLength(const BezierPointData& from, const BezierPointData& to) {
  float sum = 0;
  Vector3 start = from.position;
  for (std::int32_t i = 1; i <= resolution; ++i) {
    const Vector3 end = GetPoint(from, to, static_cast<float>(i) / static_cast<float>(resolution));
    // The length is that of the straight chord, so the sum is a little short where the curve
    // bends.
    segments_.push_back({start, end, engine::distance(start, end), (end - start).normalized()});
    sum += segments_.back().length;
    start = end;
  }
  return sum;
}

float BezierCurveData::length() {
  if (dirty) RecalculateLength();
  return _length;
}

const std::vector<BezierCurveData::Segment>& BezierCurveData::segments() {
  if (dirty) RecalculateLength();
  return segments_;
}

Vector3 BezierCurveData::GetEndPosition() {
  if (!segments().empty()) return segments_.back().endPoint;
  return points.empty() ? Vector3::zero : points.front().position;
}

Vector3 BezierCurveData::pointInLap(float distance) {
  // With segments of length 2, 3 and 4, a distance of 4 leaves 2 after the first segment and ends
  // 2 along the second. The strict comparison passes over segments of length 0.
  for (std::size_t i = 0; i + 1 < segments().size(); ++i) {
    const Segment& segment = segments_[i];
    if (distance < segment.length) return segment.startPoint + segment.direction * std::max(distance, 0.0f);
    distance -= segment.length;
  }
  return GetEndPosition();
}

Vector3 BezierCurveData::GetPointAtDistance(float distance) {
  if (points.empty()) return {};
  if (distance <= 0 || length() <= 0) return points.front().position;
  // With a length of 10, a distance of 25 is 2 laps and 5 into the next, moved by twice the end
  // position. `_length` is current here because the check above has called length().
  const float laps = std::floor(distance / _length);
  return pointInLap(distance - laps * _length) + GetEndPosition() * laps;
}

Vector3 BezierCurveData::GetPointAtPercent(float percent) {
  if (points.empty()) return {};
  if (percent <= 0) return points.front().position;
  return percent >= 1 ? points.back().position : pointInLap(percent * length());
}

// --- by t

Vector3 BezierCurveData::GetPoint(const BezierPointData& from, const BezierPointData& to, float t) {
  constexpr float shortestSquared = 1e-10f;
  // A handle shorter than 0.00001 counts as not set; comparing squares saves the root.
  const bool leaves = from.handle2.lengthSquared() >= shortestSquared;
  const bool arrives = to.handle1.lengthSquared() >= shortestSquared;
  const Vector3 first = from.position + from.handle2, second = to.position + to.handle1;
  if (leaves && arrives) return GetCubicCurvePoint(from.position, first, second, to.position, t);
  if (leaves || arrives) return GetQuadraticCurvePoint(from.position, leaves ? first : second, to.position, t);
  return GetLinearPoint(from.position, to.position, t);
}

Vector3 BezierCurveData::GetPoint(std::span<const Vector3> controls, float t) {
  t = engine::clamp01(t);
  const int n = static_cast<int>(controls.size()) - 1;
  Vector3 sum;
  // The weights add up to 1: three controls at t = 0.5 get 0.25, 0.5 and 0.25.
  for (int i = 0; i <= n; ++i)
    sum += controls[i] * static_cast<float>(BinomialCoefficient(n, i) * std::pow(t, i) * std::pow(1 - t, n - i));
  return sum;
}

Vector3 BezierCurveData::GetCubicCurvePoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
  return GetPoint(std::array{p0, p1, p2, p3}, t);
}

Vector3 BezierCurveData::GetQuadraticCurvePoint(Vector3 p0, Vector3 p1, Vector3 p2, float t) {
  return GetPoint(std::array{p0, p1, p2}, t);
}

double BezierCurveData::Factoral(int i) {
  // A double, because 13! no longer fits in 32 bits. The result is 1 for 0 and below.
  double product = 1;
  for (; i > 1; --i) product *= i;
  return product;
}

}  // namespace Bezier
