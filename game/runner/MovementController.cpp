/*
 * Registers the component MovementController with MovingObject as its base.
 */
#include "game/runner/MovementController.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(MovementController, MovingObject);
