#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

class Gathered;

// How scene objects come to be and go; instantiate, scenes and templates share it. First the whole tree is made, with
// components and fields but without any callback; then it is activated at once:
//
//   SceneObject& door = ObjectMaker::make("Door", parent);
//   Component* hinge = ObjectMaker::add(door, *ClassInfo::find("Hinge"));
//   … write the fields of hinge->classInfo().record(), which lie at their offsets from the Object …
//   ObjectMaker::activate(door);
class ObjectMaker {
public:
  enum class Place : std::uint8_t { Scene, Template };

  // The last child of `parent` (and then where the parent is) or a root. `transform` may be a class that derives from
  // Transform.
  static SceneObject& make(std::string_view name,
      Transform* parent,
      Place place = Place::Scene,
      const ClassInfo& transform = classInfo<Transform>());
  // With the constructor's values; a class that derives from Transform takes the place of the object's transform. None
  // when the class is no component or cannot be made.
  static Component* add(SceneObject& object, const ClassInfo& type);
  // Before the activation; afterwards SceneObject::setActive.
  static void setActiveSelf(SceneObject& object, bool active) { object.activeSelf_ = active; }
  // A copy of the whole tree, before its activation.
  static SceneObject& copy(const SceneObject& source, Transform* parent, Place place = Place::Scene);

  // Creation callbacks of all that is active now, in the order of the tree, then the enable callbacks.
  static void activate(std::span<SceneObject* const> roots);
  static void activate(SceneObject& root);

  // In their order; kept ones apart.
  static const std::vector<Transform*>& sceneRoots();
  static const std::vector<Transform*>& keptRoots();
  // Destroys all scene objects but the kept ones.
  static void clearScene();

private:
  friend class SceneObject;
  friend class Transform;
  friend class Behaviour;
  friend struct SceneFrame;
  friend void destroyNow(Ref<SceneObject>);
  friend void destroyNow(Ref<Component>);
  friend void keepAcrossScenes(Ref<SceneObject>);

  static SceneObject& makeObject(std::string_view name, Place place);
  static Component& makeComponent(SceneObject& object, const ClassInfo& type);
  static Component& replaceTransform(SceneObject& object, const ClassInfo& type);
  static SceneObject& copyTree(const SceneObject& source, Place place);

  // The list in which a transform stands among its siblings; none for the root of a template.
  static std::vector<Transform*>* siblings(const Transform& transform);
  static void attach(Transform& transform, Transform* parent);
  static void detach(Transform& transform);
  static void keep(Transform& root);

  // As its own flags and its parent have it, whatever it is now.
  static bool shouldBeActive(const SceneObject& object);
  static void activateComponent(Component& component);
  static void wake(SceneObject& object, Gathered& gathered);
  static void sleep(SceneObject& object, Gathered& gathered);
  static void runCreation(const Gathered& gathered);
  // Brings the callbacks in line with the flags after one of them has changed.
  static void updateActive(SceneObject& object);
  static void updateEnabled(Behaviour& behaviour);

  static void gatherLiving(SceneObject& object, Gathered& gathered, bool& found);
  static void runEnd(const Gathered& gathered);
  // What the components of a tree have running; on Sleep only what they own, where their object is inactive.
  enum class RoutineEnd : std::uint8_t { Sleep, Destroy };
  static void endRoutines(const SceneObject& root, RoutineEnd why);
  static void gatherRoutines(const SceneObject& object, RoutineEnd why, std::vector<ObjectSlot>& found);
  static void bury(SceneObject& object);
  static void destroyTree(SceneObject& root);
  static void destroyComponent(Component& component);
  static void clear(const std::vector<Transform*>& roots);
  static bool gone(const Object& object) { return object.slot_.index == 0 && object.slot_.generation != 0; }
  static void free(Object& object);
};

// The scene's share of the frame.
struct SceneFrame {
  // What destroy() has put off.
  static void runDestroys();
  // Gives the memory of all that is gone back. No callback may be running.
  static void freeDestroyed();
  // Destroys everything, kept or not.
  static void clear();

private:
  static void forgetDestroys();
};

}  // namespace engine
