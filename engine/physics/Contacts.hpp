#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {

// Finds out which colliders have begun to touch, for the behaviours that want to know.
class Contacts {
public:
  // A behaviour with onTrigger, while it is enabled on an active object.
  static void add(Behaviour& behaviour);
  static void remove(Behaviour& behaviour);
  // Once a frame.
  static void step();
};

}  // namespace engine
