/*
 * Answers ray, sweep and overlap queries in two stages. The broad phase visits the colliders near
 * the bounds of the query, then the layer mask and an exact shape test decide. The public
 * functions mostly just build a shape or a `Way` and pass it to `nearestHit`, `sweep` or
 * `overlaps`. The work is done in double precision and turned into floats when a result is stored.
 * A visitor returns false to end the visit once the caller's buffer is full.
 */
#include "engine/physics/Physics.hpp"

#include "engine/physics/BroadPhase.hpp"
#include "engine/physics/ColliderShape.hpp"
#include "engine/physics/Layers.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Farther than any track; keeps the bounds of unlimited rays finite.
constexpr double farthest = 1e7;

// A direction of length 1, and a distance. `leads` is false if the direction or the distance is zero.
struct Way {
  // Unlimited distances are cut to `farthest`. A distance that is negative or not a number fails
  // the test `distance > 0`, so `leads` becomes false. `direction` has length 1 only if `leads` is
  // true, which callers must check first.
  Way(const Vector3d& step, double length) : direction(step), distance(std::min(length, farthest)) {
    const double stepLength = step.length();
    leads = stepLength > 1e-12 && std::isfinite(stepLength) && distance > 0;
    if (leads) direction = step * (1 / stepLength);
  }
  Vector3d direction;
  double distance;
  bool leads;
};

bool isInMask(const Collider& collider, std::int32_t layerMask) {
  return (layerMask & Layers::mask(collider.object().layer())) != 0;
}

// Returns bounds that hold the box at the start, at the end and everywhere between. A box from x =
// 0 to 1 that moves 5 along x gives 0 to 6.
Bounds along(Bounds bounds, const Way& way) {
  const Vector3 step = (way.direction * way.distance).single();
  const Bounds end(bounds.min + step, bounds.max + step);
  bounds.include(end.min);
  bounds.include(end.max);
  return bounds;
}

RayHit rayHit(const Collider& collider, const ShapeHit& hit) {
  return {&collider, hit.point.single(), hit.normal.single(), static_cast<float>(hit.distance)};
}

// Each hit shortens the ray for the shapes that follow. After a hit at 4 on a ray of 10, a shape
// at 7 is no longer reached. The visited bounds remain those of the whole ray, so the order of the
// visit does not matter, except that the first of two equally distant hits is kept.
RayHit nearestHit(const Vector3d& origin, const Way& way, std::int32_t layerMask) {
  const Collider* nearest = nullptr;
  ShapeHit nearestHit;
  if (!way.leads) return {};
  const Bounds start(origin.single(), origin.single());
  double distance = way.distance;
  BroadPhase::instance().visit(along(start, way), [&](const Collider& collider, const ColliderShape& shape) {
    ShapeHit hit;
    if (isInMask(collider, layerMask) && castRay(origin, way.direction, distance, shape, hit) &&
        (!nearest || hit.distance < nearestHit.distance)) {
      nearest = &collider;
      nearestHit = hit;
      distance = hit.distance;
    }
    return true;
  });
  return nearest ? rayHit(*nearest, nearestHit) : RayHit();
}

int sweep(const ColliderShape& moving,
    const Vector3& direction,
    float distance,
    std::int32_t layerMask,
    std::span<RayHit> hits) {
  const Way way(direction, distance);
  std::size_t count = 0;
  // An empty buffer must be turned away here, because the visitor writes a hit before it compares
  // `count` with the size.
  if (!way.leads || hits.empty()) return 0;
  BroadPhase::instance().visit(along(moving.bounds(), way), [&](const Collider& collider, const ColliderShape& shape) {
    ShapeHit hit;
    if (!isInMask(collider, layerMask) || !sweepShape(moving, way.direction, way.distance, shape, hit)) return true;
    // A shape that overlaps at the start has no point of first contact, so fixed values and the
    // reversed direction stand in for it.
    hits[count++] =
        hit.overlapsAtStart ? RayHit{&collider, Vector3::zero, (-way.direction).single(), 0} : rayHit(collider, hit);
    return count < hits.size();
  });
  return static_cast<int>(count);
}

// Follows the same buffer rule as `sweep`: the visitor stops as soon as the last place is filled,
// which keeps `count` within the span.
int overlaps(const ColliderShape& shape, std::int32_t layerMask, std::span<Ref<Collider>> colliders) {
  std::size_t count = 0;
  if (colliders.empty()) return 0;
  BroadPhase::instance().visit(shape.bounds(), [&](const Collider& collider, const ColliderShape& other) {
    if (isInMask(collider, layerMask) && overlap(shape, other)) colliders[count++] = &collider;
    return count < colliders.size();
  });
  return static_cast<int>(count);
}

}  // namespace

