/*
 * Registers the component class with the engine as a Behaviour.
 */
#include "game/devtools/SkillExecuter.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(SkillExecuter, engine::Behaviour);
