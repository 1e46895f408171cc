#pragma once

#include "engine/base/Math.hpp"
#include "engine/physics/Collider.hpp"

#include <cstdint>
#include <limits>
#include <optional>
#include <span>

namespace engine {

struct RayHit {
  Ref<Collider> collider;
  Vector3 point;
  // Points outwards. On a box it is always the normal of one of the six faces; on an edge that of the nearer face,
  // unless the movement leads away from it.
  Vector3 normal;
  float distance = 0;

  // False if nothing was hit.
  explicit operator bool() const { return collider.slot().index != 0; }
};

// Queries for the colliders that are enabled on active objects, triggers included, and whose layer is in `layerMask`.
// Directions can have any length; a zero direction or distance hits nothing. Results that do not fit into the given
// buffer are left out. No query allocates memory.
class Physics {
public:
  static constexpr std::int32_t everyLayer = -1;
  static constexpr float unlimited = std::numeric_limits<float>::infinity();

  // Returns the nearest hit. Rays and lines do not hit a collider that contains their start.
  static RayHit lineCast(const Vector3& from, const Vector3& to, std::int32_t layerMask = everyLayer);
  static RayHit rayCast(
      const Vector3& origin, const Vector3& direction, float distance = unlimited, std::int32_t layerMask = everyLayer);
  // Tests only `collider`, whatever its layer.
  static RayHit rayCast(
      const Collider& collider, const Vector3& origin, const Vector3& direction, float distance = unlimited);
  // Returns the number of colliders that were hit. The hits are in no particular order.
  static int rayCastAll(
      const Vector3& origin, const Vector3& direction, float distance, std::int32_t layerMask, std::span<RayHit> hits);

  // Finds what a moving shape touches on its way, each collider once, and returns their number. The hits are in no
  // particular order. A collider that the shape overlaps at the start is reported with distance 0, point (0, 0, 0) and
  // the reversed direction as normal. Shapes that only touch do not overlap, and sliding along a face hits nothing.
  static int sphereSweep(const Vector3& center,
      float radius,
      const Vector3& direction,
      float distance,
      std::int32_t layerMask,
      std::span<RayHit> hits);
  // The box is parallel to the world's axes.
  static int boxSweep(const Vector3& center,
      const Vector3& halfExtents,
      const Vector3& direction,
      float distance,
      std::int32_t layerMask,
      std::span<RayHit> hits);
  // `end1` and `end2` are the centres of the two round ends.
  static int capsuleSweep(const Vector3& end1,
      const Vector3& end2,
      float radius,
      const Vector3& direction,
      float distance,
      std::int32_t layerMask,
      std::span<RayHit> hits);

  // The same with the shape of `moving`. Its own layer should not be in `layerMask`, or it hits itself.
  static int colliderSweep(
      const Collider& moving, const Vector3& direction, float distance, std::int32_t layerMask, std::span<RayHit> hits);

  // Returns the number of colliders that overlap the shape. They are in no particular order.
  static int overlapSphere(
      const Vector3& center, float radius, std::int32_t layerMask, std::span<Ref<Collider>> colliders);
  static int overlapBox(
      const Vector3& center, const Vector3& halfExtents, std::int32_t layerMask, std::span<Ref<Collider>> colliders);

  static int overlapCollider(const Collider& collider, std::int32_t layerMask, std::span<Ref<Collider>> colliders);

  // Returns the distance along the ray to a plane, which counts from both sides. Returns nullopt if the ray is parallel
  // to the plane or leads away from it.
  static std::optional<float> rayPlane(
      const Vector3& origin, const Vector3& direction, const Vector3& planePoint, const Vector3& planeNormal);
};

}  // namespace engine
