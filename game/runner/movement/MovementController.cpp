#include "game/runner/movement/MovementController.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(MovementController, MovingObject);
