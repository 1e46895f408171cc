#pragma once

#include "engine/scene/Component.hpp"
#include "engine/scene/Ref.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Transform;
struct Placement;

// An object in a scene or template: a name, a place in the tree, and the components that give it its function. The
// scene owns it; refer to it with Ref<SceneObject>.
class SceneObject final : public Object {
public:
  // Creates an object as a root of the active scene, or as the last child of `parent`. It is active and "Untagged", in
  // layer 0 and at the place of its parent. Below a RectTransform it has a RectTransform, too.
  static Ref<SceneObject> create(std::string_view name, Ref<Transform> parent = {});

  const std::string& name() const { return name_; }
  void setName(std::string_view name);
  const std::string& tag() const { return tag_; }
  void setTag(std::string_view tag);
  int layer() const { return layer_; }
  void setLayer(int layer);

  Transform& transform() const { return *transform_; }

  bool activeSelf() const { return activeSelf_; }
  bool activeInHierarchy() const { return activeInHierarchy_; }
  // Before it returns, it runs the `onCreate`, `onEnable` and `onDisable` callbacks that follow from the change.
  void setActive(bool active);
  // Whether the object belongs to a template. It is then in no scene, gets no callbacks, and is neither drawn nor hit.
  bool isTemplate() const { return isTemplate_; }

  // On an active object, `onCreate` has run when the call returns.
  template <class T> Ref<T> addComponent() { return Ref<T>(static_cast<T*>(addComponent(engine::classInfo<T>()))); }
  Component* addComponent(const ClassInfo& type);

  // Returns the first component of T or of a class that derives from it, enabled or not, or null.
  template <class T> Ref<T> getComponent() const {
    return Ref<T>(static_cast<T*>(findComponent(engine::classInfo<T>())));
  }
  // Looks at the object itself first, then at everything below it, depth first. Without `includeInactive`, inactive
  // children are skipped with all below them; the object itself may be inactive.
  template <class T> Ref<T> getComponentInChildren(bool includeInactive = false) const {
    return Ref<T>(static_cast<T*>(findInChildren(engine::classInfo<T>(), includeInactive)));
  }
  template <class T> std::vector<Ref<T>> getComponentsInChildren(bool includeInactive = false) const {
    return refsTo<T>(allInChildren(engine::classInfo<T>(), includeInactive));
  }
  // Looks at the object itself first, then at up to `maxDepth` parents, the nearest first; at all parents if it is
  // below 0.
  template <class T> Ref<T> getComponentInParents(int maxDepth = -1) const {
    return Ref<T>(static_cast<T*>(findInParents(engine::classInfo<T>(), maxDepth)));
  }
  template <class T> std::vector<Ref<T>> getComponents() const {
    std::vector<Ref<T>> found;
    for (Component* component : components_)
      if (component->isA<T>()) found.push_back(static_cast<T*>(component));
    return found;
  }
  // In the order in which they were added; the transform is the first.
  const std::vector<Component*>& components() const { return components_; }

  // The same look-ups for a class that is known only at run time.
  Component* findComponent(const ClassInfo& type) const;
  Component* findInChildren(const ClassInfo& type, bool includeInactive) const;
  Component* findInParents(const ClassInfo& type, int maxDepth) const;
  std::vector<Component*> allInChildren(const ClassInfo& type, bool includeInactive) const;

private:
  friend class ObjectMaker;
  friend class Component;
  friend class Transform;
  SceneObject() = default;

  template <class T> static std::vector<Ref<T>> refsTo(const std::vector<Component*>& found) {
    std::vector<Ref<T>> refs;
    refs.reserve(found.size());
    for (Component* component : found) refs.push_back(static_cast<T*>(component));
    return refs;
  }

  std::string name_;
  std::string tag_ = "Untagged";
  std::vector<Component*> components_;
  Transform* transform_ = nullptr;
  std::int32_t layer_ = 0;
  bool activeSelf_ = true;
  bool activeInHierarchy_ = false;
  bool isTemplate_ = false;
  bool kept_ = false;   // a root that survives scene loads
  bool dying_ = false;  // onDisable and onDestroy are running or have run
};

// Copies a template or a live object with its whole tree. References inside the tree point into the copy, all others
// stay as they are. On return `onCreate` and `onEnable` of the copy have run, `onStart` has not. The copy becomes the
// last child of `parent`, and keeps the name, the active flag and the local placement of `source`.
Ref<SceneObject> instantiate(Ref<SceneObject> source, Ref<Transform> parent = {});
// Places the copy at a position and rotation in the world.
Ref<SceneObject> instantiate(Ref<SceneObject> source, const Placement& placement, Ref<Transform> parent = {});

// Destroys at the end of the frame; until then everything about the object or component reads as before. Does nothing
// if the reference is null or its target already destroyed.
void destroy(Ref<SceneObject> object);
void destroy(Ref<Component> component);
// Destroys the object after `seconds` of scaled time.
void destroy(Ref<SceneObject> object, float seconds);
// Destroys before it returns, with all `onDisable` and `onDestroy` callbacks. The last child goes first.
void destroyNow(Ref<SceneObject> object);
void destroyNow(Ref<Component> component);

// Lets the root above `object` survive scene loads, with everything below it. The tree stays as it is.
void keepAcrossScenes(Ref<SceneObject> object);

template <class T> Ref<T> Component::getComponent() const { return object().template getComponent<T>(); }
template <class T> Ref<T> Component::getComponentInChildren(bool includeInactive) const {
  return object().template getComponentInChildren<T>(includeInactive);
}
template <class T> Ref<T> Component::getComponentInParents(int maxDepth) const {
  return object().template getComponentInParents<T>(maxDepth);
}

}  // namespace engine
