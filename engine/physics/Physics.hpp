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
  // Outward; on a box always one of its six unit axes, on an edge that of the nearer face that the movement does not
  // leave.
  Vector3 normal;
  float distance = 0;

  // False for "nothing hit".
  explicit operator bool() const { return collider.slot().index != 0; }
};

// Questions about the colliders that are enabled on active objects, triggers included, whose layer's bit is in the
// mask. Directions need no unit length; a zero direction or length hits nothing. Buffers are never overrun: what does
// not fit is left out. Nothing here allocates.
class Physics {
public:
  static constexpr std::int32_t everyLayer = -1;
  static constexpr float unlimited = std::numeric_limits<float>::infinity();

  // The nearest hit. Rays and lines do not see a collider that contains their start.
  static RayHit lineCast(const Vector3& from, const Vector3& to, std::int32_t layerMask = everyLayer);
  static RayHit rayCast(
      const Vector3& origin, const Vector3& direction, float distance = unlimited, std::int32_t layerMask = everyLayer);
  // One collider alone, whatever its layer.
  static RayHit rayCast(
      const Collider& collider, const Vector3& origin, const Vector3& direction, float distance = unlimited);
  // How many colliders were hit, in no order.
  static int rayCastAll(
      const Vector3& origin, const Vector3& direction, float distance, std::int32_t layerMask, std::span<RayHit> hits);

  // What a moving shape touches on its way, each collider once, in no order. A collider that it overlaps at the start
  // is reported with distance 0, point (0, 0, 0) and the reversed direction as normal. Only touching is no overlap, and
  // sliding along a face hits nothing.
  static int sphereSweep(const Vector3& center,
      float radius,
      const Vector3& direction,
      float distance,
      std::int32_t layerMask,
      std::span<RayHit> hits);
  // The box stands along the world's axes.
  static int boxSweep(const Vector3& center,
      const Vector3& halfExtents,
      const Vector3& direction,
      float distance,
      std::int32_t layerMask,
      std::span<RayHit> hits);
  // Between the centres of its two round ends.
  static int capsuleSweep(const Vector3& end1,
      const Vector3& end2,
      float radius,
      const Vector3& direction,
      float distance,
      std::int32_t layerMask,
      std::span<RayHit> hits);

  // How many colliders share space with the shape, in no order.
  static int overlapSphere(
      const Vector3& center, float radius, std::int32_t layerMask, std::span<Ref<Collider>> colliders);
  static int overlapBox(
      const Vector3& center, const Vector3& halfExtents, std::int32_t layerMask, std::span<Ref<Collider>> colliders);
  static int overlapCapsule(const Vector3& end1,
      const Vector3& end2,
      float radius,
      std::int32_t layerMask,
      std::span<Ref<Collider>> colliders);

  // How far along the ray the plane is met, from either side; none when it runs beside or away from it.
  static std::optional<float> rayPlane(
      const Vector3& origin, const Vector3& direction, const Vector3& planePoint, const Vector3& planeNormal);
};

}  // namespace engine
