/*
 * Registers the component CharacterBase with engine::Behaviour as its base.
 */
#include "game/runner/CharacterBase.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(CharacterBase, engine::Behaviour);
