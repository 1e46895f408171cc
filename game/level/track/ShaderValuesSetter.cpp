/*
 * Registers ShaderValuesSetter with the engine as a component derived from engine::Behaviour.
 */
#include "game/level/track/ShaderValuesSetter.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(ShaderValuesSetter, engine::Behaviour);