// `step` gives both the direction and the length. If `from` equals `to`, the length is 0 and
// nothing is hit.
RayHit Physics::lineCast(const Vector3& from, const Vector3& to, std::int32_t layerMask) {
  const Vector3d step = Vector3d(to) - Vector3d(from);
  return nearestHit(from, Way(step, step.length()), layerMask);
}

RayHit Physics::rayCast(const Vector3& origin, const Vector3& direction, float distance, std::int32_t layerMask) {
  return nearestHit(origin, Way(direction, distance), layerMask);
}

// Skips the broad phase's search and asks only for the shape of this collider, after checking that
// it can be hit at all.
RayHit Physics::rayCast(const Collider& collider, const Vector3& origin, const Vector3& direction, float distance) {
  const Way way(direction, distance);
  ShapeHit hit;
  if (!collider.isHittable() || !way.leads) return {};
  if (!castRay(origin, way.direction, way.distance, BroadPhase::instance().shapeOf(collider), hit)) return {};
  return rayHit(collider, hit);
}

int Physics::rayCastAll(
    const Vector3& origin, const Vector3& direction, float distance, std::int32_t layerMask, std::span<RayHit> hits) {
  const Way way(direction, distance);
  std::size_t count = 0;
  if (!way.leads || hits.empty()) return 0;
  const Bounds start(origin, origin);
  BroadPhase::instance().visit(along(start, way), [&](const Collider& collider, const ColliderShape& shape) {
    ShapeHit hit;
    // Tests against the full distance, unlike `nearestHit`, because farther hits count as well.
    if (isInMask(collider, layerMask) && castRay(origin, way.direction, way.distance, shape, hit))
      hits[count++] = rayHit(collider, hit);
    return count < hits.size();
  });
  return static_cast<int>(count);
}

int Physics::colliderSweep(
    const Collider& moving, const Vector3& direction, float distance, std::int32_t layerMask, std::span<RayHit> hits) {
  return sweep(BroadPhase::instance().shapeOf(moving), direction, distance, layerMask, hits);
}

int Physics::overlapCollider(const Collider& collider, std::int32_t layerMask, std::span<Ref<Collider>> colliders) {
  return overlaps(BroadPhase::instance().shapeOf(collider), layerMask, colliders);
}

int Physics::sphereSweep(const Vector3& center,
    float radius,
    const Vector3& direction,
    float distance,
    std::int32_t layerMask,
    std::span<RayHit> hits) {
  return sweep(ColliderShape::sphere(center, radius), direction, distance, layerMask, hits);
}

int Physics::boxSweep(const Vector3& center,
    const Vector3& halfExtents,
    const Vector3& direction,
    float distance,
    std::int32_t layerMask,
    std::span<RayHit> hits) {
  return sweep(ColliderShape::box(center, halfExtents), direction, distance, layerMask, hits);
}

int Physics::capsuleSweep(const Vector3& end1,
    const Vector3& end2,
    float radius,
    const Vector3& direction,
    float distance,
    std::int32_t layerMask,
    std::span<RayHit> hits) {
  return sweep(ColliderShape::capsule(end1, end2, radius), direction, distance, layerMask, hits);
}

int Physics::overlapSphere(
    const Vector3& center, float radius, std::int32_t layerMask, std::span<Ref<Collider>> colliders) {
  return overlaps(ColliderShape::sphere(center, radius), layerMask, colliders);
}

int Physics::overlapBox(
    const Vector3& center, const Vector3& halfExtents, std::int32_t layerMask, std::span<Ref<Collider>> colliders) {
  return overlaps(ColliderShape::box(center, halfExtents), layerMask, colliders);
}

std::optional<float> Physics::rayPlane(
    const Vector3& origin, const Vector3& direction, const Vector3& planePoint, const Vector3& planeNormal) {
  // The speed at which the ray moves along the normal; its sign tells the side, and 0 means
  // parallel.
  const double approach = Vector3d(direction).dot(planeNormal);
  if (approach == 0) return std::nullopt;
  // Counted in lengths of `direction`, so the result is multiplied by that length at the end. From
  // y = 10 with direction (0, -2, 0) to the plane y = 0, this is -10 / -2 = 5, and the result is 5
  // * 2 = 10. The length of the normal cancels out.
  const double distance = (Vector3d(planePoint) - Vector3d(origin)).dot(planeNormal) / approach;
  // Written as a negation so that a result that is not a number is rejected, too. An origin on the
  // plane gives 0.
  if (!(distance >= 0)) return std::nullopt;
  return static_cast<float>(distance * Vector3d(direction).length());
}

}  // namespace engine
