/*
 * Registers DataHandlerBase with the engine as a component based on `engine::Behaviour`.
 */
#include "game/persistence/DataHandlerBase.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(DataHandlerBase, engine::Behaviour);
