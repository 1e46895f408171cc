/*
 * Registers RuntimeTextureAtlaser with the engine as a kind of engine::Behaviour.
 */
#include "game/presentation/RuntimeTextureAtlaser.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(RuntimeTextureAtlaser, engine::Behaviour);
