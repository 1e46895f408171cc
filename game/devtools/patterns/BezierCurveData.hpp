#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"

#include <span>
#include <vector>

namespace Bezier {

ENUM(HandleStyle, std::int32_t, Connected, Broken, None)

struct BezierPointData {
  engine::Vector3 position;
  // The control points, relative to `position`: for the curve that arrives here, and for the curve that leaves.
  engine::Vector3 handle1, handle2;
  HandleStyle handleStyle{};  // only for authoring tools
  FIELDS(position, handle1, handle2, handleStyle)

  bool operator==(const BezierPointData&) const = default;
};

// A curve through points. It is split into short straight segments, so that a point can be found by its distance along
// the curve. Without points, every position is the origin.
class BezierCurveData : public engine::ConfigAsset {
public:
  struct Segment {
    engine::Vector3 startPoint, endPoint;
    float length = 0;
    engine::Vector3 direction;
  };

  // Set `dirty` after a change of these two.
  std::vector<BezierPointData> points;
  std::int32_t resolution = 30;  // segments from one point to the next
  bool dirty = true;             // the segments are calculated again when they are next needed
  FIELDS(points, resolution, _close)

  // If true, the last point leads back to the first.
  bool close() const { return _close; }
  void SetClose(bool close);
  void AddPoint(const BezierPointData& point);
  // Removes the first point that is equal to `point`.
  void RemovePoint(const BezierPointData& point);
  void MovePointUp(int index) { MovePointDown(index - 1); }
  void MovePointDown(int index);
  void SetDirtyInternal() { RecalculateLength(); }
  void RecalculateLength();

  float length();
  const std::vector<Segment>& segments();
  engine::Vector3 GetEndPosition();
  // A distance beyond the length continues in laps, each from the end of the one before. Everywhere on the last segment
  // it returns the end position.
  engine::Vector3 GetPointAtDistance(float distance);
  // `percent` goes from 0 to 1.
  engine::Vector3 GetPointAtPercent(float percent);

  // --- `t` goes from 0 to 1

  // Straight, quadratic or cubic, depending on which handles are set.
  static engine::Vector3 GetPoint(const BezierPointData& from, const BezierPointData& to, float t);
  static engine::Vector3 GetPoint(std::span<const engine::Vector3> controls, float t);
  static engine::Vector3 GetCubicCurvePoint(
      engine::Vector3 p0, engine::Vector3 p1, engine::Vector3 p2, engine::Vector3 p3, float t);
  static engine::Vector3 GetQuadraticCurvePoint(engine::Vector3 p0, engine::Vector3 p1, engine::Vector3 p2, float t);
  // Also accepts `t` outside 0 to 1.
  static engine::Vector3 GetLinearPoint(engine::Vector3 p0, engine::Vector3 p1, float t) { return p0 + (p1 - p0) * t; }
  static double BinomialCoefficient(int n, int i) { return Factoral(n) / (Factoral(i) * Factoral(n - i)); }
  static double Factoral(int i);

private:
  // Appends the segments between two points, and returns their length.
  float ApproximateLength(const BezierPointData& from, const BezierPointData& to);
  engine::Vector3 pointInLap(float distance);

  bool _close = false;
  float _length = 0;
  std::vector<Segment> segments_;
};

}  // namespace Bezier
