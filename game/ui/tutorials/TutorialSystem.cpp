#include "game/ui/tutorials/TutorialSystem.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(TutorialSystem, engine::Behaviour);
