#pragma once

#include "engine/scene/Component.hpp"
#include "engine/scene/Ref.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Transform;
struct Placement;

// A named thing in a scene or template: a placement in the tree and the components that make it something. It belongs
// to its scene; hold it as Ref<SceneObject>.
class SceneObject final : public Object {
public:
  // A root of the active scene, or the last child of `parent`: active, "Untagged", layer 0, local placement identity.
  // Below a rectangle it is a rectangle, too.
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
  // Runs the creation, enable and disable callbacks that follow from it before it returns.
  void setActive(bool active);
  // A template or part of one: outside every scene, no callbacks, not drawn, not hit.
  bool isTemplate() const { return isTemplate_; }

  // On an active object the creation callback has run when the call returns.
  template <class T> Ref<T> addComponent() { return Ref<T>(static_cast<T*>(addComponent(engine::classInfo<T>()))); }
  Component* addComponent(const ClassInfo& type);

  // The first component of T or of a class that derives from it, enabled or not.
  template <class T> Ref<T> getComponent() const {
    return Ref<T>(static_cast<T*>(findComponent(engine::classInfo<T>())));
  }
  // The object itself first, then depth first in child order. "Active" is judged below this object: it is itself always
  // looked at.
  template <class T> Ref<T> getComponentInChildren(bool includeInactive = false) const {
    return Ref<T>(static_cast<T*>(findInChildren(engine::classInfo<T>(), includeInactive)));
  }
  template <class T> std::vector<Ref<T>> getComponentsInChildren(bool includeInactive = false) const {
    return refsTo<T>(allInChildren(engine::classInfo<T>(), includeInactive));
  }
  // The object itself first, nearest wins; maxDepth counts the steps upward, below 0 is all the way.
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

  // The same look-ups for a class known at run time only.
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
  bool dying_ = false;  // its disable and destroy callbacks run or have run
};

// The copy of a template or of a live object with its whole tree: references inside it point into the copy, all others
// stay. Creation and enable callbacks have run on return, first-frame callbacks have not. The copy keeps the source's
// name, active flag and, unless told otherwise, local placement, as last child of the parent.
Ref<SceneObject> instantiate(Ref<SceneObject> source, Ref<Transform> parent = {});
// At this world position and rotation.
Ref<SceneObject> instantiate(Ref<SceneObject> source, const Placement& placement, Ref<Transform> parent = {});

// At the end of the frame; until then everything about it reads as before. None or already destroyed: nothing happens.
void destroy(Ref<SceneObject> object);
void destroy(Ref<Component> component);
// After `seconds` of scaled time.
void destroy(Ref<SceneObject> object, float seconds);
// Done on return; children last first, with their disable and destroy callbacks.
void destroyNow(Ref<SceneObject> object);
void destroyNow(Ref<Component> component);

// Detaches nothing: the object's root survives scene loads with all below it.
void keepAcrossScenes(Ref<SceneObject> object);

template <class T> Ref<T> Component::getComponent() const { return object().template getComponent<T>(); }
template <class T> Ref<T> Component::getComponentInChildren(bool includeInactive) const {
  return object().template getComponentInChildren<T>(includeInactive);
}
template <class T> Ref<T> Component::getComponentInParents(int maxDepth) const {
  return object().template getComponentInParents<T>(maxDepth);
}

}  // namespace engine
