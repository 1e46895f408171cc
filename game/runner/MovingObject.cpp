/*
 * Registers the component MovingObject with engine::Behaviour as its base.
 */
#include "game/runner/MovingObject.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(MovingObject, engine::Behaviour);
