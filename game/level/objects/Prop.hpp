#pragma once

#include "engine/scene/Behaviour.hpp"

struct PropPlacement;
namespace engine {
class Renderer;
}

// Part of the template of a decoration.
class Prop : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> Shadow;  // its first child holds the mesh of the shadow
  engine::Ref<engine::Renderer> RandomizeColorRenderer;
  bool CannotOptimizeInstantiate = false;

  void Init(const PropPlacement& placement);
  // Returns true if the prop only consists of its mesh. The mesh combiner can then take the mesh, and no object is
  // created.
  bool CanSkipInstantiate() const { return !RandomizeColorRenderer && !CannotOptimizeInstantiate; }

  FIELDS(Shadow, RandomizeColorRenderer, CannotOptimizeInstantiate)
};
