#pragma once

#include "engine/scene/Ref.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class SceneObject;
class Transform;

// A part of one scene object. Made by SceneObject::addComponent, by a scene or by instantiate. The constructor may only
// set members, because the engine also makes samples that belong to no object.
class Component : public Object {
public:
  SceneObject& object() const { return *object_; }
  Transform& transform() const;
  // The name of the object.
  const std::string& name() const;

  // These work like the functions of SceneObject.
  template <class T> Ref<T> getComponent() const;
  template <class T> Ref<T> getComponentInChildren(bool includeInactive = false) const;
  template <class T> Ref<T> getComponentInParents(int maxDepth = -1) const;

  // Called after fields were written directly instead of through the setters: by an animation, or by name.
  virtual void onFieldsWritten() {}

protected:
  Component() = default;

private:
  friend class SceneObject;
  friend class ObjectMaker;
  SceneObject* object_ = nullptr;
};

}  // namespace engine

#include "engine/scene/SceneObject.hpp"
