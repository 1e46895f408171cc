#pragma once

#include "engine/scene/Object.hpp"

// What the frame loop and the life of objects call; not for the game.
namespace engine {

// Before the per-frame callbacks.
void stepTweens();
// After the per-frame callbacks.
void stepRoutines();

bool hasRoutines(ObjectSlot component);
// A component is about to go: the routines that it has started and those that are member functions of it end. Their
// locals may do anything as they go.
void endRoutinesOf(ObjectSlot component);
// A behaviour's object has become inactive: only what it has started ends.
void endOwnedRoutinesOf(ObjectSlot behaviour);
// With the application.
void endRoutinesAndTweens();

}  // namespace engine
