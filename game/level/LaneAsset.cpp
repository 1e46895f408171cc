/*
 * Registers LaneAsset with the engine as a component derived from Behaviour.
 */
#include "game/level/LaneAsset.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(LaneAsset, engine::Behaviour);
