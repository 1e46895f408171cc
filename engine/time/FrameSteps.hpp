#pragma once

#include "engine/scene/Object.hpp"

// Called by the frame loop and when objects are deactivated or destroyed; not for the game.
namespace engine {

// Called before `onFrame`.
void stepTweens();
// Called after `onFrame`.
void stepRoutines();

bool hasRoutines(ObjectSlot component);
// Called before a component is destroyed. Ends the routines that it has started and those that are member functions of
// it. The destructors of their locals may run any code.
void endRoutinesOf(ObjectSlot component);
// Called when the object of a behaviour has become inactive. Ends only the routines that the behaviour has started.
void endOwnedRoutinesOf(ObjectSlot behaviour);
// Called when the application ends.
void endRoutinesAndTweens();

}  // namespace engine
