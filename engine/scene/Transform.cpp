/*
 * Computes world placements on demand and edits the tree of transforms. Setters store local values
 * and call `invalidate`, which marks the branch as out of date and tells the listeners; the next
 * read runs `updateWorld`, which brings the parents up to date first. Setters for world values
 * convert to local ones through the parent. `setParent` uses both directions to keep an object in
 * place while its parent changes.
 */
#include "engine/scene/Transform.hpp"

#include "engine/base/Log.hpp"
#include "engine/scene/ObjectMaker.hpp"

#include <algorithm>

namespace engine {

namespace {

// One bit for each axis whose scale is negative.
std::uint8_t mirroredAxes(const Vector3& scale) {
  // A scale of (-1, 1, -2) gives 1 | 4 = 5. A scale of 0 does not count as mirrored.
  return static_cast<std::uint8_t>((scale.x < 0) | (scale.y < 0) << 1 | (scale.z < 0) << 2);
}

// Converts a rotation to a space that is mirrored along `axes`, or back.
Quaternion mirrored(const Quaternion& turn, std::uint8_t axes) {
  if (axes == 0) return turn;
  const float x = axes & 1 ? -1 : 1, y = axes & 2 ? -1 : 1, z = axes & 4 ? -1 : 1;
  // A mirrored axis reverses the turns about the other two axes. With `axes` 1, x stays and y and
  // z change sign. Doing it twice restores the rotation, so one function serves both directions.
  return {turn.x * y * z, turn.y * x * z, turn.z * x * y, turn.w};
}

}  // namespace

// --- Placement ---

// Marks this transform and all below it as out of date. If this one already is, so are all below it.
void Transform::invalidate() const {
  // This holds because `updateWorld` cleans the parent before the child, so nothing below a
  // transform that is out of date can be up to date.
  if (dirty_) return;
  // Set before the listeners run, so that one that reads the placement gets the new one.
  dirty_ = true;
  for (std::size_t i = 0; i < listeners_.size(); ++i) listeners_[i]->onPlacementChanged();
  for (const Transform* child : children_) child->invalidate();
}

void Transform::updateWorld() const {
  localToWorld_ = Matrix4::placement(localPosition(), localRotation_, localScale_);
  worldRotation_ = localRotation_;
  mirrored_ = mirroredAxes(localScale_);
  if (parent_) {
    // `localToWorld()` updates the parent if needed. The next lines read its `worldRotation_` and
    // `mirrored_` directly and so must come after it.
    localToWorld_ = parent_->localToWorld() * localToWorld_;
    worldRotation_ = (parent_->worldRotation_ * mirrored(localRotation_, parent_->mirrored_)).normalized();
    // Two mirrorings along the same axis cancel out: 1 ^ 1 = 0.
    mirrored_ ^= parent_->mirrored_;
  }
  dirty_ = false;
}

const Matrix4& Transform::localToWorld() const {
  if (dirty_) updateWorld();
  return localToWorld_;
}

Vector3 Transform::position() const { return localToWorld().translation(); }

Quaternion Transform::rotation() const {
  if (dirty_) updateWorld();
  return worldRotation_;
}

void Transform::setPosition(const Vector3& position) {
  setLocalPosition(parent_ ? parent_->inverseTransformPoint(position) : position);
}

void Transform::setRotation(const Quaternion& rotation) {
  if (!parent_) return setLocalRotation(rotation);
  // Solves the product in `updateWorld` for the local rotation. `rotation()` also brings the
  // parent's `mirrored_` up to date for the next line.
  const Quaternion below = parent_->rotation().inverse() * rotation;
  setLocalRotation(mirrored(below, parent_->mirrored_));
}

void Transform::setLocalPosition(const Vector3& position) {
  localPosition_ = position;
  // The derived class must take over the new position before `invalidate` lets listeners read it.
  if (positionFollows_) onLocalPositionSet(position);
  invalidate();
}

void Transform::setLocalRotation(const Quaternion& rotation) {
  localRotation_ = rotation.normalized();
  invalidate();
}

void Transform::setLocalScale(const Vector3& scale) {
  localScale_ = scale;
  invalidate();
}

Vector3 Transform::worldScale() const {
  // Must come before the use of `worldRotation_`, which it updates. Turning the transformed axes
  // back leaves the scale with its sign: an unparented transform with scale (2, -3, 1) gives these
  // numbers again.
  const Matrix4& matrix = localToWorld();
  const Quaternion back = worldRotation_.inverse();
  return {(back * matrix.direction(Vector3::right)).x,
      (back * matrix.direction(Vector3::up)).y,
      (back * matrix.direction(Vector3::forward)).z};
}

void Transform::rotate(const Vector3& degrees) { setLocalRotation(localRotation_ * Quaternion::euler(degrees)); }

void Transform::lookAt(const Vector3& target, const Vector3& up) {
  // A target at this very position gives no direction, and the rotation stays as it is.
  if (const Vector3 way = target - position(); way.normalized() != Vector3()) setRotation(Quaternion::look(way, up));
}

void Transform::addListener(TransformListener& listener) { listeners_.push_back(&listener); }
void Transform::removeListener(TransformListener& listener) { std::erase(listeners_, &listener); }

// --- The tree ---

void Transform::setParent(Ref<Transform> parent, bool keepWorld) {
  if (object().dying_) return;  // it is being destroyed with its tree
  Transform* const to = parent.get();
  if (to && (to == this || to->isChildOf(*this)))
    return logError("\"" + object().name() + "\" cannot become a child of itself");
  // A new parent must be on the same side, template or scene. Without one, a part of a template
  // cannot become a root, since it would leave its template.
  if (to ? to->object().isTemplate_ != object().isTemplate_ : parent_ && object().isTemplate_)
    return logError("\"" + object().name() + "\" cannot move between a template and the scene");

  // Read before `detach`, while the old parent still counts.
  const Vector3 worldPosition = keepWorld ? position() : Vector3();
  const Quaternion worldRotation = keepWorld ? rotation() : Quaternion();
  const Vector3 scale = keepWorld ? worldScale() : Vector3();

  // Also read before `detach`, after which the old root is out of reach. A part of a kept tree
  // stays kept when it becomes a root; below a parent the object's own flag is cleared.
  const bool kept = !to && root().object().kept_;
  ObjectMaker::detach(*this);
  object().kept_ = kept;
  ObjectMaker::attach(*this, to);

  if (keepWorld) {
    setPosition(worldPosition);
    setRotation(worldRotation);
    // With a local scale of 1, `worldScale` shows what the new parents contribute. If 6 is wanted
    // and they give 2, the local scale becomes 3. Where they give 0, the wanted value is used
    // undivided.
    setLocalScale(Vector3::one);
    const Vector3 whole = worldScale();
    const auto divide = [](float wanted, float given) { return given == 0 ? wanted : wanted / given; };
    setLocalScale({divide(scale.x, whole.x), divide(scale.y, whole.y), divide(scale.z, whole.z)});
  }
  ObjectMaker::updateActive(object());
}

Transform& Transform::root() {
  Transform* top = this;
  while (top->parent_) top = top->parent_;
  return *top;
}

Ref<Transform> Transform::child(int index) const {
  return index >= 0 && index < childCount() ? children_[index] : nullptr;
}

bool Transform::isChildOf(const Transform& other) const {
  for (const Transform* above = parent_; above; above = above->parent_)
    if (above == &other) return true;
  return false;
}

int Transform::siblingIndex() const {
  const auto* list = ObjectMaker::siblings(*this);
  return list ? static_cast<int>(std::find(list->begin(), list->end(), this) - list->begin()) : 0;
}

void Transform::setSiblingIndex(int index) {
  auto* list = ObjectMaker::siblings(*this);
  if (!list) return;
  const auto from = list->begin() + siblingIndex();
  // Clamping lets INT32_MAX mean the last place. Moving index 0 to 2 in A B C D gives B C A D; the
  // others keep their order.
  const auto to = list->begin() + std::clamp(index, 0, static_cast<int>(list->size()) - 1);
  if (from < to)
    std::rotate(from, from + 1, to + 1);
  else
    std::rotate(to, from, from + 1);
  if (parent_) parent_->onChildrenChanged();
}

Ref<Transform> Transform::find(std::string_view path) const {
  const auto slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (Transform* child : children_) {
    if (child->object().name() != name) continue;
    if (slash == std::string_view::npos) return child;
    // If the rest of the path is not found here, the loop goes on, because a later child may have
    // the same name.
    if (const auto found = child->find(path.substr(slash + 1))) return found;
  }
  return {};
}

}  // namespace engine
