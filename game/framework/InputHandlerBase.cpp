/*
 * Registers the abstract touch handler as a component based on Behaviour.
 */
#include "game/framework/InputHandlerBase.hpp"

#include "engine/base/Registration.hpp"

namespace Quennet::Input {

COMPONENT(InputHandlerBase, engine::Behaviour);

}
