#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

class Gathered;

// Creates, activates and destroys scene objects, for instantiate, scenes and templates. First the whole tree is made,
// with components and fields but without any callback; then it is activated in one call:
//
//   SceneObject& door = ObjectMaker::make("Door", parent);
//   Component* hinge = ObjectMaker::add(door, *ClassInfo::find("Hinge"));
//   … write the fields of hinge->classInfo().record(), which lie at their offsets from the Object …
//   ObjectMaker::activate(door);
class ObjectMaker {
public:
  enum class Place : std::uint8_t { Scene, Template };

  // Creates an object as the last child of `parent`, and in the same scene or template, or as a root if `parent` is
  // null. `transform` may be a class that derives from Transform.
  static SceneObject& make(std::string_view name,
      Transform* parent,
      Place place = Place::Scene,
      const ClassInfo& transform = classInfo<Transform>());
  // Adds a component with the values that its constructor sets. A class that derives from Transform replaces the
  // object's transform. Returns null if `type` is no component or cannot be created.
  static Component* add(SceneObject& object, const ClassInfo& type);
  // Only for use before the activation; afterwards call SceneObject::setActive.
  static void setActiveSelf(SceneObject& object, bool active) { object.activeSelf_ = active; }
  // Returns a copy of the whole tree, which is not activated yet.
  static SceneObject& copy(const SceneObject& source, Transform* parent, Place place = Place::Scene);

  // Activates whole trees: calls `onCreate` of all behaviours that are active now, in the order of the tree, then
  // `onEnable`.
  static void activate(std::span<SceneObject* const> roots);
  static void activate(SceneObject& root);

  // The root objects of the scene in their order; those that are kept across scenes have their own list.
  static const std::vector<Transform*>& sceneRoots();
  static const std::vector<Transform*>& keptRoots();
  // Destroys all scene objects except the kept ones.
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

  // The list that holds a transform and its siblings; null for the root of a template.
  static std::vector<Transform*>* siblings(const Transform& transform);
  static void attach(Transform& transform, Transform* parent);
  static void detach(Transform& transform);
  static void keep(Transform& root);

  // Whether an object should be active according to its own flags and its parent, whatever it is now.
  static bool shouldBeActive(const SceneObject& object);
  static void activateComponent(Component& component);
  static void wake(SceneObject& object, Gathered& gathered);
  static void sleep(SceneObject& object, Gathered& gathered);
  static void runCreation(const Gathered& gathered);
  // Runs the callbacks that follow from a changed flag.
  static void updateActive(SceneObject& object);
  static void updateEnabled(Behaviour& behaviour);

  static void gatherLiving(SceneObject& object, Gathered& gathered, bool& found);
  static void runEnd(const Gathered& gathered);
  // Ends the routines of the components in a tree. Destroy ends all of them; Sleep ends only those that the components
  // of inactive objects have started.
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

// What the frame loop calls for the scene objects.
struct SceneFrame {
  // Destroys what `destroy` has put off until the end of the frame.
  static void runDestroys();
  // Frees the memory of all destroyed objects. No callback may be running.
  static void freeDestroyed();
  // Destroys all scene objects, also those kept across scenes.
  static void clear();

private:
  static void forgetDestroys();
};

}  // namespace engine
