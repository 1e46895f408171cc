#pragma once

#include "engine/scene/Behaviour.hpp"

#include <vector>

// On a child: names the objects to batch in its place.
class RuntimeStaticBatchGroup : public engine::Component {
public:
  struct StaticBatchGroup {
    std::vector<engine::Ref<engine::Transform>> objects;
    FIELDS(objects)
  };
  std::vector<StaticBatchGroup> groups;
  FIELDS(groups)
};

// Draws what stands below its object with one mesh for each material. What is batched moves only with this object from
// then on: its own renderer is switched off.
class RuntimeStaticBatchingForChildren : public engine::Behaviour {
public:
  // Of each child its first child, or itself when it has none.
  void StaticBatchObjects();
  // Of each child what its RuntimeStaticBatchGroup names; else its first child or itself, whichever has a mesh.
  void StaticBatchObjectsAdvanced();
};
