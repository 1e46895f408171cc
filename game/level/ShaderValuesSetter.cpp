/*
 * Registers this behaviour with the engine and defines nothing else.
 */
#include "game/level/ShaderValuesSetter.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(ShaderValuesSetter, engine::Behaviour);
