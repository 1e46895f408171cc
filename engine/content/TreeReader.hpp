#pragma once

#include "engine/base/JsonDocument.hpp"
#include "engine/content/Archive.hpp"
#include "engine/scene/ObjectMaker.hpp"

#include <string_view>
#include <vector>

namespace engine {

// Creates scene objects from the JSON of scenes and templates, without any callback. Activate them with ObjectMaker.
//
//   {"name": "Door", "tag": "…", "layer": "Obstacle" or 8, "active": false,
//    "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": 2,
//    "components": [{"type": "Hinge", "speed": 3, "handle": "Door/Handle", "sound": "Sounds/Creak.wav"}],
//    "children": [{…}]}
//
// {"template": "Doors/Red.template", …} places a copy of a stored template, and the other members change the root of
// the copy. A component of a type that the root already has changes that component. "parts": {"Frame/Handle": {…}}
// changes objects inside the copy in the same way.
//
// References between objects are names joined with "/", beginning at a root of the file; "." is the component's own
// object, and "./Label" a child of it. If the field expects a component, it gets the first fitting one of that object.
class TreeReader {
public:
  // Paths are looked up in `home` first.
  TreeReader(const Archive::Contents* home, ObjectMaker::Place place) : home_(home), place_(place) {}
  TreeReader(const TreeReader&) = delete;

  // Creates all objects first and then reads their fields, so that they may refer to each other in any order. An error
  // in the file throws JsonError, and the objects are destroyed again.
  std::vector<SceneObject*> readScene(const JsonValue& document);
  // Calls `made` with the root before any field is read, because templates may refer to each other.
  template <class Made> void readTemplate(const JsonValue& document, Made made) {
    guarded([&] {
      made(make(document, nullptr));
      isTemplate_ = true;
      readFields();
    });
  }

private:
  struct Pending {
    Component* component;
    const JsonValue* fields;
  };

  template <class Work> void guarded(Work work) {
    try {
      work();
    } catch (...) {
      destroyRoots();
      throw;
    }
  }
  void destroyRoots();
  SceneObject& make(const JsonValue& node, Transform* parent);
  SceneObject& placeTemplate(const JsonValue& path, Transform* parent);
  void apply(const JsonValue& node, SceneObject& object);
  void addComponents(const JsonValue& list, SceneObject& object);
  void applyToParts(const JsonValue& parts, SceneObject& object);
  void readFields();
  Object* findTarget(std::string_view path, const ClassInfo& wanted, const Component& from) const;

  friend class TreeReferences;
  const Archive::Contents* const home_;
  const ObjectMaker::Place place_;
  bool isTemplate_ = false;
  std::vector<SceneObject*> roots_;
  std::vector<Pending> pending_;
};

}  // namespace engine
