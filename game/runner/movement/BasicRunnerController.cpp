#include "game/runner/movement/BasicRunnerController.hpp"

#include "engine/base/Registration.hpp"
#include "game/runner/states/BasicRunnerStateMachine.hpp"

COMPONENT(BasicRunnerController, MovementController);

BasicRunnerController::BasicRunnerController() = default;
BasicRunnerController::~BasicRunnerController() = default;
