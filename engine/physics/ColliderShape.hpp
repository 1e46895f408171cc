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

// Every shape is a box whose edges are rounded by `radius`. A box has radius 0. The box inside a capsule is a line
// along the first axis, that inside a sphere a point.
struct ColliderShape {
  Vector3d center;
  Vector3d axes[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};  // perpendicular, of length 1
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
  // Returns the nearest point of the solid shape, which is `point` itself if it lies inside.
  Vector3d closestPoint(const Vector3d& point) const;
};

struct ShapeHit {
  Vector3d point;
  Vector3d normal;
  double distance = 0;
  bool overlapsAtStart = false;
};

// `direction` must have length 1. Returns false if the ray meets nothing within `distance`, or if the shape contains
// its origin.
bool castRay(
    const Vector3d& origin, const Vector3d& direction, double distance, const ColliderShape& target, ShapeHit& hit);
// Moves a shape until it touches the target. Returns false if it does not. Shapes that only touch do not overlap. A
// shape that touches at the start hits if it moves into the target, but not if it slides along.
bool sweepShape(const ColliderShape& moving,
    const Vector3d& direction,
    double distance,
    const ColliderShape& target,
    ShapeHit& hit);
bool overlap(const ColliderShape& a, const ColliderShape& b);

}  // namespace engine
