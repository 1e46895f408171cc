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

// Called when the world placement of a transform may have changed. After one call, the next comes only when the
// placement has been read again.
class TransformListener {
public:
  virtual void onPlacementChanged() = 0;

protected:
  ~TransformListener() = default;
};

// The placement of an object, and its place in the tree. A change counts at once for every later read and physics
// query.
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
  // The scale in the world that results from all parents. Exact if there is no shear.
  Vector3 worldScale() const;

  Vector3 forward() const { return rotation() * Vector3::forward; }
  Vector3 right() const { return rotation() * Vector3::right; }
  Vector3 up() const { return rotation() * Vector3::up; }
  // Turns by `degrees` about the object's own axes.
  void rotate(const Vector3& degrees);
  void lookAt(const Vector3& target, const Vector3& up = Vector3::up);

  const Matrix4& localToWorld() const;
  Matrix4 worldToLocal() const { return localToWorld().inverse(); }
  // The functions for points apply position, rotation and scale, those for vectors rotation and scale.
  Vector3 transformPoint(const Vector3& local) const { return localToWorld().point(local); }
  Vector3 inverseTransformPoint(const Vector3& world) const { return worldToLocal().point(world); }
  Vector3 transformVector(const Vector3& local) const { return localToWorld().direction(local); }
  Vector3 inverseTransformVector(const Vector3& world) const { return worldToLocal().direction(world); }

  Ref<Transform> parent() const { return parent_; }
  // Makes this object the last child of `parent`, or a root if `parent` is null. With `keepWorld` the position,
  // rotation and scale in the world stay the same, otherwise the local ones.
  void setParent(Ref<Transform> parent, bool keepWorld = true);
  Transform& root();
  int childCount() const { return static_cast<int>(children_.size()); }
  // Returns null if `index` is out of range.
  Ref<Transform> child(int index) const;
  const std::vector<Transform*>& children() const { return children_; }
  bool isChildOf(const Transform& other) const;
  int siblingIndex() const;
  void setSiblingIndex(int index);
  void setAsFirstSibling() { setSiblingIndex(0); }
  void setAsLastSibling() { setSiblingIndex(INT32_MAX); }
  // Finds a child by its name, or an object further down by names joined with "/". Returns null if there is none.
  Ref<Transform> find(std::string_view path) const;

  // For engine components that depend on the placement, such as colliders.
  void addListener(TransformListener& listener);
  void removeListener(TransformListener& listener);

  void onFieldsWritten() override { invalidate(); }

  FIELDS(localPosition_, localRotation_, localScale_)

protected:
  // Marks the world placement as out of date, after a change that did not go through the setters, such as a new layout.
  void invalidate() const;

  // For a transform whose local position depends on other values, as that of a RectTransform depends on its anchors.
  // `followedPosition` is called for each read of the local position, and `onLocalPositionSet` after each write, but
  // only if the constructor of the derived class has set `positionFollows_`.
  virtual Vector3 followedPosition() const { return localPosition_; }
  virtual void onLocalPositionSet(const Vector3&) {}
  bool positionFollows_ = false;
  // Called when children were added, removed or reordered, directly below this object or further down.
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
  mutable std::uint8_t mirrored_ = 0;  // one bit for each axis that the scales up to the root mirror
  mutable bool dirty_ = true;
};

}  // namespace engine
