#pragma once

#include "engine/scene/Behaviour.hpp"

#include <vector>

// On a child: lists the objects that are batched instead of the child.
class RuntimeStaticBatchGroup : public engine::Component {
public:
  struct StaticBatchGroup {
    std::vector<engine::Ref<engine::Transform>> objects;
    FIELDS(objects)
  };
  std::vector<StaticBatchGroup> groups;
  FIELDS(groups)
};

// Merges the meshes below its object, into one for each material. The renderers of the batched objects are switched
// off, so afterwards these can move only together with this object.
class RuntimeStaticBatchingForChildren : public engine::Behaviour {
public:
  // For each child, batches its first child, or the child itself if it has none.
  void StaticBatchObjects();
  // For each child, batches what its RuntimeStaticBatchGroup lists; without one, its first child or else the child
  // itself, whichever has a mesh.
  void StaticBatchObjectsAdvanced();
};
