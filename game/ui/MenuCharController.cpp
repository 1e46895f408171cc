/*
 * Registers MenuCharController as a component; its methods have empty bodies.
 */
#include "game/ui/MenuCharController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"

COMPONENT(MenuCharController, engine::Behaviour);
