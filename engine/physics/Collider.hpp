#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

namespace engine {

struct ColliderShape;

// A shape that physics queries hit while it is enabled and its object active. Its layer is its object's. Whatever
// changes it, a move included, counts in the next query.
class Collider : public Behaviour, private TransformListener {
public:
  ~Collider() override;

  // For the game to tell volumes from obstacles: queries report both alike.
  bool isTrigger = false;

  // Enabled on an active object of a scene.
  bool isHittable() const { return proxy_ >= 0; }
  // The box in the world that encloses it, also for a disabled one or one in a template.
  Bounds bounds() const;
  // The point of the solid shape that is nearest to `point`: the point itself when it lies inside.
  Vector3 closestPoint(const Vector3& point) const;

  FIELDS(isTrigger)

protected:
  Collider() = default;
  // The shape's own values changed.
  void reshape();
  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { reshape(); }

private:
  friend class BroadPhase;

  // The shape as it stands in the world, under the transform's full scale.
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

// A sphere stays one under uneven scale: its largest axis counts.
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
  // With both round ends; one lower than two radii is a sphere.
  float height() const { return height_; }
  void setHeight(float height);
  // Along x, y or z: 0, 1 or 2.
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
