/*
 * Registers `LaneAsset` with the engine as a component based on `Behaviour`.
 */
#include "game/level/blocks/LaneAsset.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(LaneAsset, engine::Behaviour);
