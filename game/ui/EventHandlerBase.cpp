/*
 * Registers `EventHandlerBase` as a component based on `engine::Behaviour`.
 */
#include "game/ui/EventHandlerBase.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(EventHandlerBase, engine::Behaviour);
