#pragma once

#include "engine/base/Math.hpp"

#include <cmath>

namespace engine {

// Shapes are measured in double precision: a track is kilometres long, and normals and touching faces must come out
// exact.
struct Vector3d {
  double x = 0, y = 0, z = 0;

  constexpr Vector3d() = default;
  constexpr Vector3d(double x_, double y_, double z_) : x(x_), y(y_), z(z_) {}
  constexpr Vector3d(const Vector3& v) : x(v.x), y(v.y), z(v.z) {}
  // Adding 0 turns -0 into 0.
  constexpr Vector3 single() const {
    return {static_cast<float>(x + 0.0), static_cast<float>(y + 0.0), static_cast<float>(z + 0.0)};
  }

  constexpr double& operator[](int i) { return i == 0 ? x : i == 1 ? y : z; }
  constexpr double operator[](int i) const { return i == 0 ? x : i == 1 ? y : z; }
  constexpr Vector3d operator+(const Vector3d& o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vector3d operator-(const Vector3d& o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vector3d operator-() const { return {-x, -y, -z}; }
  constexpr Vector3d operator*(double s) const { return {x * s, y * s, z * s}; }
  constexpr double dot(const Vector3d& o) const { return x * o.x + y * o.y + z * o.z; }
  constexpr Vector3d cross(const Vector3d& o) const {
    return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x};
  }
  double length() const { return std::sqrt(dot(*this)); }
};

// Every shape is a box with its edges rounded by a radius: a box has none, a capsule's box is only a line along its
// first axis, a sphere's a point.
struct ColliderShape {
  Vector3d center;
  Vector3d axes[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};  // at right angles, length 1
  Vector3d half;
  double radius = 0;
  bool isBox = false;

  static ColliderShape sphere(const Vector3d& center, double radius);
  static ColliderShape box(const Vector3d& center, const Vector3d& half);
  static ColliderShape capsule(const Vector3d& end1, const Vector3d& end2, double radius);

  Vector3d toLocal(const Vector3d& direction) const {
    return {axes[0].dot(direction), axes[1].dot(direction), axes[2].dot(direction)};
  }
  Vector3d toWorld(const Vector3d& local) const { return axes[0] * local.x + axes[1] * local.y + axes[2] * local.z; }

  Bounds bounds() const;
  // The nearest point of the solid shape.
  Vector3d closestPoint(const Vector3d& point) const;
};

struct ShapeHit {
  Vector3d point;
  Vector3d normal;
  double distance = 0;
  bool overlapsAtStart = false;
};

// `direction` has length 1. False when nothing is met within `distance`, and when the shape contains the origin.
bool castRay(
    const Vector3d& origin, const Vector3d& direction, double distance, const ColliderShape& target, ShapeHit& hit);
// Moves a shape until it touches the target. Shapes that only touch do not overlap; one that starts touching hits when
// it moves inwards, not when it slides along.
bool sweepShape(const ColliderShape& moving,
    const Vector3d& direction,
    double distance,
    const ColliderShape& target,
    ShapeHit& hit);
bool overlap(const ColliderShape& a, const ColliderShape& b);

}  // namespace engine
