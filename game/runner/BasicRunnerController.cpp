/*
 * Registers the component BasicRunnerController with MovementController as its base.
 */
#include "game/runner/BasicRunnerController.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(BasicRunnerController, MovementController);
