#pragma once

#include "engine/scene/Ref.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class SceneObject;
class Transform;

// A part of one scene object. Made by SceneObject::addComponent, by a scene or by instantiate; its constructor does
// nothing but set members, for the engine also makes samples that belong to no object.
class Component : public Object {
public:
  SceneObject& object() const { return *object_; }
  Transform& transform() const;
  // The object's.
  const std::string& name() const;

  // As on SceneObject.
  template <class T> Ref<T> getComponent() const;
  template <class T> Ref<T> getComponentInChildren(bool includeInactive = false) const;
  template <class T> Ref<T> getComponentInParents(int maxDepth = -1) const;

  // Authored fields were written past the setters: by an animation, or by name.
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
