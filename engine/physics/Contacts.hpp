#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {

// Finds out which colliders have begun to touch, and calls onTrigger.
class Contacts {
public:
  // Called when a behaviour that overrides onTrigger becomes enabled on an active object.
  static void add(Behaviour& behaviour);
  static void remove(Behaviour& behaviour);
  // Called once a frame.
  static void step();
};

}  // namespace engine
