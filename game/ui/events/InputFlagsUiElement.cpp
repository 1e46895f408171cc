/*
 * Registers the component that holds an element's touch flags.
 */
#include "game/ui/events/InputFlagsUiElement.hpp"

#include "engine/base/Registration.hpp"

namespace Quennet::Base {
COMPONENT(InputFlagsUiElement, engine::Behaviour);
}
