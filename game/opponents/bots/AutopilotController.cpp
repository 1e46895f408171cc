#include "game/opponents/bots/AutopilotController.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(AutopilotController, engine::Behaviour);
