#include "game/opponents/ghosts/GhostPlaybackController.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(GhostPlaybackController, MabbetRozadev::CharacterController);
