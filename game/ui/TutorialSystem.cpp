/*
 * Registers TutorialSystem as a component type derived from engine::Behaviour.
 */
#include "game/ui/TutorialSystem.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(TutorialSystem, engine::Behaviour);
