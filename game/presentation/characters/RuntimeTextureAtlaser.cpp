#include "game/presentation/characters/RuntimeTextureAtlaser.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(RuntimeTextureAtlaser, engine::Behaviour);
