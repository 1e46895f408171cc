/*
 * Registers this component with the engine under its own base class.
 */
#include "game/level/ObjectGlobalInfo.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(ObjectGlobalInfo, ObjectGlobalInfoBase);
