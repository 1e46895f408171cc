/*
 * Registers the component that holds a canvas's fly targets.
 */
#include "game/ui/screens/UICanvas.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(UICanvas, engine::Behaviour);
