#pragma once

#include "engine/scene/SceneObject.hpp"

#include <memory>
#include <string_view>
#include <vector>

namespace engine {

class Archive;

// A scene that loads in the background; copies name the same load.
class SceneLoad {
public:
  // Stops at 0.9 until activation is allowed.
  float progress() const;
  // After activation: the old scene's objects are gone, the new ones created.
  bool done() const;
  void allowActivation();
  explicit operator bool() const { return state_ != nullptr; }

  struct State;

private:
  friend class Scenes;
  std::shared_ptr<State> state_;
};

// Scenes live in archives: a path is looked up in all that are open, builtin scenes by name. A load replaces all scene
// objects but those kept.
class Scenes {
public:
  // At the end of this frame.
  static void load(std::string_view path);
  // With activation held: call allowActivation when the new scene may show.
  static SceneLoad loadAsync(std::string_view path, bool holdActivation = true);

  // Root objects of the active scene in their order, without kept ones.
  static std::vector<Ref<SceneObject>> roots();
  // The first active object with this tag, kept ones included; none when there is none.
  static Ref<SceneObject> findByTag(std::string_view tag);
  // The first active object of this name; slow, not for frame callbacks.
  static Ref<SceneObject> findByName(std::string_view name);
  // Every component of T in all scenes, kept and inactive objects included.
  template <class T> static std::vector<Ref<T>> findAll() {
    std::vector<Ref<T>> refs;
    for (Component* component : findAll(classInfo<T>())) refs.push_back(static_cast<T*>(component));
    return refs;
  }
  static std::vector<Component*> findAll(const ClassInfo& type);
};

}  // namespace engine
