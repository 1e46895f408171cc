#include "game/runner/states/BasicRunnerStateMachine.hpp"

#include "game/runner/states/BasicRunnerState.hpp"

BasicRunnerStateMachine::BasicRunnerStateMachine() = default;
BasicRunnerStateMachine::~BasicRunnerStateMachine() = default;
