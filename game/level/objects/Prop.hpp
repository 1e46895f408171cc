#pragma once

#include "engine/scene/Behaviour.hpp"

struct PropPlacement;
namespace engine {
class Renderer;
}

// On the template of a decoration.
class Prop : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> Shadow;  // its first child is the shadow's mesh
  engine::Ref<engine::Renderer> RandomizeColorRenderer;
  bool CannotOptimizeInstantiate = false;

  void Init(const PropPlacement& placement);
  // Its mesh is all there is to it: the combiner can take that, and no object is made.
  bool CanSkipInstantiate() const { return !RandomizeColorRenderer && !CannotOptimizeInstantiate; }

  FIELDS(Shadow, RandomizeColorRenderer, CannotOptimizeInstantiate)
};
