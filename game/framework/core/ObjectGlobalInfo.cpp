/*
 * Registers ObjectGlobalInfo as a component that takes over ObjectGlobalInfoBase unchanged.
 */
#include "game/framework/core/ObjectGlobalInfo.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(ObjectGlobalInfo, ObjectGlobalInfoBase);
