/*
 * Registers the three reward tokens as components; they have no methods.
 */
#include "game/ui/cells/Tokens.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(UiContent_CurrencyToken, engine::Behaviour);
COMPONENT(UiContent_StatToken, engine::Behaviour);
COMPONENT(UiContent_GadgetSummary, engine::Behaviour);
