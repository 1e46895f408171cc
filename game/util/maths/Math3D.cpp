/*
 * Builds bounding boxes and solves line, interception and direction problems in space. A
 * `BoundsCalculator` starts with its minimum at plus and its maximum at minus infinity, so the
 * first point sets both, and later points can only widen the box. `FirstOrderIntercept` turns two
 * moving objects into one relative motion and leaves the time to `FirstOrderInterceptTime`.
 */
#include "game/util/maths/Math3D.hpp"

#include "engine/base/Random.hpp"
#include "engine/scene/Transform.hpp"

#include <algorithm>
#include <cmath>

using engine::Vector3;

namespace Math3D {

void BoundsCalculator::AddPoint(const Vector3& point) {
  BoundsMinX = std::min(BoundsMinX, point.x);
  BoundsMaxX = std::max(BoundsMaxX, point.x);
  BoundsMinY = std::min(BoundsMinY, point.y);
  BoundsMaxY = std::max(BoundsMaxY, point.y);
  BoundsMinZ = std::min(BoundsMinZ, point.z);
  BoundsMaxZ = std::max(BoundsMaxZ, point.z);
}

void BoundsCalculator::AddPointsFromBounds(const engine::Matrix4& matrix, const engine::Bounds& bounds) {
  // All eight corners are needed, since a rotation can make any of them the outermost. A square
  // turned by 45 degrees would get width 0 from its lowest and highest corner alone.
  for (const float x : {bounds.min.x, bounds.max.x})
    for (const float y : {bounds.min.y, bounds.max.y})
      for (const float z : {bounds.min.z, bounds.max.z}) AddPoint(matrix.point({x, y, z}));
}

void BoundsCalculator::Finish() {
  // Without points the bounds are still infinite. After that case, call `ResetBounds` before
  // adding points, or the origin stays in the box.
  for (float* bound : {&BoundsMinX, &BoundsMaxX, &BoundsMinY, &BoundsMaxY, &BoundsMinZ, &BoundsMaxZ})
    if (std::isinf(*bound)) *bound = 0;
}

// The line has no ends, so the result may lie behind `linePoint`. Normalising lets `lineDirection`
// have any length.
Vector3 GetClosestPointOnLine(const Vector3& linePoint, const Vector3& lineDirection, const Vector3& point) {
  const Vector3 direction = lineDirection.normalized();
  return linePoint + direction * (point - linePoint).dot(direction);
}

bool LineLineIntersection(Vector3& intersection,
    const Vector3& linePoint1,
    const Vector3& lineVec1,
    const Vector3& linePoint2,
    const Vector3& lineVec2) {
  const Vector3 between = linePoint2 - linePoint1;
  const Vector3 normal = lineVec1.cross(lineVec2);
  // Neither limit is divided by the lengths of the direction vectors, so longer vectors make the
  // test for one plane stricter and the test for parallel lines looser.
  const bool inOnePlane = std::abs(between.dot(normal)) < 0.0001f;
  const bool parallel = normal.lengthSquared() <= 0.0001f;
  intersection = {};
  if (!inOnePlane || parallel) return false;
  // A line from the origin along (1, 0, 0) and one from (2, -1, 0) along (0, 1, 0) give the factor
  // 2 / 1, hence the point (2, 0, 0).
  intersection = linePoint1 + lineVec1 * (between.cross(lineVec2).dot(normal) / normal.lengthSquared());
  return true;
}

Vector3 FirstOrderIntercept(const Vector3& shooterPosition,
    const Vector3& shooterVelocity,
    float shotSpeed,
    const Vector3& targetPosition,
    const Vector3& targetVelocity) {
  // Seen from the shooter, who then stands still. A time of 0 makes the result the target's
  // present position.
  const Vector3 velocity = targetVelocity - shooterVelocity;
  return targetPosition + velocity * FirstOrderInterceptTime(shotSpeed, targetPosition - shooterPosition, velocity);
}

// The times at which the distance to the target equals the way of the shot solve a t² + b t + c = 0.
float FirstOrderInterceptTime(float shotSpeed, const Vector3& relativePosition, const Vector3& relativeVelocity) {
  // Here 0 does not mean a miss: a target at relative rest needs no lead, however long the shot
  // takes.
  if (relativeVelocity.lengthSquared() < 0.001f) return 0;
  const float a = relativeVelocity.lengthSquared() - shotSpeed * shotSpeed;
  const float b = 2 * relativeVelocity.dot(relativePosition);
  const float c = relativePosition.lengthSquared();
  // At about equal speeds the quadratic term vanishes, which leaves t = -c / b and would make the
  // division by 2a below useless.
  if (std::abs(a) < 0.001f) return std::max(0.0f, -c / b);

  const float discriminant = b * b - 4 * a * c;
  if (discriminant < 0) return 0;
  const float root = std::sqrt(discriminant);
  // For a target 8 m away that crosses at 3 m/s and a shot of 5 m/s, a = -16, b = 0 and c = 64, so
  // the times are -2 and 2, and 2 is returned.
  const float t1 = (-b + root) / (2 * a);
  const float t2 = (-b - root) / (2 * a);
  if (t1 > 0 && t2 > 0) return std::min(t1, t2);
  return std::max({t1, t2, 0.0f});
}

Vector3 ReturnRandomVector3Direction() {
  const auto component = [] {
    const float value = engine::Random::value();
    return engine::Random::range(0, 2) == 1 ? value : -value;
  };
  // Each component takes two draws, value and then sign. Changing the order x, y, z changes the
  // directions that a given random sequence yields.
  const float x = component();
  const float y = component();
  return {x, y, component()};
}

Vector3 GeVector3Direction(engine::Ref<engine::Transform> source, engine::Ref<engine::Transform> target) {
  return GetVector3Direction(source->position(), target->position());
}

}  // namespace Math3D
