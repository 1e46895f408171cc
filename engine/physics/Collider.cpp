/*
 * Turns the local fields of colliders and their transforms into world shapes, and tells the broad
 * phase when a shape is out of date. Enabling a collider registers it there and listens to its
 * transform; from then on moves, setters and written fields all end in reshape, which only marks
 * the collider. The broad phase calls worldShape later, so several changes between two queries
 * cost one rebuild.
 */
#include "engine/physics/Collider.hpp"

#include "engine/base/Registration.hpp"
#include "engine/physics/BroadPhase.hpp"
#include "engine/physics/ColliderShape.hpp"

#include <algorithm>

namespace engine {

COMPONENT(Collider, Behaviour);
COMPONENT(BoxCollider, Collider);
COMPONENT(SphereCollider, Collider);
COMPONENT(CapsuleCollider, Collider);

namespace {

// The axes of a transform in the world: their directions and their scales.
struct WorldFrame {
  explicit WorldFrame(const Transform& transform) : matrix(transform.localToWorld()) {
    for (int i = 0; i < 3; ++i) {
      const float* column = matrix.m + i * 4;
      Vector3d axis(column[0], column[1], column[2]);
      scale[i] = axis.length();
      // A column of length 0 has no direction, and straightened would divide by that length. The
      // rotation still supplies one.
      if (scale[i] < 1e-12) {
        Vector3 unit;
        (i == 0 ? unit.x : i == 1 ? unit.y : unit.z) = 1;
        axis = transform.rotation() * unit;
      }
      // Below a rotated parent with uneven scale the axes are not perpendicular. A box keeps its right angles.
      for (int j = 0; j < i; ++j) axis = axis - axes[j] * axes[j].dot(axis);
      axes[i] = straightened(axis);
    }
  }

  // Uses the raw columns, not the straightened axes, so the centre lands exactly where the
  // transform puts it, skew included.
  Vector3d point(const Vector3& local) const {
    Vector3d result(matrix.translation());
    for (int i = 0; i < 3; ++i) {
      const float* column = matrix.m + i * 4;
      result = result + Vector3d(column[0], column[1], column[2]) * Vector3d(local)[i];
    }
    return result;
  }

  // Returns `axis` with length 1. Rotations by 90 degrees in single precision leave tiny values on the other axes,
  // which would show in normals; they are set to 0.
  static Vector3d straightened(Vector3d axis) {
    axis = axis * (1 / axis.length());
    for (int i = 0; i < 3; ++i)
      if (std::abs(axis[i]) < 1e-6) axis[i] = 0;
    // Setting small parts to 0 has changed the length slightly, so it is made 1 again.
    return axis * (1 / axis.length());
  }

  const Matrix4& matrix;
  Vector3d axes[3];
  double scale[3] = {};
};

}  // namespace

// The derived part, and with it worldShape, is already gone here. Removal does not need the shape,
// and it clears the proxy's pointer so that a queued move is skipped.
Collider::~Collider() {
  if (proxy_ >= 0) BroadPhase::instance().remove(*this);
}

void Collider::onEnable() {
  BroadPhase::instance().add(*this);
  transform().addListener(*this);
}

void Collider::onDisable() {
  if (proxy_ < 0) return;
  transform().removeListener(*this);
  BroadPhase::instance().remove(*this);
}

void Collider::onPlacementChanged() { reshape(); }

void Collider::reshape() {
  if (proxy_ >= 0) BroadPhase::instance().markMoved(*this);
}

Bounds Collider::bounds() const { return BroadPhase::instance().shapeOf(*this).bounds(); }

Vector3 Collider::closestPoint(const Vector3& point) const { return worldShape().closestPoint(point).single(); }

void BoxCollider::setCenter(const Vector3& center) {
  center_ = center;
  reshape();
}

void BoxCollider::setSize(const Vector3& size) {
  size_ = size;
  reshape();
}

ColliderShape BoxCollider::worldShape() const {
  const WorldFrame frame(transform());
  ColliderShape shape = ColliderShape::box(frame.point(center_), {});
  for (int i = 0; i < 3; ++i) {
    shape.axes[i] = frame.axes[i];
    // A size of 2 under a scale of 3 gives a half length of 3. A negative size counts like a
    // positive one.
    shape.half[i] = std::abs(Vector3d(size_)[i]) * frame.scale[i] * 0.5;
  }
  return shape;
}

void SphereCollider::setCenter(const Vector3& center) {
  center_ = center;
  reshape();
}

void SphereCollider::setRadius(float radius) {
  radius_ = radius;
  reshape();
}

ColliderShape SphereCollider::worldShape() const {
  const WorldFrame frame(transform());
  return ColliderShape::sphere(
      frame.point(center_), std::abs(radius_) * std::max({frame.scale[0], frame.scale[1], frame.scale[2]}));
}

void CapsuleCollider::setCenter(const Vector3& center) {
  center_ = center;
  reshape();
}

void CapsuleCollider::setRadius(float radius) {
  radius_ = radius;
  reshape();
}

void CapsuleCollider::setHeight(float height) {
  height_ = height;
  reshape();
}

void CapsuleCollider::setAxis(int axis) {
  axis_ = std::clamp(axis, 0, 2);
  reshape();
}

ColliderShape CapsuleCollider::worldShape() const {
  const WorldFrame frame(transform());
  // Clamped again because axis_ is also among the FIELDS, which do not pass through setAxis. For
  // axis 1 the sides are 2 and 0.
  const int along = std::clamp(axis_, 0, 2), side1 = (along + 1) % 3, side2 = (along + 2) % 3;
  ColliderShape shape =
      ColliderShape::sphere(frame.point(center_), std::abs(radius_) * std::max(frame.scale[side1], frame.scale[side2]));
  shape.axes[0] = frame.axes[along];
  shape.axes[1] = frame.axes[side1];
  shape.axes[2] = frame.axes[side2];
  // Half the length of the middle line, without the round ends. Unscaled, height 3 and radius 0.5
  // give 1.5 - 0.5 = 1; the default height of 1 gives 0, a sphere.
  shape.half.x = std::max(0.0, std::abs(height_) * frame.scale[along] * 0.5 - shape.radius);
  return shape;
}

}  // namespace engine
