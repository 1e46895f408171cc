#include "game/runner/movement/BasicRunnerController.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(BasicRunnerController, MovementController);
