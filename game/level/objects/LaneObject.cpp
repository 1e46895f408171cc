#include "game/level/objects/LaneObject.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(LaneObject, engine::Behaviour);
