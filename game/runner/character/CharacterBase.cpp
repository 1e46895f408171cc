/*
 * Registers the component CharacterBase with engine::Behaviour as its base.
 */
#include "game/runner/character/CharacterBase.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(CharacterBase, engine::Behaviour);
