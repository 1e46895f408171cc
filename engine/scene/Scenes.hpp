#pragma once

#include "engine/scene/SceneObject.hpp"

#include <memory>
#include <string_view>
#include <vector>

namespace engine {

class Archive;

// A scene that is being loaded in the background. All copies refer to the same load.
class SceneLoad {
public:
  // From 0 to 1. Stays at 0.9 until `allowActivation` is called.
  float progress() const;
  // Whether the scene is active: the objects of the old scene are gone, and the new ones are created.
  bool done() const;
  void allowActivation();
  explicit operator bool() const { return state_ != nullptr; }

  struct State;

private:
  friend class Scenes;
  std::shared_ptr<State> state_;
};

// Changes and searches the active scene. A scene is found by its path in all open archives, a builtin scene by its
// name. Loading one destroys all scene objects except the kept ones.
class Scenes {
public:
  // Changes the scene at the end of this frame.
  static void load(std::string_view path);
  // Loads in the background. With `holdActivation`, the new scene appears only after a call of `allowActivation`.
  static SceneLoad loadAsync(std::string_view path, bool holdActivation = true);

  // The root objects of the active scene in their order, without the kept ones.
  static std::vector<Ref<SceneObject>> roots();
  // Returns the first active object with this tag, also among the kept ones, or null.
  static Ref<SceneObject> findByTag(std::string_view tag);
  // Returns the first active object with this name, or null. Too slow for `onFrame`.
  static Ref<SceneObject> findByName(std::string_view name);
  // Returns all components of T, also those of kept and inactive objects.
  template <class T> static std::vector<Ref<T>> findAll() {
    std::vector<Ref<T>> refs;
    for (Component* component : findAll(classInfo<T>())) refs.push_back(static_cast<T*>(component));
    return refs;
  }
  static std::vector<Component*> findAll(const ClassInfo& type);
};

}  // namespace engine
