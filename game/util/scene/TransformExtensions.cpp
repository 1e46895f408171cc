/*
 * Changes single coordinates, walks the tree below a transform, and destroys children or sets
 * their layer. ForEachTransform does the walk with a list of its own instead of recursion, and
 * FindDeep is a callback on top of it.
 */
#include "game/util/scene/TransformExtensions.hpp"

using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace TransformExtensions {

static void setWorld(Transform& t, float Vector3::*axis, float value) {
  Vector3 position = t.position();
  position.*axis = value;
  t.setPosition(position);
}

static void setLocal(Transform& t, float Vector3::*axis, float value) {
  Vector3 position = t.localPosition();
  position.*axis = value;
  t.setLocalPosition(position);
}

void SetX(Ref<Transform> t, float value) { setWorld(*t, &Vector3::x, value); }
void SetY(Ref<Transform> t, float value) { setWorld(*t, &Vector3::y, value); }
void SetZ(Ref<Transform> t, float value) { setWorld(*t, &Vector3::z, value); }
void SetLocalX(Ref<Transform> t, float value) { setLocal(*t, &Vector3::x, value); }
void SetLocalY(Ref<Transform> t, float value) { setLocal(*t, &Vector3::y, value); }
void SetLocalZ(Ref<Transform> t, float value) { setLocal(*t, &Vector3::z, value); }

void ResetTransform(Ref<Transform> t) {
  t->setLocalPosition(Vector3::zero);
  t->setLocalRotation({});
  t->setLocalScale(Vector3::one);
}

std::vector<Ref<Transform>> GetAllChildren(Ref<Transform> t) { return {t->children().begin(), t->children().end()}; }

// The loop ends only because destroyNow takes the child out of its parent at once.
void DestroyAllChildren(Ref<Transform> t) {
  while (t->childCount() > 0) engine::destroyNow(t->children().back()->object());
}

void ForEachTransform(Ref<Transform> t, const DForEachTransform& callback) {
  std::vector<Ref<Transform>> waiting{t};
  for (std::size_t i = 0; i < waiting.size(); ++i) {
    // Refers to the transform and not to the element of the list, so it stays valid when the
    // insertion below moves the elements.
    Transform& next = *waiting[i];
    if (callback(next, static_cast<int>(i))) return;
    // Children join the end of the list, behind the rest of the current level. They are read after
    // the callback, so children that it adds to this transform are visited too.
    waiting.insert(waiting.end(), next.children().begin(), next.children().end());
  }
}

Ref<Transform> FindDeep(Ref<Transform> t, std::string_view name) {
  Ref<Transform> found;
  ForEachTransform(t, [&](Transform& next, int) {
    if (next.name() == name) found = next;
    return static_cast<bool>(found);
  });
  return found;
}

}  // namespace TransformExtensions

namespace SceneObjectExtensions {

void DestroyChildrenAfter(Ref<Transform> t, int index) {
  // The children are not detached, so they still count as children until the end of the frame.
  for (int i = t->childCount() - 1; i >= index; --i) engine::destroy(t->child(i)->object());
}

void SetLayerRecursively(Ref<engine::SceneObject> object, int layer) {
  object->setLayer(layer);
  for (const Transform* child : object->transform().children()) SetLayerRecursively(child->object(), layer);
}

}  // namespace SceneObjectExtensions
