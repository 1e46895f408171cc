/*
 * Gives InputHandlerBase the type that the game uses, without adding behaviour.
 */
#pragma once

#include "game/framework/input/InputHandlerBase.hpp"

namespace Quennet::Input {

class InputHandler : public InputHandlerBase {};

}  // namespace Quennet::Input

using Quennet::Input::InputHandler;
