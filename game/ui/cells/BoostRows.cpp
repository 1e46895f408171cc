/*
 * Registers both boost rows as components; their setters are inline.
 */
#include "game/ui/cells/BoostRows.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Label.hpp"

COMPONENT(UiContent_BoostGroup, engine::Behaviour);
COMPONENT(UiContent_BoostUpgraded, engine::Behaviour);
