#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"

#include <span>
#include <vector>

namespace Bezier {

ENUM(HandleStyle, std::int32_t, Connected, Broken, None)

struct BezierPointData {
  engine::Vector3 position;
  // From the position: towards where the curve comes from, and where it goes.
  engine::Vector3 handle1, handle2;
  HandleStyle handleStyle{};  // for authors
  FIELDS(position, handle1, handle2, handleStyle)

  bool operator==(const BezierPointData&) const = default;
};

// A curve through points, walked by distance along short straight pieces. Without points everything is at the origin.
class BezierCurveData : public engine::ConfigAsset {
public:
  struct Segment {
    engine::Vector3 startPoint, endPoint;
    float length = 0;
    engine::Vector3 direction;
  };

  // Who writes these two sets `dirty`.
  std::vector<BezierPointData> points;
  std::int32_t resolution = 30;  // pieces from one point to the next
  bool dirty = true;             // the pieces are made anew when they are next needed
  FIELDS(points, resolution, _close)

  // The last point leads back to the first.
  bool close() const { return _close; }
  void SetClose(bool close);
  void AddPoint(const BezierPointData& point);
  // The first equal one.
  void RemovePoint(const BezierPointData& point);
  void MovePointUp(int index) { MovePointDown(index - 1); }
  void MovePointDown(int index);
  void SetDirtyInternal() { RecalculateLength(); }
  void RecalculateLength();

  float length();
  const std::vector<Segment>& segments();
  engine::Vector3 GetEndPosition();
  // Beyond its length it goes on in laps, each from the end of the one before. The last piece counts as its end.
  engine::Vector3 GetPointAtDistance(float distance);
  // 0 to 1 of its length.
  engine::Vector3 GetPointAtPercent(float percent);

  // --- t from 0 to 1

  // Straight, quadratic or cubic, by the handles that are set.
  static engine::Vector3 GetPoint(const BezierPointData& from, const BezierPointData& to, float t);
  static engine::Vector3 GetPoint(std::span<const engine::Vector3> controls, float t);
  static engine::Vector3 GetCubicCurvePoint(
      engine::Vector3 p0, engine::Vector3 p1, engine::Vector3 p2, engine::Vector3 p3, float t);
  static engine::Vector3 GetQuadraticCurvePoint(engine::Vector3 p0, engine::Vector3 p1, engine::Vector3 p2, float t);
  // This one also beyond its ends.
  static engine::Vector3 GetLinearPoint(engine::Vector3 p0, engine::Vector3 p1, float t) { return p0 + (p1 - p0) * t; }
  static double BinomialCoefficient(int n, int i) { return Factoral(n) / (Factoral(i) * Factoral(n - i)); }
  static double Factoral(int i);

private:
  // Adds its pieces.
  float ApproximateLength(const BezierPointData& from, const BezierPointData& to);
  engine::Vector3 pointInLap(float distance);

  bool _close = false;
  float _length = 0;
  std::vector<Segment> segments_;
};

}  // namespace Bezier
