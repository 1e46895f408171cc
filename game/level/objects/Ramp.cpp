/*
 * Looks up the ramp's collider and its lane object once, on creation, and keeps both references.
 */
#include "game/level/objects/Ramp.hpp"

#include "engine/base/Registration.hpp"
#include "engine/physics/Collider.hpp"
#include "game/level/objects/LaneObject.hpp"

COMPONENT(Ramp, engine::Behaviour);

void Ramp::onCreate() {
  MyCollider = getComponent<engine::Collider>();
  MyLaneObject = getComponentInParents<LaneObject>();
}
