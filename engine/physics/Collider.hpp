#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

namespace engine {

struct ColliderShape;

// A shape that physics queries can hit while it is enabled on an active object. Its layer is that of its object. Every
// change, moves included, counts in the next query.
class Collider : public Behaviour, private TransformListener {
public:
  ~Collider() override;

  // Lets the game tell volumes from obstacles. Queries report both alike.
  bool isTrigger = false;

  // Whether the collider is enabled on an active object of a scene.
  bool isHittable() const { return proxy_ >= 0; }
  // The box along the world's axes that encloses the collider. Also works if it is disabled or in a template.
  Bounds bounds() const;
  // Returns the nearest point of the solid shape, which is `point` itself if it lies inside.
  Vector3 closestPoint(const Vector3& point) const;

  FIELDS(isTrigger)

protected:
  Collider() = default;
  // Called when the values of the shape have changed.
  void reshape();
  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { reshape(); }

private:
  friend class BroadPhase;

  // The shape in the world, with the full scale of the transform.
  virtual ColliderShape worldShape() const = 0;
  void onPlacementChanged() override;

  std::int32_t proxy_ = -1;  // its entry in the broad phase
};

class BoxCollider : public Collider {
public:
  const Vector3& center() const { return center_; }
  void setCenter(const Vector3& center);
  const Vector3& size() const { return size_; }
  void setSize(const Vector3& size);

  FIELDS(center_, size_)

private:
  ColliderShape worldShape() const override;

  Vector3 center_;
  Vector3 size_ = Vector3::one;
};

// Under uneven scale it stays a sphere; the largest scale counts.
class SphereCollider : public Collider {
public:
  const Vector3& center() const { return center_; }
  void setCenter(const Vector3& center);
  float radius() const { return radius_; }
  void setRadius(float radius);

  FIELDS(center_, radius_)

private:
  ColliderShape worldShape() const override;

  Vector3 center_;
  float radius_ = 0.5f;
};

class CapsuleCollider : public Collider {
public:
  const Vector3& center() const { return center_; }
  void setCenter(const Vector3& center);
  float radius() const { return radius_; }
  void setRadius(float radius);
  // Includes both round ends. With less than twice the radius, the capsule is a sphere.
  float height() const { return height_; }
  void setHeight(float height);
  // The axis along which the capsule lies: 0 for x, 1 for y, 2 for z.
  int axis() const { return axis_; }
  void setAxis(int axis);

  FIELDS(center_, radius_, height_, axis_)

private:
  ColliderShape worldShape() const override;

  Vector3 center_;
  float radius_ = 0.5f;
  float height_ = 1;
  std::int32_t axis_ = 1;
};

}  // namespace engine
