/*
 * Registers GUIPanelsBase, the abstract interface to the screens, as a component.
 */
#include "game/ui/GUIPanelsBase.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(GUIPanelsBase, engine::Behaviour);
