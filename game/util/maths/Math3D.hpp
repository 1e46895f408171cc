#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"

#include <limits>

namespace engine {
class Transform;
}

// Geometry in space.
namespace Math3D {

// The smallest box that contains all added points.
struct BoundsCalculator {
  static constexpr float infinity = std::numeric_limits<float>::infinity();
  float BoundsMinX = infinity, BoundsMaxX = -infinity;
  float BoundsMinY = infinity, BoundsMaxY = -infinity;
  float BoundsMinZ = infinity, BoundsMaxZ = -infinity;

  void ResetBounds() { *this = {}; }
  void AddPoint(const engine::Vector3& point);
  // Adds the corners of a box, transformed by `matrix`.
  void AddPointsFromBounds(const engine::Matrix4& matrix, const engine::Bounds& bounds);
  // Call this after the last point. A box without points gets size 0 and lies at the origin.
  void Finish();

  engine::Vector3 GetCenter() const { return GetBounds().center(); }
  engine::Vector3 GetSize() const { return GetBounds().size(); }
  engine::Bounds GetBounds() const {
    return {{BoundsMinX, BoundsMinY, BoundsMinZ}, {BoundsMaxX, BoundsMaxY, BoundsMaxZ}};
  }
};

// The result is not normalised.
constexpr engine::Vector3 calcNormal(const engine::Vector3& u, const engine::Vector3& v) { return u.cross(v); }
constexpr engine::Vector3 calcNormal(const engine::Vector3& p, const engine::Vector3& q, const engine::Vector3& r) {
  return calcNormal(q - p, r - p);
}

engine::Vector3 GetClosestPointOnLine(
    const engine::Vector3& linePoint, const engine::Vector3& lineDirection, const engine::Vector3& point);
// Returns false, and the zero vector, if the lines are parallel or do not meet.
bool LineLineIntersection(engine::Vector3& intersection,
    const engine::Vector3& linePoint1,
    const engine::Vector3& lineVec1,
    const engine::Vector3& linePoint2,
    const engine::Vector3& lineVec2);

// The point at which a shot of this speed hits a target that keeps its velocity.
engine::Vector3 FirstOrderIntercept(const engine::Vector3& shooterPosition,
    const engine::Vector3& shooterVelocity,
    float shotSpeed,
    const engine::Vector3& targetPosition,
    const engine::Vector3& targetVelocity);
// In seconds; 0 if the shot never hits.
float FirstOrderInterceptTime(
    float shotSpeed, const engine::Vector3& relativePosition, const engine::Vector3& relativeVelocity);

// Each component is random, from -1 to 1. The result is not normalised.
engine::Vector3 ReturnRandomVector3Direction();
// The direction from `source` to `target`, with length 1; zero if both are at the same place.
inline engine::Vector3 GetVector3Direction(const engine::Vector3& source, const engine::Vector3& target) {
  return (target - source).normalized();
}
engine::Vector3 GeVector3Direction(engine::Ref<engine::Transform> source, engine::Ref<engine::Transform> target);

}  // namespace Math3D
