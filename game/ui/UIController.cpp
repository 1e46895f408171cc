/*
 * Registers UIController as a component; its methods are defined inline.
 */
#include "game/ui/UIController.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(UIController, engine::Behaviour);
