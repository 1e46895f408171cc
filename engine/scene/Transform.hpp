#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Component.hpp"

#include <vector>

namespace engine {

// A world position and rotation.
struct Placement {
  Vector3 position;
  Quaternion rotation;
};

// Told when a transform's world placement may have changed: once, until the placement is read again.
class TransformListener {
public:
  virtual void onPlacementChanged() = 0;

protected:
  ~TransformListener() = default;
};

// Where an object stands, and its place in the tree. A write counts at once for every later read and physics query.
class Transform : public Component {
public:
  Vector3 position() const;
  void setPosition(const Vector3& position);
  Quaternion rotation() const;
  void setRotation(const Quaternion& rotation);
  Vector3 eulerAngles() const { return rotation().toEuler(); }
  void setEulerAngles(const Vector3& degrees) { setRotation(Quaternion::euler(degrees)); }

  const Vector3& localPosition() const {
    if (positionFollows_) [[unlikely]]
      localPosition_ = followedPosition();
    return localPosition_;
  }
  void setLocalPosition(const Vector3& position);
  const Quaternion& localRotation() const { return localRotation_; }
  void setLocalRotation(const Quaternion& rotation);
  Vector3 localEulerAngles() const { return localRotation_.toEuler(); }
  void setLocalEulerAngles(const Vector3& degrees) { setLocalRotation(Quaternion::euler(degrees)); }
  const Vector3& localScale() const { return localScale_; }
  void setLocalScale(const Vector3& scale);
  // What the whole chain makes of it; exact without shear.
  Vector3 worldScale() const;

  Vector3 forward() const { return rotation() * Vector3::forward; }
  Vector3 right() const { return rotation() * Vector3::right; }
  Vector3 up() const { return rotation() * Vector3::up; }
  // Turns by degrees about the own axes.
  void rotate(const Vector3& degrees);
  void lookAt(const Vector3& target, const Vector3& up = Vector3::up);

  const Matrix4& localToWorld() const;
  Matrix4 worldToLocal() const { return localToWorld().inverse(); }
  // Points take position, rotation and scale; vectors rotation and scale; directions rotation only.
  Vector3 transformPoint(const Vector3& local) const { return localToWorld().point(local); }
  Vector3 inverseTransformPoint(const Vector3& world) const { return worldToLocal().point(world); }
  Vector3 transformVector(const Vector3& local) const { return localToWorld().direction(local); }
  Vector3 inverseTransformVector(const Vector3& world) const { return worldToLocal().direction(world); }
  Vector3 transformDirection(const Vector3& local) const { return rotation() * local; }
  Vector3 inverseTransformDirection(const Vector3& world) const { return rotation().inverse() * world; }

  Ref<Transform> parent() const { return parent_; }
  // Becomes the last child; keepWorld keeps position, rotation and scale in the world, otherwise the local ones stay.
  void setParent(Ref<Transform> parent, bool keepWorld = true);
  Transform& root();
  int childCount() const { return static_cast<int>(children_.size()); }
  // None when out of range.
  Ref<Transform> child(int index) const;
  const std::vector<Transform*>& children() const { return children_; }
  bool isChildOf(const Transform& other) const;
  int siblingIndex() const;
  void setSiblingIndex(int index);
  void setAsFirstSibling() { setSiblingIndex(0); }
  void setAsLastSibling() { setSiblingIndex(INT32_MAX); }
  // A child by name, or by names joined with "/"; none when there is none.
  Ref<Transform> find(std::string_view path) const;

  // For engine components that mirror placements (colliders): one listener list for each transform.
  void addListener(TransformListener& listener);
  void removeListener(TransformListener& listener);

  void onFieldsWritten() override { invalidate(); }

  FIELDS(localPosition_, localRotation_, localScale_)

protected:
  // The placement changed by other means than the setters (a rectangle's layout).
  void invalidate() const;

  // For a transform whose local position follows from something else, as a rectangle's does from its anchors: asked
  // before each read, and told of each write. Only called with `positionFollows_`, which its constructor sets.
  virtual Vector3 followedPosition() const { return localPosition_; }
  virtual void onLocalPositionSet(const Vector3&) {}
  bool positionFollows_ = false;
  // Here or below a child came, went or changed its place among the others.
  virtual void onChildrenChanged() {
    if (parent_) parent_->onChildrenChanged();
  }

private:
  friend class SceneObject;
  friend class ObjectMaker;

  void updateWorld() const;

  mutable Vector3 localPosition_;
  Quaternion localRotation_;
  Vector3 localScale_ = Vector3::one;
  Transform* parent_ = nullptr;
  std::vector<Transform*> children_;
  std::vector<TransformListener*> listeners_;
  mutable Matrix4 localToWorld_;
  mutable Quaternion worldRotation_;
  mutable std::uint8_t mirrored_ = 0;  // the axes that the scales of the whole chain turn over
  mutable bool dirty_ = true;
};

}  // namespace engine
