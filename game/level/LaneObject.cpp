/*
 * Registers LaneObject with the engine as a component derived from Behaviour.
 */
#include "game/level/LaneObject.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(LaneObject, engine::Behaviour);
