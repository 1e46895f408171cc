#pragma once

#include "engine/base/JsonDocument.hpp"
#include "engine/content/Archive.hpp"
#include "engine/scene/ObjectMaker.hpp"

#include <string_view>
#include <vector>

namespace engine {

// Makes scene objects from the JSON of scenes and templates, without any callback: activate them with ObjectMaker.
//
//   {"name": "Door", "tag": "…", "layer": "Obstacle" or 8, "active": false,
//    "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": 2,
//    "components": [{"type": "Hinge", "speed": 3, "handle": "Door/Handle", "sound": "Sounds/Creak.wav"}],
//    "children": [{…}]}
//
// A stored template is placed with {"template": "Doors/Red.template", …}: everything beside it changes the copy's root,
// a component of a type that it has changes that one, and "parts": {"Frame/Handle": {…}} changes inner objects in the
// same way.
//
// References between objects are names joined with "/", from the file's root; "." is the component's own object and
// "./Label" a child of it. A field that wants a component takes the first fitting one there.
class TreeReader {
public:
  // `home`: whose files come first when a path is looked up.
  TreeReader(const Archive::Contents* home, ObjectMaker::Place place) : home_(home), place_(place) {}
  TreeReader(const TreeReader&) = delete;

  // Makes the objects first and reads the fields then, so that they may refer to each other in any order. What is wrong
  // in the file throws JsonError, and nothing is left of the tree.
  std::vector<SceneObject*> readScene(const JsonValue& document);
  // `made` is told of the root before its fields are read: templates may refer to each other.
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
